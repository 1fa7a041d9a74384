import { ageOf } from '@quendal/kit/time-since'
import { textOf } from '@quendal/kit/unknown-value'
import { PageBundles, type PagesSyncResult } from './bundles'
import { type BuiltHost, reportTo } from './host'
import { installedPaths } from './paths'

export const PAGES_RECHECK_MS = 1_800_000

export function recheckMs(env: NodeJS.ProcessEnv): number {
  const asked = Number(env.COMPANY_APP_PAGES_RECHECK_MS?.trim() || Number.NaN)
  return Number.isFinite(asked) && asked >= 0 ? asked : PAGES_RECHECK_MS
}

/** What was sent compressed counts as it is unpacked, since that is what fills the memory. */
async function beginningOf({ body }: Response, mostBytes: number): Promise<Buffer> {
  const pieces: Uint8Array[] = []
  let bytes = 0
  for await (const piece of body ?? []) {
    pieces.push(piece)
    bytes += piece.length
    // By its length the caller sees that this is only the beginning.
    if (bytes > mostBytes) break
  }
  return Buffer.concat(pieces)
}

/** The one store of page bundles, and when it asks the feed. All windows share the time of the last check. */
export class BundleChecks {
  readonly bundles: PageBundles
  readonly #host: BuiltHost
  readonly #quit: AbortSignal
  #checkedAt = 0
  #checking: Promise<void> | null = null

  constructor(host: BuiltHost, quit: AbortSignal, isDrawnFrom?: (folder: string) => boolean) {
    const { layer, env } = host
    this.#host = host
    this.#quit = quit
    this.bundles = new PageBundles({
      dataFolder: layer.app.dataFolder(),
      installerFolder: installedPaths(host.mainFolder).installer,
      async fetchBytes(address, mostBytes, signal) {
        const response = await layer.fetch(address, { cache: 'no-store', signal: AbortSignal.any([signal, quit]) })
        if (!response.ok) throw new Error(`${address} answered ${response.status}`)
        return beginningOf(response, mostBytes)
      },
      record: reportTo(host.echo),
      clock: layer.clock,
      isDrawnFrom,
      feed: env.COMPANY_APP_PAGES_FEED || undefined,
      key: host.pageKey,
    })
  }

  /** In the background. Windows that open meanwhile share the check, and its one line on the console. */
  check(): void {
    this.#checkedAt = this.#host.layer.clock.now()
    this.#checking ??= this.#sync(false).then((result) => {
      this.#checking = null
      if ('reason' in result && !this.#quit.aborted) reportTo(this.#host.echo)('page bundle not synced', result.reason)
    })
  }

  checkIfDue(): void {
    const since = ageOf(this.#checkedAt, this.#host.layer.clock.now())
    if (since >= recheckMs(this.#host.env) && !this.#quit.aborted) this.check()
  }

  syncForParts(): Promise<PagesSyncResult> {
    return this.#sync(true)
  }

  /** When the disk fails, the check counts as one that did not reach the feed, and is made again later. */
  #sync(forParts: boolean): Promise<PagesSyncResult> {
    return this.bundles.sync({ forParts }).catch((failure) => ({ status: 'unreachable', reason: textOf(failure) }))
  }
}
