// How large a box is that shows its name alone.
import type { Size } from '@quendal/diagrams/layouts/graph'
import { largest } from '@quendal/diagrams/layouts/measures'
import { lettersIn } from './name-fit'

export const CHIP_METRICS = {
  height: 40,
  padX: 10,
  /** The width of a letter, as a part of the font size; generous, since a name has few. */
  glyph: 0.62,
  /** Kept free at the end for the fold button. */
  foldRoom: 26,
  /** Of a name on one line, and on two. */
  fontSize: 16,
  smallFontSize: 13,
} as const

const LEAST_WIDTH = 72
const MOST_WIDTH = 260

/** One line where the name allows it, else two. */
export function nameChipSize(name: string, endRoom: number = CHIP_METRICS.foldRoom): Size {
  const { padX, glyph, fontSize, smallFontSize, height } = CHIP_METRICS
  const room = 2 * padX + endRoom
  const letters = lettersIn(name.trim())
  const oneLine = Math.ceil(letters * glyph * fontSize) + room
  // Words seldom break in the middle, so each line gets a few letters more.
  const twoLines = Math.ceil((letters / 2 + 3) * glyph * smallFontSize) + room
  const width = oneLine <= MOST_WIDTH ? oneLine : Math.min(twoLines, MOST_WIDTH)
  return { width: Math.max(width, LEAST_WIDTH), height }
}

/** One size in which all these names show. */
export const uniformChipSize = (names: readonly string[]): Size => ({
  width: largest(
    names.map((name) => nameChipSize(name).width),
    LEAST_WIDTH,
  ),
  height: CHIP_METRICS.height,
})
