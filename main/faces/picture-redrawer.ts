import { whicheverWay } from '../steps'
import type { FaceDrawings } from './drawings'
import type { PictureKind } from './picture-kind'

const SIDE_PX = 256

/**
 * Draws any picture that the engine can show, fitted whole into a transparent square. One after the other: each takes a
 * page process, and a list of apps can bring dozens.
 */
export function pictureRedrawer(
  drawSvg: FaceDrawings['drawSvg'],
): (bytes: Uint8Array, kind: PictureKind) => Promise<Uint8Array> {
  let last: Promise<unknown> = Promise.resolve()
  return (bytes, kind) => {
    const address = `data:image/${kind === 'svg' ? 'svg+xml' : kind};base64,${Buffer.from(bytes).toString('base64')}`
    const markupAt = (box: number) =>
      `<img src="${address}" width="${box}" height="${box}" style="display:block;object-fit:contain">`
    const drawn = whicheverWay(last).then(async () => (await drawSvg(null, markupAt, SIDE_PX)).toPng())
    last = drawn
    return drawn
  }
}
