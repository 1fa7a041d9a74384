import { pictureHeader } from '@quendal/kit/picture-header'
import type { Size } from '../port'

/** Colour profiles of screens have a few thousand bytes. */
const MOST_PROFILE_BYTES = 2 ** 16

const PNG_CHUNKS_AT = 8
const WEBP_CHUNKS_AT = 12

function* pngChunks(file: Buffer) {
  for (let at = PNG_CHUNKS_AT; at + 8 <= file.length; ) {
    const length = file.readUInt32BE(at)
    yield { name: file.toString('latin1', at + 4, at + 8), length }
    at += length + 12
  }
}

function* webpChunks(file: Buffer) {
  for (let at = WEBP_CHUNKS_AT; at + 8 <= file.length; ) {
    const name = file.toString('latin1', at, at + 4)
    const length = file.readUInt32LE(at + 4)
    yield { name, at }
    // What belongs to a picture of an animation lies inside a chunk of its own.
    at += name === 'ANMF' ? 24 : 8 + length + (length % 2)
  }
}

/**
 * Whether the codec would unpack far more than the picture that the file claims to be, for seconds: a packed colour
 * profile, or a frame that is larger than its canvas.
 */
export function hasHiddenCosts(bytes: Uint8Array, claimed: Size): boolean {
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const kind = pictureHeader(bytes)?.kind
  if (kind === 'png') return pngChunks(file).some(({ name, length }) => name === 'iCCP' && length > MOST_PROFILE_BYTES)
  if (kind !== 'webp') return false
  return webpChunks(file).some(({ name, at }) => {
    if (name !== 'VP8 ' && name !== 'VP8L') return false
    // As a file of its own, which begins with its frame.
    const frame = pictureHeader(Buffer.concat([file.subarray(0, WEBP_CHUNKS_AT), file.subarray(at, at + 32)]))?.size
    return frame !== undefined && frame.width * frame.height > claimed.width * claimed.height
  })
}
