/*
 * Checks both directions of the sheet code: a grid read into records, and records laid out as the
 * sheets of an export. Most export cases call `recordSheets`, imported from its own module because
 * the index does not export it, so that cells can be compared before they become bytes.
 */
import { expect, test } from 'vitest'
import { recordsWorkbook, rowsFromGrid } from '.'
import { recordSheets } from './workbook'

// The byte order mark goes before the names are compared, so the first three headers count as
// equal. In the third case "Name (2)" is taken, so the second "Name" becomes "Name (3)". Blank
// headers are not numbered.
test.each([
  [
    ['\uFEFFName', 'Name', 'Name'],
    ['Name', 'Name (2)', 'Name (3)'],
  ],
  [
    ['Name', 'Name (2)', 'Name'],
    ['Name', 'Name (2)', 'Name (3)'],
  ],
  [
    ['Name', 'Name', 'Name (2)', 'Name (2)'],
    ['Name', 'Name (3)', 'Name (2)', 'Name (2) (2)'],
  ],
  [
    [' ', ' ', null, 7],
    [' ', ' ', '', '7'],
  ],
])('the headers %j become %j', (first, headers) => expect(rowsFromGrid([first]).headers).toEqual(headers))

test('rows become records of texts, without blank rows and unheaded columns', () => {
  const { rows } = rowsFromGrid([
    ['A', '', '__proto__'],
    [0, 'dropped', 'kept'],
    [' ', null],
    [null, 'only this'],
  ])
  // Compared as JSON because `__proto__` in an object literal would set the prototype instead of a
  // key. The last row stays although its only text lies in the unheaded column, since blankness is
  // judged over all cells.
  expect(JSON.stringify(rows)).toBe('[{"A":"0","__proto__":"kept"},{"A":"","__proto__":""}]')
  expect(rowsFromGrid([])).toEqual({ headers: [], rows: [] })
})

test('an export says what it withholds and where to go on', () => {
  // The column "toString" guards against inherited members: neither the rows nor the labels own
  // it, so its cells are null and its header is the key.
  const records = {
    columns: ['name', 'tags', 'pay', 'toString'],
    rows: [
      { name: { f: 'HYPERLINK("x")' }, tags: ['a', 'b'], pay: null },
      { name: 1.5, tags: false },
    ],
    withheld: { pay: 'It is sensitive.', ssn: { needs: 'admin' } },
    page: { returned: 500, next: 500 },
  }
  // `next` counts from 0, so 500 is announced as row 501.
  expect(recordSheets(records, { pay: 'Pay' }, ' Q1/Q2 ')).toEqual([
    {
      name: 'Q1 Q2',
      rows: [
        ['name', 'tags', 'Pay', 'toString'],
        ['{"f":"HYPERLINK(\\"x\\")"}', 'a, b', null, null],
        [1.5, false, null, null],
      ],
    },
    {
      name: 'Withheld columns',
      rows: [
        ['Column', 'Why it is empty in this export'],
        ['Pay', 'It is sensitive.'],
        ['ssn', '{"needs":"admin"}'],
      ],
    },
    {
      name: 'More rows',
      rows: [['This file holds the first 500 rows. The table has more; export again from row 501.']],
    },
  ])
})

test('a whole export is one sheet, and a text too long for a cell is cut visibly', async () => {
  // "[?]" consists of signs that a sheet name may not have, so the default name is used. No
  // reasons and a null `next` mean no further sheets.
  const records = { columns: ['a'], rows: [{ a: 'x'.repeat(40_000) }], withheld: {}, page: { returned: 1, next: null } }
  expect(recordSheets(records, {}, '[?]')).toEqual([
    { name: 'Records', rows: [['a'], [expect.stringMatching(/x… \[cut/)]] },
  ])
  expect((await recordsWorkbook(records)).length).toBeGreaterThan(0)
})
