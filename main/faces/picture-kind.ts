import { pictureHeader } from '@quendal/kit/picture-header'

export type PictureKind = 'png' | 'webp' | 'jpeg' | 'gif' | 'svg'

const HEAD_BYTES = 2048

/** `\s` also matches a byte-order mark. */
const SVG_START = /^\s*(?:<\?xml[^>]*>\s*)?(?:<!--(?:(?!-->).)*-->\s*)?(?:<!doctype[^>]*>\s*)?<svg[\s>]/is

/** The format of an app's picture, as far as faces can be made of it. */
export function pictureKind(bytes: Uint8Array): PictureKind | null {
  const kind = pictureHeader(bytes)?.kind
  if (kind) return kind === 'avif' ? null : kind
  return SVG_START.test(Buffer.from(bytes.subarray(0, HEAD_BYTES)).toString('utf8')) ? 'svg' : null
}
