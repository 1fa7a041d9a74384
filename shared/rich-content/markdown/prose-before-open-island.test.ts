import { expect, test } from 'vitest'
import { proseBeforeOpenIsland } from './prose-before-open-island'

const FENCE = '```'

test.for([
  ['Words\n', `${FENCE}js\nlet a`],
  ['Words\n', `> - 1.  ${FENCE}js\nlet a`],
  ['Words\n', '  ~~~\nlet a'],
  [`Words with ${FENCE}code${FENCE}`, ''],
  // Tried in each possible way, this line would take longer than anyone lives.
  [`${'> -  '.repeat(1000)}x`, ''],
] as const)('%j is the prose before %j', ([prose, island]) => {
  expect(proseBeforeOpenIsland(prose + island)).toBe(prose)
})
