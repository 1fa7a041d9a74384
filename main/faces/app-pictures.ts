import type { Picture, Pictures } from '@quendal/window-layer/port'

/** Anything smaller is a placeholder. */
const LEAST_SIDE_PX = 16
/** The ground on which the platform draws a company's letters when it has no picture of it. */
const MARK_RGB = [24, 24, 27]
const MARK_TOLERANCE = 3

/** A real picture stands on white, so four dark corners tell the platform's drawn letters. */
function hasMarkCorners(picture: Picture): boolean {
  const { width, height } = picture
  const pixels = picture.pixels()
  const corners = [1, height - 2].flatMap((y) => [1, width - 2].map((x) => (y * width + x) * 4))
  return corners.every((at) =>
    MARK_RGB.every((wanted, channel) => Math.abs((pixels[at + channel] ?? 0) - wanted) <= MARK_TOLERANCE),
  )
}

/** Whether it is worth showing. `header` is the response's `x-orvek-icon`, which an older platform does not send. */
export function isPicture(picture: Picture | null, header?: string | null): picture is Picture {
  if (header === 'mark' || !picture || Math.min(picture.width, picture.height) < LEAST_SIDE_PX) return false
  return header === 'picture' || !hasMarkCorners(picture)
}

/** The picture fitted whole into a square; the rest is transparent. */
export function fittedInSquare(pictures: Pictures, picture: Picture, side: number): Picture {
  const scaled = (length: number) => Math.max(1, Math.round((length * side) / Math.max(picture.width, picture.height)))
  const [width, height] = [scaled(picture.width), scaled(picture.height)]
  const fitted = picture.resize({ width, height }).pixels()
  const [left, top] = [Math.floor((side - width) / 2), Math.floor((side - height) / 2)]
  const square = new Uint8Array(side * side * 4)
  for (let row = 0; row < height; row++) {
    square.set(fitted.subarray(row * width * 4, (row + 1) * width * 4), ((top + row) * side + left) * 4)
  }
  return pictures.fromPixels({ width: side, height: side }, square)
}

/** It says PNG whatever the format is: engines go by the bytes. */
export function pictureAddress(bytes: Uint8Array): string {
  return `data:image/png;base64,${Buffer.from(bytes).toString('base64')}`
}
