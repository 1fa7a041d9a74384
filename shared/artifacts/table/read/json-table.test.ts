import { expect, test } from 'vitest'
import { tableText } from './json-table'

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
  expect(tableText(JSON.stringify(value))).toBe(markdown)
})

test.for(['| A |\n|---|\n| 1 |', '{"a": 1}', '{"rows": [', '[]'])('%j stays', (text) => {
  expect(tableText(text)).toBe(text)
})
