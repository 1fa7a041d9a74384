// The form in which the drawings of the feature areas are stored: one row each, in the order of the feature table.
import type { Dot, Placing, TileFit } from '../drawing'

export type StoredDrawing = readonly [s: string, n: Dot, f?: readonly Dot[]]

export type StoredGlyph = readonly [
  s: string,
  n: Dot,
  f: readonly Dot[],
  tile: TileFit,
  flags: number,
  small?: readonly [s: string, n?: Dot | null, f?: readonly Dot[]] | null,
  tileSmall?: TileFit | null,
  bold?: StoredDrawing,
]

export type StoredLine = StoredDrawing | Placing

export const RING_FLAG = 1
export const DARK_INK_FLAG = 2
