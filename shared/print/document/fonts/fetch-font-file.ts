import { FONTS_FOLDER } from './font-files'

/** A server that accepts and stays silent must not hold up a document for ever. */
const LONGEST_WAIT_MS = 10_000

async function read(file: string, page: string): Promise<Uint8Array | null> {
  const address = new URL(`${FONTS_FOLDER}/${file}`, page)
  const answer = await fetch(address, { signal: AbortSignal.timeout(LONGEST_WAIT_MS) })
  // A page that was opened from a disk gets its files without a status.
  const isHad = answer.ok || (answer.status === 0 && address.protocol === 'file:')
  return isHad ? new Uint8Array(await answer.arrayBuffer()) : null
}

type ReadFontFile = (file: string) => Promise<Uint8Array | null>

/**
 * Reads the files of the fonts' folder beside a page, each once; null when one can't be had, and then the next call asks
 * again.
 */
export function fontFilesBeside(pageAddress: () => string | undefined): ReadFontFile {
  const files = new Map<string, Promise<Uint8Array | null>>()
  return (file) => {
    const page = pageAddress()
    if (page === undefined) return Promise.resolve(null)
    const known = files.get(file)
    if (known) return known
    const reading = read(file, page)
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
