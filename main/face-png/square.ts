import type { Size } from '@quendal/window-layer/port'

/** The share of a face's side that its tile fills. */
export const TILE_SHARE = 0.92

const LEAST_SQUARE_PX = 16

export interface FaceSquare {
  /** The side at which the face is drawn, before it is scaled to the side that was asked for. */
  readonly square: number
  /** The side of the face's box in that square. */
  readonly box: number
  /** From the square's top and left edges to the box. */
  readonly offset: number
}

/** Lays a face in the largest square that the window holds, so that its tile covers `share` of it. */
export function faceSquare(content: Size, side: number, share: number): FaceSquare {
  const square = Math.max(LEAST_SQUARE_PX, Math.min(content.width, content.height, side))
  const box = Math.round((square * share) / TILE_SHARE)
  return { square, box, offset: Math.floor((square - box) / 2) }
}
