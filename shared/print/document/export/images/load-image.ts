/** The bytes at a picture's address; nothing when there are none. */
export type ImageLoader = (address: string) => Promise<Uint8Array | null | undefined>

const DATA_ADDRESS = /^data:image\/[\w.+-]+;base64,/i

/** A server that accepts and stays silent must not hold up a document for ever. */
const LONGEST_WAIT_MS = 10_000

export const defaultImageLoader: ImageLoader = async (address) => {
  const data = DATA_ADDRESS.exec(address)?.[0]
  if (data !== undefined) return Uint8Array.from(atob(address.slice(data.length)), (sign) => sign.charCodeAt(0))
  if (!/^https?:/i.test(address) || typeof fetch !== 'function') return null
  const answer = await fetch(address, { credentials: 'omit', signal: AbortSignal.timeout(LONGEST_WAIT_MS) })
  return answer.ok ? new Uint8Array(await answer.arrayBuffer()) : null
}
