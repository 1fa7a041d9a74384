import type { DataPort, RowsEvent } from '@quendal/data/entity'
import { tellEach } from '@quendal/kit/listeners'
import type { OwnWrite } from '../page-hosts'
import { targetOf } from './own-writes'
import type { DataResolution } from './resolution'

interface Follower {
  readonly stream: string
  readonly alias: string
  readonly hear: (event: RowsEvent) => void
  port?: DataPort | undefined
  stop?: (() => void) | undefined
  /** It has been connected to its source before. */
  isConnected: boolean
}

const PREFIX = 'rows:'

/**
 * Who follows which sources of an applet. When a source's data turns out to lie elsewhere, its followers are connected
 * there.
 */
export class RowStreams {
  readonly #followers = new Set<Follower>()
  #resolution: DataResolution | undefined
  #isClosed = false

  constructor(private readonly report: (failure: unknown, stream: string) => void) {}

  get isFollowed(): boolean {
    return this.#followers.size > 0
  }

  /** Whether it is known where the data lies. */
  get isConnected(): boolean {
    return this.#resolution !== undefined
  }

  follow(stream: string, hear: (event: RowsEvent) => void): () => void {
    if (this.#isClosed) return () => {}
    const follower: Follower = { stream, alias: stream.slice(PREFIX.length), hear, isConnected: false }
    this.#followers.add(follower)
    if (this.#resolution) this.#connect(follower, this.#resolution)
    return () => {
      this.#followers.delete(follower)
      follower.stop?.()
      follower.stop = undefined
    }
  }

  connectAll(resolution: DataResolution): void {
    this.#resolution = resolution
    for (const follower of [...this.#followers]) this.#connect(follower, resolution)
  }

  #connect(follower: Follower, resolution: DataResolution): void {
    const port = resolution.portOf(follower.alias)
    const isElsewhere = follower.isConnected && follower.port !== port
    if (follower.isConnected && !isElsewhere) return
    follower.stop?.()
    follower.stop = undefined
    follower.port = port
    follower.isConnected = true
    try {
      follower.stop = port?.subscribe(follower.stream, follower.hear)
    } catch (failure) {
      this.report(failure, follower.stream)
    }
    // Its rows and columns may all be others now.
    if (isElsewhere) this.#tell([follower], { ids: null, shape: true })
  }

  /** The notices of the page's own writes are left out, so whoever shows these records is told here. */
  tellWrite({ target, ...change }: OwnWrite): void {
    const { routes } = this.#resolution ?? {}
    const showing = [...this.#followers].filter(({ alias }) => targetOf(routes?.get(alias)) === target)
    this.#tell(showing, change)
  }

  #tell(followers: readonly Follower[], event: RowsEvent): void {
    tellEach(followers, "[applets] a follower of an applet's rows threw", ({ hear }) => hear(event))
  }

  close(): void {
    this.#isClosed = true
    for (const { stop } of this.#followers) stop?.()
    this.#followers.clear()
  }
}
