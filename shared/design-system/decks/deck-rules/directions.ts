/** The order in which choices for later take free edges, and in which answers are listed. */
export const DECK_DIRECTIONS = ['up', 'left', 'right', 'down'] as const

export type Direction = (typeof DECK_DIRECTIONS)[number]

/** On the screen's axes: x to the right, y downwards. */
export const DIRECTION_VECTORS: Readonly<Record<Direction, { readonly x: number; readonly y: number }>> = {
  right: { x: 1, y: 0 },
  left: { x: -1, y: 0 },
  up: { x: 0, y: -1 },
  down: { x: 0, y: 1 },
}

export const isDirection = (word: unknown): word is Direction => (DECK_DIRECTIONS as readonly unknown[]).includes(word)

/** The longer axis decides; on a tie the horizontal one. */
export function directionOf(dx: number, dy: number): Direction {
  if (Math.abs(dx) >= Math.abs(dy)) return dx < 0 ? 'left' : 'right'
  return dy < 0 ? 'up' : 'down'
}
