// What a picture's first bytes say of it. Addresses and content types are often wrong.

export interface PictureSize {
  readonly width: number
  readonly height: number
}

export interface PictureHeader {
  readonly kind: 'png' | 'jpeg' | 'gif' | 'webp' | 'avif'
  /** As the file states it, before a photo is turned; nothing where it is cut off before that, and for AVIF. */
  readonly size?: PictureSize | undefined
  /** A photo that is shown otherwise than it is stored. */
  readonly isTurned: boolean
}

const EXIF = 'Exif\0\0'
const LITTLE_ENDIAN = 0x49
const ORIENTATION = 0x0112
const ENTRY_LENGTH = 12

const says = (bytes: DataView, at: number, signs: string): boolean =>
  at + signs.length <= bytes.byteLength &&
  Array.from(signs).every((sign, index) => bytes.getUint8(at + index) === sign.charCodeAt(0))

const partOf = (bytes: DataView, from: number, to: number) =>
  new DataView(bytes.buffer, bytes.byteOffset + from, Math.min(to, bytes.byteLength) - from)

/** Whether a camera's notes say that the photo has to be turned or mirrored. */
function saysTurned(notes: DataView): boolean {
  const isLittle = notes.getUint8(0) === LITTLE_ENDIAN
  const list = notes.getUint32(4, isLittle)
  const end = list + 2 + notes.getUint16(list, isLittle) * ENTRY_LENGTH
  for (let entry = list + 2; entry < end; entry += ENTRY_LENGTH) {
    if (notes.getUint16(entry, isLittle) === ORIENTATION) return notes.getUint16(entry + 8, isLittle) > 1
  }
  return false
}

/** Of the other kinds of frame that the format knows, decoders take no notice: such a one says nothing of the picture. */
const beginsFrame = (marker: number) => marker >= 0xc0 && marker <= 0xc2

function jpegHeader(bytes: DataView): PictureHeader {
  let isTurned = false
  for (let at = 2; at + 9 <= bytes.byteLength; ) {
    const marker = bytes.getUint8(at + 1)
    // Bytes of 0xFF may fill the place before a marker.
    if (bytes.getUint8(at) !== 0xff || marker === 0xff) {
      at++
      continue
    }
    if (beginsFrame(marker)) {
      const size = { width: bytes.getUint16(at + 7), height: bytes.getUint16(at + 5) }
      return { kind: 'jpeg', size, isTurned }
    }
    const end = at + 2 + bytes.getUint16(at + 2)
    if (marker === 0xe1 && says(bytes, at + 4, EXIF)) {
      try {
        isTurned = saysTurned(partOf(bytes, at + 4 + EXIF.length, end))
      } catch {
        // Notes that lead out of their segment say nothing.
      }
    }
    at = end
  }
  return { kind: 'jpeg', isTurned }
}

/** The first chunk says it, each of the three kinds (extended, lossless, lossy) in a way of its own. */
function webpSize(bytes: DataView): PictureSize | undefined {
  if (bytes.byteLength < 30) return undefined
  const uint24 = (at: number) => bytes.getUint32(at, true) & 0xffffff
  if (says(bytes, 12, 'VP8X')) return { width: uint24(24) + 1, height: (bytes.getUint32(26, true) >>> 8) + 1 }
  if (says(bytes, 12, 'VP8L')) {
    const sides = bytes.getUint32(21, true)
    return { width: (sides & 0x3fff) + 1, height: ((sides >> 14) & 0x3fff) + 1 }
  }
  const sideAt = (at: number) => bytes.getUint16(at, true) & 0x3fff
  return says(bytes, 12, 'VP8 ') ? { width: sideAt(26), height: sideAt(28) } : undefined
}

/** Nothing for any other kind of file. Which texts are drawings is for each caller to say. */
export function pictureHeader(file: Uint8Array): PictureHeader | undefined {
  const bytes = new DataView(file.buffer, file.byteOffset, file.byteLength)
  if (says(bytes, 0, '\x89PNG\r\n\x1a\n')) {
    const size = file.length < 24 ? undefined : { width: bytes.getUint32(16), height: bytes.getUint32(20) }
    return { kind: 'png', size, isTurned: false }
  }
  if (says(bytes, 0, '\xff\xd8\xff')) return jpegHeader(bytes)
  if (says(bytes, 0, 'GIF8')) {
    const size = file.length < 10 ? undefined : { width: bytes.getUint16(6, true), height: bytes.getUint16(8, true) }
    return { kind: 'gif', size, isTurned: false }
  }
  if (says(bytes, 0, 'RIFF') && says(bytes, 8, 'WEBP')) {
    return { kind: 'webp', size: webpSize(bytes), isTurned: false }
  }
  return says(bytes, 4, 'ftypavi') ? { kind: 'avif', isTurned: false } : undefined
}
