/*
 * Checks that tables written as JSON are read as markdown, and that edited markdown is written
 * back into the JSON it came from. Text that isn't such a table has to pass through both ways
 * unchanged.
 */
import { expect, test } from 'vitest'
import { readTableText, withTableChanged } from './json-table'

// The cases cover rows as lists and as objects, and what cells turn into: null becomes blank, true
// becomes "yes", a line break becomes `<br>` and a bare pipe is escaped.
test.for([
  [
    {
      headers: ['Name', 'Score'],
      rows: [
        ['Ann', 97.5],
        ['A | B', null],
      ],
    },
    '| Name | Score |\n| --- | --- |\n| Ann | 97.5 |\n| A \\| B |  |',
  ],
  [
    { columns: [{ key: 'n', title: 'Name' }, 'age'], data: [{ n: 'Ann', age: 3 }] },
    '| Name | age |\n| --- | --- |\n| Ann | 3 |',
  ],
  [{ headers: ['Sign'], rows: [[String.raw`a \| b`], []] }, '| Sign |\n| --- |\n| a \\| b |\n|  |'],
  [[{ a: 1 }, { a: 'x\ny', b: true }], '| a | b |\n| --- | --- |\n| 1 |  |\n| x<br>y | yes |'],
] as const)('%j is a table', ([value, markdown]) => {
  expect(readTableText(JSON.stringify(value))).toEqual({ title: '', content: markdown })
})

test('a table in JSON says above its rows what it is called, and where it is from', () => {
  const table = { type: 'table', title: 'Stock', source: 'Store', headers: ['Item'], rows: [['Lamp']] }
  expect(readTableText(JSON.stringify(table)).title).toBe('Stock · Source: Store')
})

// Markdown, an object without rows, JSON that is cut off and an empty list all come back as they
// are, without a title.
test.for(['| A |\n|---|\n| 1 |', '{"a": 1}', '{"rows": [', '[]'])('%j stays', (text) => {
  expect(readTableText(text)).toEqual({ title: '', content: text })
})

test.for([
  ['a cell', '| Lamp |', '| Candle \\| wick |'],
  ['a heading', '| left |', '| Left |'],
  ['one row less', '| Lamp | 3 |\n', ''],
  ['no row left', /\n\| Lamp.*/s, ''],
] as const)('with %s, a table in JSON stays one, and keeps what is said of it', ([, from, to]) => {
  // One column has a key and a label and the other is a bare string, so the edit is tried with
  // both forms at once.
  const columns = [{ key: 'item', label: 'Item' }, 'left']
  const data = [
    { item: 'Lamp', left: 3 },
    { item: 'A | B', left: 10 },
  ]
  const text = JSON.stringify({ type: 'table', caption: 'Stock', source: 'Store', columns, data })
  const before = readTableText(text)
  const content = before.content.replace(from, to)
  const next = withTableChanged(text, content)
  // A replacement that matched nothing would let the checks below pass without any edit, so this
  // makes sure there was one.
  expect(content).not.toBe(before.content)
  expect(JSON.parse(next)).toMatchObject({ type: 'table', caption: 'Stock', source: 'Store' })
  // Reading the new JSON must give the edited markdown exactly, under the same title as before.
  expect(readTableText(next)).toEqual({ ...before, content })
})

test('a changed table in markdown is written as it is', () => {
  expect(withTableChanged('| A |\n|---|\n| 1 |', '| A |\n|---|\n| 2 |')).toBe('| A |\n|---|\n| 2 |')
})
