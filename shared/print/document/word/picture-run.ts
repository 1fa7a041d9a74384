import { ImageRun } from 'docx'
import type { ResolvedImage } from '../export/images/resolve-images'

/** The library takes pixels of a screen, and we count points. */
const PIXELS_PER_POINT = 96 / 72

/** The picture as large as the box allows, in points. */
export function pictureRun(
  { bytes, mime, ...image }: ResolvedImage,
  box: { readonly width: number; readonly height: number },
  alt: string,
): ImageRun {
  const scale = Math.min(1, box.width / image.width, box.height / image.height)
  return new ImageRun({
    type: mime === 'image/png' ? 'png' : mime === 'image/gif' ? 'gif' : 'jpg',
    data: bytes,
    transformation: {
      width: image.width * scale * PIXELS_PER_POINT,
      height: image.height * scale * PIXELS_PER_POINT,
    },
    altText: { name: alt || 'image', description: alt, title: alt },
  })
}
