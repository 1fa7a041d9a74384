import { nap } from '@quendal/kit/nap'
import { FONTS_FOLDER } from './font-files'
import type { ReadFontFile } from './font-loaders'

/** A server that accepts and stays silent must not hold up a document for ever. */
const LONGEST_WAIT_MS = 10_000

/** Some fonts come with the first update, of 30 MB. */
const LONGEST_WAIT_WHEN_NEEDED_MS = 300_000
const NOT_ARRIVED = 503
const ASK_AGAIN_MS = 1000

async function read(file: string, page: string, isNeeded: boolean): Promise<Uint8Array | null> {
  const address = new URL(`${FONTS_FOLDER}/${file}`, page)
  const isAwaited = isNeeded && navigator.onLine
  const signal = AbortSignal.timeout(isAwaited ? LONGEST_WAIT_WHEN_NEEDED_MS : LONGEST_WAIT_MS)
  let answer = await fetch(address, { signal })
  while (isAwaited && navigator.onLine && answer.status === NOT_ARRIVED) {
    await nap(ASK_AGAIN_MS, signal)
    answer = await fetch(address, { signal })
  }
  // A page that was opened from a disk gets its files without a status.
  const isHad = answer.ok || (answer.status === 0 && address.protocol === 'file:')
  return isHad ? new Uint8Array(await answer.arrayBuffer()) : null
}

/**
 * Reads the files of the fonts' folder beside a page, each once; null when one can't be had, and then the next call asks
 * again.
 */
export function fontFilesBeside(pageAddress: () => string | undefined): ReadFontFile {
  const files = new Map<string, Promise<Uint8Array | null>>()
  return (file, isNeeded = false) => {
    const page = pageAddress()
    if (page === undefined) return Promise.resolve(null)
    const known = files.get(file)
    if (known) return known
    const reading = read(file, page, isNeeded)
      .catch(() => null)
      .then((bytes) => {
        if (bytes === null) files.delete(file)
        return bytes
      })
    files.set(file, reading)
    return reading
  }
}

export const fetchFontFile: ReadFontFile = fontFilesBeside(() =>
  typeof document === 'undefined' ? undefined : document.baseURI,
)
