import { existsSync } from 'node:fs'
import { sep } from 'node:path'
import type { Clock, OwnFileAnswer, OwnFileRequest, Page } from '@quendal/window-layer/port'
import { type PageBundles, type PagesSyncResult, pathInside } from './bundles'
import { INDEX_PAGE } from './paths'

export const PART_WAIT_MS = 120_000
export const PART_PAUSE_MS = 5_000

const IN_NEWER_VERSION = { status: 404, text: "This part comes with the newer version of this app's page." }
const NOT_ARRIVED = { status: 503, text: 'This part of the app has not arrived yet.' }

export interface MissingPartsHost {
  readonly installerFolder: string
  readonly bundles: Pick<PageBundles, 'installerPage' | 'isStored' | 'syncedFileFor'>
  readonly clock: Pick<Clock, 'after'>
  /** Aborted when the application quits. */
  readonly quit: AbortSignal
  /** A sync that also brings the core's own release. It never rejects. */
  syncForParts(): Promise<PagesSyncResult>
  isBuiltPage(page: Page): boolean
  tellWaiting(page: Page, file: string): void
  /** The release that the page waits for is there, with this file or without it. */
  tellArrived(page: Page, file: string): void
  tellInstalled(version: string): void
}

/** Serves a file that the installer's core leaves out; returns nothing for any other. */
export async function answerMissingPart(
  host: MissingPartsHost,
  { file: asked, page }: OwnFileRequest,
): Promise<OwnFileAnswer | undefined> {
  const part = pathInside(host.installerFolder, asked)?.replaceAll(sep, '/')
  // When the index page itself is missing, there is no page that could wait for it.
  if (!part || part === INDEX_PAGE || existsSync(asked)) return undefined
  // The page came from the core, whatever is current by now. A part of another release would not fit it.
  const { version } = host.bundles.installerPage()
  const found = () => host.bundles.syncedFileFor(version, part)
  const atOnce = found()
  if (atOnce) return { file: atOnce }
  // What the whole release doesn't have is no part of the app, as a picture in an answer without a full address.
  const isNoPart = () => host.bundles.isStored(version)
  if (!page || !host.isBuiltPage(page) || isNoPart()) return undefined

  host.tellWaiting(page, part)
  const wait = waitOf(host, page)
  try {
    do {
      const result = await Promise.race([host.syncForParts(), wait.over])
      const file = found()
      if (file || isNoPart()) {
        host.tellArrived(page, part)
        return file ? { file } : undefined
      }
      if (result === undefined) break
      if (result.status === 'installed' || (result.status === 'current' && result.version !== version)) {
        host.tellInstalled(result.version)
        return IN_NEWER_VERSION
      }
    } while (await wait.pause())
    return NOT_ARRIVED
  } finally {
    wait.end()
  }
}

/** A wait for a part. It is over when its time is up, the page has moved on, or the application quits. */
function waitOf({ clock, quit }: MissingPartsHost, page: Page) {
  const over = Promise.withResolvers<undefined>()
  const stop = () => over.resolve(undefined)
  quit.addEventListener('abort', stop)
  const endings = [
    () => quit.removeEventListener('abort', stop),
    clock.after(PART_WAIT_MS, stop),
    ...(['navigated', 'process-ended', 'destroyed'] as const).map((event) => page.on(event, stop)),
  ]
  return {
    over: over.promise,
    /** Returns whether the wait goes on. */
    pause: () =>
      Promise.race([over.promise, new Promise((goOn) => endings.push(clock.after(PART_PAUSE_MS, () => goOn(true))))]),
    end() {
      for (const end of endings) end()
    },
  }
}
