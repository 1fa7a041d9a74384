/*
 * Pins down how Markdown tables are read and written back: which lines keep their exact spacing,
 * when a write is refused, and how headers and alignments are understood. The table of cases runs
 * the writer alone, and the later tests cover refusal and reading.
 */
import { expect, test } from 'vitest'
import { parseMarkdownTable, TableWriteRefused, tableAlignments, tableHeaderKey, writeMarkdownTable } from './'

/**
 * Mixes tight and padded cells, a blank line between rows and a row with more cells than headers,
 * so any needless rewriting shows up in the result.
 */
const STOCK = '|Item|  Left |\n|:-|-:|\n|Lamp|  3 |\n\n| Desk | 1 | old |'

test.for<[string, string, string[], string[][], string]>([
  [
    'nothing changed',
    STOCK,
    ['Item', 'Left'],
    [
      ['Lamp', '3'],
      ['Desk', '1', 'old'],
    ],
    STOCK,
  ],
  [
    'a changed cell',
    STOCK,
    ['Item', 'Left'],
    [
      ['Lamp', '4'],
      ['Desk', '1', 'old'],
    ],
    STOCK.replace('3', '4'),
  ],
  [
    'a row in between',
    STOCK,
    ['Item', 'Left'],
    [
      ['Lamp', '3'],
      ['Bed', '0'],
      ['Desk', '1', 'old'],
    ],
    '|Item|  Left |\n|:-|-:|\n|Lamp|  3 |\n| Bed | 0 |\n| Desk | 1 | old |',
  ],
  [
    'a dropped cell',
    STOCK,
    ['Item', 'Left'],
    [
      ['Lamp', '3'],
      ['Desk', '1'],
    ],
    STOCK.replace(' old |', ''),
  ],
  ['a further column', 'a|b\n:-:|-\n1|2', ['a', 'b', 'c'], [['1', '2', '']], 'a|b| c |\n--- | --- | ---\n1|2'],
  ['no table yet', '\n', ['a', '---'], [['x|y', '']], '| a | --- |\n| --- | --- |\n| x\\|y |  |'],
  ['no row left', '| a |\r\n|---|\r\n| 1 |', ['a'], [], '| a |\r\n|---|'],
])('%s', ([, text, headers, rows, expected]) => {
  expect(writeMarkdownTable(text, { headers, rows })).toBe(expected)
})

test('a table that would read differently is refused', () => {
  // Escaping turns line feeds into `<br>` but leaves a lone carriage return. The read-back splits
  // lines there, so the row comes back cut after "one".
  const write = () => writeMarkdownTable('|a|\n|-|\n|1|', { headers: ['a'], rows: [['one\rtwo']] })
  expect(write).toThrow(TableWriteRefused)
  expect(write).toThrow(
    'The table could not be written without changing other cells (row 1 would read back differently). Your edit is kept — nothing was saved.',
  )
})

test('the rows go by their headers without markup', () => {
  // Row 1 is short, so its second column is filled with an empty string; the third cell of row 2
  // has no header and appears only in `rows`.
  expect(parseMarkdownTable('| **Total** cost | `a` |\n|--|:-:|\n| 1 |\n| 2 | x\\|y | z |')).toEqual({
    headers: ['**Total** cost', '`a`'],
    rows: [['1'], ['2', 'x\\|y', 'z']],
    normalizedData: [
      { 'Total cost': '1', a: '' },
      { 'Total cost': '2', a: 'x\\|y' },
    ],
  })
  expect(['[Docs](guide)', '_so_ snake_case_name', '*x*'].map(tableHeaderKey)).toEqual([
    'Docs|guide',
    'so snake_case_name',
    'x',
  ])
  expect(tableAlignments('|a|b|c|\n|-:|:-:|:-|')).toEqual(['right', 'center', 'left'])
  // One line is too few for a table, and "b" is no delimiter row, so neither text is read as one.
  expect([parseMarkdownTable('| a |'), tableAlignments('a\nb')]).toEqual([undefined, []])
})
