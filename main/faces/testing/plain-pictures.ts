/*
 * Makes test pictures of one colour and reads single pixels back from decoded ones.
 */
import { Transformer } from '@napi-rs/image'
import type { Picture } from '@quendal/window-layer/port'

type Rgba = readonly [number, number, number, number]

export const RED: Rgba = [255, 0, 0, 255]

/** A picture of one colour, to be encoded in any format. */
export function plain(width: number, height: number, color: Rgba = RED): Transformer {
  return Transformer.fromRgbaPixels(Buffer.alloc(width * height * 4, Buffer.from(color)), width, height)
}

export function pixelAt(picture: Picture | null, x: number, y: number): number[] {
  // Four bytes a pixel, row after row: x 2, y 1 in a picture 10 wide starts at byte 48.
  const at = (y * (picture?.width ?? 0) + x) * 4
  // Without a picture the result is an empty list.
  return [...(picture?.pixels().subarray(at, at + 4) ?? [])]
}
