/*
 * Compares chosen rows of the generated air table with known values for the left and the right
 * side.
 */
import { expect, test } from 'vitest'
import { AIR_TABLE } from './air-table.generated'

test.for([
  [11, 11, ['letter-i', 'wifi-zero']],
  [1, 21, ['signal-zero']],
  [3, 19, ['tally-1']],
  [3, 14, ['tally-2']],
  [3, 9, ['tally-3']],
  [3, 4, ['tally-4', 'euro', 'saudi-riyal']],
  [1, 12, ['volume']],
  [1, 11, ['signal-medium']],
  [1, 6, ['signal-high']],
  [2, 8, ['margin-left']],
  [8, 2, ['margin-right']],
  [7, 7, ['move-up', 'move-down', 'half-note', 'section']],
  [8, 8, ['line-dot-top-vertical', 'line-dot-bottom-vertical']],
  [6, 6, ['chevron-first', 'chevron-last', 'text-cursor', 'wine']],
  [5, 5, ['asterisk', 'watch', 'venus']],
  [4, 4, ['ampersand', 'divide', 'mouse']],
  [0.75, 1, ['pointer-off']],
] as const)('the measured air is %d and %d for %j', ([left, right, glyphs]) => {
  // The two numbers must match exactly, but the glyph list need only contain the given names, in
  // any order. A row can thus gain glyphs without breaking its case.
  expect(AIR_TABLE).toContainEqual([left, right, expect.arrayContaining([...glyphs])])
})
