import { existsSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { basename, join } from 'node:path'
import { ageOf } from '@quendal/kit/time-since'
import { textFieldOf, textOf } from '@quendal/kit/unknown-value'
import { withinTime } from '@quendal/kit/within-time'
import { settings } from '@quendal/settings'
import type { Clock, Unlisten } from '@quendal/window-layer/port'
import type { Report } from '../host'
import { sha256 } from '../sha256'
import { judgeRelease, type PagesInUse } from './judge-release'
import { type PagesPayload, verifyPagesManifest } from './manifest'
import { isWhole, type PagesStamp, type PagesState, readStamp, readState, STATE_FILE, writeState } from './stored'
import { unpackBundle } from './unpack'
import { pathInside } from './untar'

const PAGES_FEED = `${settings.releaseSite}/releases/company-app/pages/manifest.json`
export const MANIFEST_TIMEOUT_MS = 30_000
const BUNDLE_TIMEOUT_MS = 600_000
const MOST_MANIFEST_BYTES = 4 * 2 ** 20
/** How long a damaged bundle is not fetched again. After that its site may have mended it. */
export const DAMAGED_FOR_MS = 24 * 3_600_000

interface PageBundlesOptions {
  readonly dataFolder: string
  /** The installer's core. */
  readonly installerFolder: string
  /** Reads an address, and stops soon after that many bytes; rejects on any problem. */
  readonly fetchBytes: (address: string, mostBytes: number, signal: AbortSignal) => Promise<Buffer>
  readonly record: Report
  readonly clock: Pick<Clock, 'after' | 'now'>
  /** Whether an open page is drawn from that folder, and may yet need more of its files. */
  readonly isDrawnFrom?: (folder: string) => boolean
  /** The manifest's address. */
  readonly feed?: string
  readonly key?: string
}

export type PagesSyncResult =
  | { readonly status: 'installed' | 'current' | 'newer-bridge'; readonly version: string }
  | { readonly status: 'refused' | 'unreachable'; readonly reason: string }

const remove = (path: string) => rmSync(path, { recursive: true, force: true })

/** The page bundles in the data folder: which one pages are drawn from, and bringing the newest signed one. */
export class PageBundles {
  readonly root: string
  readonly #options: PageBundlesOptions
  readonly #listeners = new Set<(version: string) => void>()
  /** The last bundle that arrived damaged. `sha256` is the digest that was signed. */
  #damaged: { readonly sha256: string; readonly reason: string; readonly at: number } | null = null
  #running: { readonly forParts: boolean; readonly result: Promise<PagesSyncResult> } | null = null

  constructor(options: PageBundlesOptions) {
    this.#options = options
    this.root = join(options.dataFolder, 'pages')
  }

  readState(): PagesState {
    return readState(this.root)
  }

  installerPage(): PagesStamp {
    return readStamp(this.#options.installerFolder)
  }

  /** Whether a page that was drawn from this folder can be drawn from it again. */
  hasLostFiles(folder: string): boolean {
    return folder !== this.#options.installerFolder && !isWhole(this.root, basename(folder))
  }

  /** Whether that version was downloaded, and still has every file. */
  isStored(version: string | null): boolean {
    const { current, previous } = this.readState()
    return version !== null && [current, previous].includes(version) && isWhole(this.root, version)
  }

  /** The newest verified bundle that has lost no file, else the last good one; the installer's core where that is newer or neither is there. */
  pageDir(): string {
    return this.#inUse().folder
  }

  pageVersion(): string | null {
    return readStamp(this.pageDir()).version
  }

  /** Where the file lies in the downloaded bundle of that version; with null, in any. */
  syncedFileFor(version: string | null, file: string): string | null {
    const { current, previous } = this.readState()
    for (const kept of [current, previous]) {
      if (kept === null || (version !== null && kept !== version)) continue
      const path = join(this.root, kept, file)
      if (pathInside(join(this.root, kept), path) && existsSync(path)) return path
    }
    return null
  }

  onInstalled(listener: (version: string) => void): Unlisten {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /**
   * One at a time: whoever asks meanwhile shares its result. `forParts` also installs the core's own release, which
   * holds what the core leaves out. It rejects only when the state cannot be written.
   */
  async sync({ forParts = false } = {}): Promise<PagesSyncResult> {
    this.#running ??= {
      forParts,
      result: this.#syncOnce(forParts).finally(() => {
        this.#running = null
      }),
    }
    const joined = this.#running
    const result = await joined.result
    const leftPartsOut = forParts && !joined.forParts && result.status === 'current'
    return leftPartsOut ? this.sync({ forParts }) : result
  }

  #inUse(): PagesInUse & { readonly folder: string } {
    const state = this.readState()
    const core = this.installerPage()
    for (const drawn of ['current', 'previous'] as const) {
      const version = state[drawn]
      if (version === null || !isWhole(this.root, version)) continue
      const folder = join(this.root, version)
      const { sequence } = drawn === 'current' ? state : readStamp(folder)
      // An update of the application can bring newer pages than those that were downloaded.
      if (sequence >= core.sequence) return { state, core, drawn, folder }
    }
    return { state, core, drawn: 'core', folder: this.#options.installerFolder }
  }

  async #syncOnce(forParts: boolean): Promise<PagesSyncResult> {
    const { feed = PAGES_FEED, key } = this.#options
    const manifest = await this.#fetchWithin(feed, MANIFEST_TIMEOUT_MS, MOST_MANIFEST_BYTES)
    if ('failure' in manifest) return unreachable(`the page manifest could not be read: ${manifest.failure}`)
    const verdict = verifyPagesManifest(manifest.bytes.toString(), key)
    if (!verdict.ok) return this.#refuse(verdict.reason)

    const { payload } = verdict
    const judgement = judgeRelease(payload, this.#inUse(), forParts)
    if (judgement.status === 'refused') return this.#refuse(judgement.reason)
    if (judgement.status !== 'wanted') return judgement

    const damage = this.#damageOf(payload)
    if (damage !== null) return this.#refuse(damage)
    const address = URL.parse(payload.bundle, feed)?.href ?? payload.bundle
    const bundle = await this.#fetchWithin(address, BUNDLE_TIMEOUT_MS, payload.size)
    if ('failure' in bundle) return unreachable(`the page bundle could not be downloaded: ${bundle.failure}`)
    return this.#install(payload, bundle.bytes)
  }

  async #install(payload: PagesPayload, bytes: Buffer): Promise<PagesSyncResult> {
    const { version, sequence } = payload
    const digest = sha256(bytes)
    if (digest !== payload.sha256 || bytes.length !== payload.size) {
      const found = `sha256 ${digest.slice(0, 12)}, ${bytes.length} bytes`
      return this.#refuseDamaged(payload, `the bundle for ${version} is not the signed one (${found})`)
    }
    const folder = join(this.root, version)
    const partial = `${folder}.partial`
    try {
      remove(partial)
      await unpackBundle(bytes, payload, partial)
      // Nothing is awaited from here on, so no reader meets a half-made state.
      remove(folder)
      renameSync(partial, folder)
    } catch (failure) {
      this.#cleanUp(() => remove(partial))
      const reason = `the bundle for ${version} could not be unpacked: ${textOf(failure)}`
      // A full disk is no fault of the bundle.
      return textFieldOf(failure, 'syscall') ? this.#refuse(reason) : this.#refuseDamaged(payload, reason)
    }
    const before = this.readState()
    const previous = before.current !== null && before.current !== version ? before.current : before.previous
    writeState(this.root, { current: version, previous, sequence }, Object.keys(payload.files))
    this.#cleanUp(() => {
      const stale = readdirSync(this.root).filter((name) => ![STATE_FILE, version, previous].includes(name))
      for (const path of stale.map((name) => join(this.root, name))) {
        if (!this.#options.isDrawnFrom?.(path)) this.#cleanUp(() => remove(path))
      }
    })
    for (const listener of this.#listeners) listener(version)
    return { status: 'installed', version }
  }

  /** What cannot be removed does no harm, and the next install tries again. */
  #cleanUp(work: () => void): void {
    try {
      work()
    } catch (failure) {
      this.#options.record('old pages not removed', textOf(failure))
    }
  }

  #fetchWithin(
    address: string,
    ms: number,
    mostBytes: number,
  ): Promise<{ readonly bytes: Buffer } | { readonly failure: string }> {
    const { clock, fetchBytes } = this.#options
    return withinTime(clock, ms, address, (signal) => fetchBytes(address, mostBytes, signal)).then(
      (bytes) => ({ bytes }),
      (failure: unknown) => ({ failure: textOf(failure) }),
    )
  }

  #damageOf({ sha256 }: PagesPayload): string | null {
    const known = this.#damaged
    const isFresh = known !== null && ageOf(known.at, this.#options.clock.now()) < DAMAGED_FOR_MS
    return isFresh && known.sha256 === sha256 ? known.reason : null
  }

  #refuseDamaged({ sha256 }: PagesPayload, reason: string): PagesSyncResult {
    this.#damaged = { sha256, reason, at: this.#options.clock.now() }
    return this.#refuse(reason)
  }

  #refuse(reason: string): PagesSyncResult {
    this.#options.record('page bundle refused', reason)
    return { status: 'refused', reason }
  }
}

const unreachable = (reason: string): PagesSyncResult => ({ status: 'unreachable', reason })
