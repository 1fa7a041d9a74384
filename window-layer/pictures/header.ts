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

/** The first chunk says it, each of the three kinds (extended, lossless, lossy) in a way of its own. */
function webpSize(file: Buffer): Size | null {
  if (file.length < 30) return null
  const chunk = file.toString('latin1', 12, 16)
  if (chunk === 'VP8X') return { width: file.readUIntLE(24, 3) + 1, height: file.readUIntLE(27, 3) + 1 }
  if (chunk === 'VP8L') {
    const sides = file.readUInt32LE(21)
    return { width: (sides & 0x3fff) + 1, height: ((sides >> 14) & 0x3fff) + 1 }
  }
  return chunk === 'VP8 ' ? { width: file.readUInt16LE(26) & 0x3fff, height: file.readUInt16LE(28) & 0x3fff } : null
}

/** The size that a PNG, JPEG or WebP claims. The codec tells it only after decoding, too late for a huge picture. */
export function claimedSize(bytes: Uint8Array): Size | null {
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length)
  if (file.subarray(0, 3).equals(JPEG_SIGNATURE)) return jpegSize(file)
  if (file.toString('latin1', 0, 4) === 'RIFF' && file.toString('latin1', 8, 12) === 'WEBP') return webpSize(file)
  if (file.length < 24 || !file.subarray(0, 8).equals(PNG_SIGNATURE)) return null
  return { width: file.readUInt32BE(16), height: file.readUInt32BE(20) }
}
