export type PictureKind = 'png' | 'webp' | 'jpeg' | 'gif' | 'svg'

const HEAD_BYTES = 2048

/** `\s` also matches a byte-order mark. */
const SVG_START = /^\s*(?:<\?xml[^>]*>\s*)?(?:<!--(?:(?!-->).)*-->\s*)?(?:<!doctype[^>]*>\s*)?<svg[\s>]/is

/** A picture's format by its first bytes: addresses and content types are often wrong. */
export function pictureKind(bytes: Uint8Array): PictureKind | null {
  const head = Buffer.from(bytes.subarray(0, HEAD_BYTES))
  const signature = head.toString('latin1')
  if (signature.startsWith('\x89PNG\r\n\x1a\n')) return 'png'
  if (signature.startsWith('RIFF') && signature.startsWith('WEBP', 8)) return 'webp'
  if (signature.startsWith('\xff\xd8\xff')) return 'jpeg'
  if (signature.startsWith('GIF8')) return 'gif'
  return SVG_START.test(head.toString('utf8')) ? 'svg' : null
}
