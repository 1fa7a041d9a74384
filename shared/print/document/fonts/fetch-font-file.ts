import { FONTS_FOLDER } from './font-files'

/** A server that accepts and stays silent must not hold up a document for ever. */
const LONGEST_WAIT_MS = 10_000

let page = typeof document === 'undefined' ? undefined : document.baseURI

/** A worker doesn't know beside which page the fonts lie. */
export const findFontsBeside = (address: string): void => {
  page = address
}

async function read(file: string): Promise<Uint8Array | null> {
  if (page === undefined) return null
  const address = new URL(`${FONTS_FOLDER}/${file}`, page)
  const answer = await fetch(address, { signal: AbortSignal.timeout(LONGEST_WAIT_MS) })
  // A page that was opened from a disk gets its files without a status.
  const isHad = answer.ok || (answer.status === 0 && address.protocol === 'file:')
  return isHad ? new Uint8Array(await answer.arrayBuffer()) : null
}

const files = new Map<string, Promise<Uint8Array | null>>()

/** A file of the fonts' folder, asked for once a page; null when it can't be had, and then the next call asks again. */
export function fetchFontFile(file: string): Promise<Uint8Array | null> {
  const known = files.get(file)
  if (known) return known
  const reading = read(file)
    .catch(() => null)
    .then((bytes) => {
      if (bytes === null) files.delete(file)
      return bytes
    })
  files.set(file, reading)
  return reading
}
