/*
 * Pins how ratio texts are read, labelled and hinted, and how a list of them is grouped.
 */
import { expect, test } from 'vitest'
import { ratioGroups, ratioHint, ratioLabel, ratioOf } from './ratios'

// A zero on either side makes the text no ratio, so it has no hint.
test.for([
  ['16:9', 16 / 9, '16:9', 'Landscape'],
  ['2 / 3', 2 / 3, '2 / 3', 'Portrait'],
  ['1.5X1.5', 1, '1.5X1.5', 'Square'],
  ['0:9', undefined, '0:9', undefined],
  ['9:0', undefined, '9:0', undefined],
  ['match_input', undefined, 'Match input', undefined],
] as const)('%s is %s, "%s", %s', ([value, ratio, label, hint]) => {
  expect([ratioOf(value), ratioLabel(value), ratioHint(value)]).toEqual([ratio, label, hint])
})

test('the common ratios come first; of more than six the others are folded, the widest first', () => {
  // "32:18" stands in the common place of 16:9 because it comes first in the options; the later
  // "16:9" falls to the rest.
  expect(ratioGroups(['5:4', 'auto', '4:3', '32:18', '1:1', '16:9'])).toEqual([
    { options: ['auto'] },
    { options: ['1:1', '32:18', '4:3', '16:9', '5:4'] },
  ])
  expect(ratioGroups(['2:3', '1:1', '21:9', '9:16', '3:2', '16:9', '5:4'])).toEqual([
    { options: ['1:1', '16:9', '9:16'] },
    { heading: 'More ratios', options: ['21:9', '3:2', '5:4', '2:3'], collapsed: true },
  ])
})
