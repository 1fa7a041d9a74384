import type { Size } from '../port'

const PNG_SIGNATURE = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10])
const JPEG_SIGNATURE = Buffer.from([255, 216, 255])

/** Markers 0xC0 to 0xCF begin a frame, but for three that were given other jobs. */
const beginsFrame = (marker: number) => marker >> 4 === 0xc && ![0xc4, 0xc8, 0xcc].includes(marker)

function jpegSize(file: Buffer): Size | null {
  let at = 2
  while (at + 9 <= file.length && file[at] === 0xff) {
    const marker = file.readUInt8(at + 1)
    if (beginsFrame(marker)) return { width: file.readUInt16BE(at + 7), height: file.readUInt16BE(at + 5) }
    at += marker === 0xff ? 1 : 2 + file.readUInt16BE(at + 2)
  }
  return null
}

/** The size that a PNG or JPEG claims. The codec tells it only after decoding, too late for a huge picture. */
export function claimedSize(bytes: Uint8Array): Size | null {
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length)
  if (file.subarray(0, 3).equals(JPEG_SIGNATURE)) return jpegSize(file)
  if (file.length < 24 || !file.subarray(0, 8).equals(PNG_SIGNATURE)) return null
  return { width: file.readUInt32BE(16), height: file.readUInt32BE(20) }
}
