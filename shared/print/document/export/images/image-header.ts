export type ImageMime = 'image/png' | 'image/gif' | 'image/jpeg'

export interface ImageHeader {
  readonly mime: ImageMime
  /** As the file states them, before a photo is turned. */
  readonly width: number
  readonly height: number
  /** A photo that is shown otherwise than it is stored. */
  readonly isTurned: boolean
}

const beginsWith = (bytes: Uint8Array, signs: readonly number[], at = 0) =>
  signs.every((sign, index) => bytes[at + index] === sign)

const EXIF = [0x45, 0x78, 0x69, 0x66, 0, 0]
const LITTLE_ENDIAN = 0x49
const ORIENTATION = 0x0112
const ENTRY_LENGTH = 12

/** Whether a segment of camera notes says that the photo has to be turned or mirrored. */
function saysTurned(segment: DataView<ArrayBufferLike>): boolean {
  const notes = new DataView(segment.buffer, segment.byteOffset + EXIF.length, segment.byteLength - EXIF.length)
  const isLittle = notes.getUint8(0) === LITTLE_ENDIAN
  const list = notes.getUint32(4, isLittle)
  const count = notes.getUint16(list, isLittle)
  for (let entry = list + 2; entry < list + 2 + count * ENTRY_LENGTH; entry += ENTRY_LENGTH) {
    if (notes.getUint16(entry, isLittle) === ORIENTATION) return notes.getUint16(entry + 8, isLittle) > 1
  }
  return false
}

const isFrame = (marker: number) => marker >= 192 && marker <= 207 && ![196, 200, 204].includes(marker)

function jpegHeader(bytes: Uint8Array, view: DataView<ArrayBufferLike>): ImageHeader | undefined {
  let isTurned = false
  for (let at = 2; at + 9 < bytes.length; ) {
    if (bytes[at] !== 255) {
      at++
      continue
    }
    const marker = view.getUint8(at + 1)
    // Bytes of 255 may fill the place before a marker.
    if (marker === 255) {
      at++
      continue
    }
    const length = view.getUint16(at + 2)
    if (isFrame(marker)) {
      return { mime: 'image/jpeg', width: view.getUint16(at + 7), height: view.getUint16(at + 5), isTurned }
    }
    const end = Math.min(at + 2 + length, bytes.length)
    if (marker === 225 && beginsWith(bytes, EXIF, at + 4)) {
      try {
        isTurned = saysTurned(new DataView(bytes.buffer, bytes.byteOffset + at + 4, end - at - 4))
      } catch {
        // Notes that lead out of their segment say nothing.
      }
    }
    at += 2 + length
  }
  return undefined
}

/** What a picture's first bytes say of it; nothing for another kind of file. */
export function sniffImage(bytes: Uint8Array): ImageHeader | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (beginsWith(bytes, [137, 80, 78, 71]) && bytes.length >= 24) {
    return { mime: 'image/png', width: view.getUint32(16), height: view.getUint32(20), isTurned: false }
  }
  if (beginsWith(bytes, [71, 73, 70]) && bytes.length >= 10) {
    return { mime: 'image/gif', width: view.getUint16(6, true), height: view.getUint16(8, true), isTurned: false }
  }
  return beginsWith(bytes, [255, 216]) ? jpegHeader(bytes, view) : undefined
}

const PNG_END = [0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82]

/** A file that was cut off still has its header. Writers who unpack it would fail. */
export function isWholeImage(bytes: Uint8Array, mime: ImageMime): boolean {
  if (mime === 'image/gif') return true
  const end = mime === 'image/png' ? PNG_END : [255, 217]
  // Some programs add bytes of their own after the end.
  for (let at = bytes.length - end.length; at > 0; at--) if (beginsWith(bytes, end, at)) return true
  return false
}
