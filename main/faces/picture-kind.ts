import { pictureHeader } from '@quendal/kit/picture-header'

export type PictureKind = 'png' | 'webp' | 'jpeg' | 'gif' | 'svg'

const HEAD_BYTES = 2048

/**
 * Decoding as many takes this process a tenth of a second, in which no window gets a key. A tiny file can have far more,
 * which the engine draws in a process of its own. Beyond the second number that takes too long as well.
 */
const MOST_PIXELS_HERE = 2048 ** 2
const MOST_PIXELS = 4096 ** 2

/** `\s` also matches a byte-order mark. */
const SVG_START = /^\s*(?:<\?xml[^>]*>\s*)?(?:<!--(?:(?!-->).)*-->\s*)?(?:<!doctype[^>]*>\s*)?<svg[\s>]/is

/** The format of an app's picture, as far as faces can be made of it. */
export function pictureKind(bytes: Uint8Array): PictureKind | null {
  const kind = pictureHeader(bytes)?.kind
  if (kind) return kind === 'avif' ? null : kind
  return SVG_START.test(Buffer.from(bytes.subarray(0, HEAD_BYTES)).toString('utf8')) ? 'svg' : null
}

type Decoder = 'codec' | 'engine'

/** What makes pixels of it; null when nobody should try. */
export function decoderOf(bytes: Uint8Array, kind: PictureKind | null): Decoder | null {
  if (kind === 'svg' || kind === 'gif') return 'engine'
  const { width, height } = pictureHeader(bytes)?.size ?? { width: 0, height: 0 }
  if (width * height <= MOST_PIXELS_HERE) return 'codec'
  return width * height <= MOST_PIXELS ? 'engine' : null
}
