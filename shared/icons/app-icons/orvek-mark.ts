import type { AppIconGlyph } from './drawing'

/** The product's mark, an O that is an orbit. `npm run generate` draws the application's icon from it. */
export const ORVEK_MARK = {
  s: 'M20.95 11.06A9 9 0 1 1 12.94 3.05',
  f: [[18.36, 5.64, 2.6]],
  n: [12, 12, 3.4],
  tile: [12, 12, 32.6, 2.6],
} as const satisfies AppIconGlyph
