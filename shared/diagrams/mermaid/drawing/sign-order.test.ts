import { expect, test } from 'vitest'
import { withSignsInOrder } from './sign-order'

test.for([
  ['<tspan x="0">יש חתימה?</tspan>', '<tspan x="0">יש חתימה?|</tspan>'],
  ['<text>(חדש)</text>', '<text>|(חדש)|</text>'],
  ['<text>(New) Sign?</text><title>מה?</title>', '<text>(New) Sign?</text><title>מה?</title>'],
] as const)('%s has its signs where they are read', ([svg, marked]) => {
  expect(withSignsInOrder(svg).replaceAll('\u200F', '|')).toBe(marked)
})
