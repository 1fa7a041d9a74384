import type { DesktopWindow, Picture } from '@quendal/window-layer/port'
import type { PictureKind } from '../faces'

/** Draws markup into a square. `markupAt` is given the side of the box that it has to fill. */
export type DrawSvg = (
  window: DesktopWindow,
  markupAt: (box: number) => string,
  side: number,
) => Promise<Pick<Picture, 'toPng'>>

/** Draws any picture that the engine can show, fitted whole into a transparent square. */
export async function pictureToPng(
  drawSvg: DrawSvg,
  window: DesktopWindow,
  bytes: Uint8Array,
  kind: PictureKind,
  side = 256,
): Promise<Uint8Array> {
  const address = `data:image/${kind === 'svg' ? 'svg+xml' : kind};base64,${Buffer.from(bytes).toString('base64')}`
  const markupAt = (box: number) =>
    `<img src="${address}" width="${box}" height="${box}" style="display:block;object-fit:contain">`
  return (await drawSvg(window, markupAt, side)).toPng()
}
