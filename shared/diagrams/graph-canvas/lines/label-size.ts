import type { Size } from '@quendal/diagrams/layouts/graph'
import { lettersIn } from '../names/name-fit'

/** The label as it is drawn, in pixels at zoom 1. */
const LETTER = 6.2
const LINE_HEIGHT = 15
const MOST_WIDTH = 168
const PADDING = { x: 14, y: 6 }

/** Guessed from the text: measuring would cost a drawing for each label. */
export function labelSize(text: string): Size {
  const width = lettersIn(text) * LETTER
  const lines = Math.ceil(width / (MOST_WIDTH - PADDING.x))
  return {
    // Balanced lines are shorter than the room they have, but words don't break.
    width: Math.min(MOST_WIDTH, width / lines + (lines > 1 ? 4 * LETTER : 0) + PADDING.x),
    height: lines * LINE_HEIGHT + PADDING.y,
  }
}
