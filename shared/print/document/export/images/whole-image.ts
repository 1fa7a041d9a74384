/** The formats that files hold as they are. */
export type ImageMime = 'image/png' | 'image/gif' | 'image/jpeg'

const PNG_END = [0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82]

/** A file that was cut off still has its header. Writers who unpack it would fail. */
export function isWholeImage(bytes: Uint8Array, mime: ImageMime): boolean {
  if (mime === 'image/gif') return true
  const end = mime === 'image/png' ? PNG_END : [255, 217]
  // Some programs add bytes of their own after the end.
  for (let at = bytes.length - end.length; at > 0; at--) {
    if (end.every((sign, index) => bytes[at + index] === sign)) return true
  }
  return false
}
