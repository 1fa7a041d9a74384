import { messageOf } from '@quendal/kit/message-of'
import type { ComponentResolver } from '../components'
import { whenNetworkReturns } from '../reads/background-timer'
import type { KindComponentRow } from '../tables'

const OVERLAY_RETRY_DELAYS_MS: readonly number[] = [5000, 15_000, 30_000, 60_000]

export interface OverlayViewer {
  readonly userId: string | null
  /** The admin lane is open, in which other views may be seen. */
  readonly laneOpen: boolean
}

export interface OverlayPorts {
  viewer(): OverlayViewer
  readOrganizationIds(): Promise<readonly string[]>
  readRows(userId: string, organizationIds: readonly string[]): Promise<readonly KindComponentRow[]>
  reportError(message: string, error: unknown): void
  retryDelaysMs?: readonly number[]
  now?(): number
}

interface Read {
  readonly key: string
  promise: Promise<void>
  readsRows: boolean
  /** Something changed after its rows were asked for. */
  isOutdated: boolean
}

interface Outage {
  readonly key: string
  failures: number
  retryAt: number
}

const keyOf = ({ userId, laneOpen }: OverlayViewer): string | null =>
  userId ? `${userId}|${laneOpen ? 'lane' : 'user'}` : null

/** Lays the views of the person and their organizations over those that everybody shares. */
export class KindComponentOverlayLoader {
  #loaded: string | undefined
  #read: Read | undefined
  #outage: Outage | undefined

  constructor(
    private readonly target: Pick<ComponentResolver, 'setOverlay' | 'clearOverlay' | 'setOverlayViewerProbe'>,
    private readonly ports: OverlayPorts,
  ) {
    target.setOverlayViewerProbe(() => ports.viewer().userId)
  }

  /** Reads what is new for the viewer. By force it also reads again what it has, and what has just failed. */
  async sync(force = false): Promise<void> {
    const viewer = this.ports.viewer()
    const key = keyOf(viewer)
    if (!viewer.userId || !key) return this.reset()
    if (this.#read?.key === key) {
      if (force && this.#read.readsRows) this.#read.isOutdated = true
      return this.#read.promise
    }
    if (!force && (this.#loaded === key || this.#isWaiting(key))) return
    if (this.#loaded !== key) {
      // Whatever the last viewer saw must be gone before the next one's views have come.
      this.#loaded = undefined
      this.target.clearOverlay()
    }
    if (this.#outage?.key !== key) this.#outage = undefined
    const read: Read = { key, promise: Promise.resolve(), readsRows: false, isOutdated: false }
    this.#read = read
    read.promise = this.#load(read, viewer.userId)
    return read.promise
  }

  reset(): void {
    this.#loaded = undefined
    this.#read = undefined
    this.#outage = undefined
    this.target.clearOverlay()
  }

  #isWaiting(key: string): boolean {
    return this.#outage?.key === key && this.#now() < this.#outage.retryAt
  }

  #now(): number {
    return (this.ports.now ?? Date.now)()
  }

  async #load(read: Read, viewerId: string): Promise<void> {
    const isCurrent = () => this.#read === read && keyOf(this.ports.viewer()) === read.key
    try {
      const organizationIds = await this.ports.readOrganizationIds()
      read.readsRows = true
      const rows = await this.ports.readRows(viewerId, organizationIds)
      if (isCurrent()) {
        this.target.setOverlay({ viewerId, organizationIds, rows })
        this.#loaded = read.key
        this.#outage = undefined
      }
    } catch (failure) {
      if (isCurrent()) this.#note(read.key, failure)
    }
    if (this.#read !== read) return
    this.#read = undefined
    if (read.isOutdated) await this.sync(true)
  }

  /** No timer: the next sync after the pause reads again. After the last pause the network's return does. */
  #note(key: string, failure: unknown): void {
    const delays = this.ports.retryDelaysMs ?? OVERLAY_RETRY_DELAYS_MS
    const failures = (this.#outage?.failures ?? 0) + 1
    const isLast = failures > delays.length
    this.#outage = {
      key,
      failures,
      retryAt: isLast ? Number.POSITIVE_INFINITY : this.#now() + (delays[failures - 1] ?? 0),
    }
    if (isLast) whenNetworkReturns(() => this.#outage?.key === key && void this.sync(true))
    if (failures > 1) return
    this.ports.reportError(
      `[content-ir] the viewer's own / organization shape views could not be read — shared views render instead: ${messageOf(failure)}`,
      failure,
    )
  }
}
