/*
 * Checks filterWayOut against a table of menus, queries and the rows each should give.
 */
import { expect, test } from 'vitest'
import { filterWayOut, type WayOut } from './ways-out'

const WAYS: WayOut[] = [
  { value: 'fee', label: 'A fee', group: 'Money' },
  {
    value: 'taxes',
    label: 'Taxes',
    items: [
      { value: 'vat', label: 'VAT' },
      { value: 'income', label: 'On income' },
    ],
  },
  { value: 'later', label: 'Paid later', meta: 'incl. tax' },
]
const LOOSE: WayOut[] = [
  { value: 'a', label: 'Sub', items: [{ value: 'b', label: 'One x' }] },
  { value: 'c', label: 'x' },
]

// In the ' TAX' case the query is trimmed and folded. "VAT" and "On income" match by their heading
// "Taxes", which is written on the first of them alone. "Paid later" matches by its note and
// regains "Money", the heading it inherited from the row that opened that section.
test.for<[WayOut[], string, WayOut[]]>([
  [WAYS, '  ', WAYS],
  [
    WAYS,
    ' TAX',
    [
      { value: 'vat', label: 'VAT', group: 'Taxes' },
      { value: 'income', label: 'On income' },
      { value: 'later', label: 'Paid later', meta: 'incl. tax', group: 'Money' },
    ],
  ],
  [WAYS, 'fee', [{ value: 'fee', label: 'A fee', group: 'Money' }]],
  [WAYS, 'none', []],
  // What has no heading comes before the first one.
  [
    LOOSE,
    'x',
    [
      { value: 'c', label: 'x' },
      { value: 'b', label: 'One x', group: 'Sub' },
    ],
  ],
])('of %j, "%s" finds %j', ([ways, query, found]) => {
  expect(filterWayOut(ways, query)).toEqual(found)
})
