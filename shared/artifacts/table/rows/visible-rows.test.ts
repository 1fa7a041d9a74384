import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
import { expect, test } from 'vitest'
import { createTableReader } from '../read/table-reader'
import { plainCellsOf } from './plain-cells'
import {
  type ColumnFilter,
  columnValues,
  filterWithText,
  type TableSort,
  toggledFilter,
  visibleRowIndexes,
} from './visible-rows'

const ROWS = [
  ['**b**', '10'],
  ['A', ''],
  ['c', '$2'],
  ['a', '−1'],
  ['', '1a'],
]

test('the column decides which sign is the decimal one', () => {
  const rows = ['1.204', '912', '2.377', '1.203,5'].map((cell) => [cell])
  expect(visibleRowIndexes(rows, { column: 0, direction: 'asc' }, '', new Map())).toEqual([1, 3, 0, 2])
  expect(columnValues(rows, 0)).toEqual(['912', '1.203,5', '1.204', '2.377'])
})

test.for([
  ['31.12.2026', '01.12.2026', '15.11.2026', '02.12.2026', 'wkrótce', '30.11.2026'],
  ['31/12/2026', '1/12/2026', '15/11/2026', '2/12/2026', 'soon', '30/11/2026'],
  ['1 000,00 zł', '99,90 zł', '-12 345,67 zł', '450,5 zł', 'b/d', '−12 345,68 zł'],
])('%j is sorted by what it says', (column) => {
  const rows = column.map((cell) => [cell])
  const isDates = column[0]?.startsWith('31')
  const order = visibleRowIndexes(rows, { column: 0, direction: 'asc' }, '', new Map())
  expect(order).toEqual(isDates ? [2, 5, 1, 3, 0, 4] : [5, 2, 1, 3, 0, 4])
})

test.for([
  ['9:00 AM', '10:15 a.m.', '11:00–1:00 PM', '1:00–2:30 PM', '14 h 30', '3 PM – 4 PM', 'later'],
  ['dim. 3 janv. 2027', 'lun. 4 janv. 2027', 'mar. 5 janv. 2027', 'mer. 6 janv. 2027', 'mar. 2 mars 2027'],
  ['lun. 2027-01-04', 'mar. 2027-01-05', 'jeu. 2027-01-07', 'mar. 2027-02-02'],
  ['December 2026', 'January 2027', 'April 2027', 'Total'],
  ['dez. de 2026', 'jan. de 2027', 'abr. de 2027'],
  ['2026年12月', '2027年2月', '2027年10月'],
  ['Jan 5', 'Feb 29', 'Apr 1'],
  ['5. Januar', '29. Februar', '1. April'],
  ['January', 'February', 'April', 'December', 'Year'],
  ['December 8, 2026 at 9:30 AM', 'December 8, 2026 at 2:00 PM', 'April 4, 2027 at 8:00 AM'],
  ['April', 'Bob', 'June', 'Mary'],
  ['850 k$', '12,5 M$', '850 M$', '1,2 G$', '3 Md$', '3,5 Mrd. €'],
])('%j are in their order', (column) => {
  const rows = column.toReversed().map((cell) => [cell])
  const places = rows.map((_, place) => place)
  expect(visibleRowIndexes(rows, { column: 0, direction: 'asc' }, '', new Map())).toEqual(places.toReversed())
})

test.for([
  ['en-US', '$850 thousand', '$1.2 million', '$3m', '$2.5 billion'],
  ['pt-BR', 'R$ 850 mil', 'R$ 1,2 milhão', 'R$ 3 mi', 'R$ 2,5 bilhões'],
  ['es-MX', '$850 mil', '$1.2 millones', '$2.5 mil millones'],
  ['en-IN', '₹85,000', '₹9 lakh', '₹12.5L', '₹1.2 crore'],
  ['tr-TR', '₺900 B', '₺1,2 Mn', '3 milyon TL', '₺2,5B'],
  ['en-MY', 'RM900', 'RM 1,250.00', 'RM12,500'],
  ['es-PE', 'S/ 900', 'S/1,250.00', 'S/. 12,500'],
  ['fr-SN', '900 FCFA', '1 250 F CFA', '12.500 FCFA'],
  ['fr-TN', '900,500 DT', '999,000 DT', '1 250,000 DT'],
  ['pt-BR', 'terça-feira, 8 de dezembro de 2026', 'segunda-feira, 4 de janeiro de 2027'],
  ['pt-BR', '8 de dezembro de 2026 às 09:30', '8 de dezembro de 2026 às 14:00', '4 de janeiro de 2027 às 08:00'],
  ['es-MX', '08/12/26, 9:30 a. m.', '08/12/26, 2:00 p. m.', '04/01/27, 8:00 a. m.'],
  ['es-MX', '8 de diciembre de 2026 a las 2:00 p. m.', '4 de enero de 2027 a las 8:00 a. m.'],
  ['ar-EG', '٨ ديسمبر ٢٠٢٦ في ٩:٣٠ ص', '٨ ديسمبر ٢٠٢٦ في ٢:٠٠ م', '٤ يناير ٢٠٢٧ في ٨:٠٠ ص'],
  ['el-GR', '8/12/26, 9:30 π.μ.', '8/12/26, 2:00 μ.μ.', '4/1/27, 8:00 π.μ.'],
  ['es-CO', '7 de diciembre del 2026', '5 de enero del 2027'],
  ['tr-TR', '7 Aralık 2026 Pazartesi', '5 Ocak 2027 Salı'],
  ['hu-HU', '2026. november 7.', '2026. december 5.'],
  ['hr-HR', '7. prosinca 2026.', '5. siječnja 2027.'],
  ['hr-HR', '7. prosinca 2026. u 14:00', '5. siječnja 2027. u 9:00'],
  ['sr-Latn-ME', '7. septembra 2026.', '7. decembra 2026.', '5. januara 2027.'],
  ['sr-RS', '7. септембра 2026.', '7. децембра 2026.', '5. јануара 2027.'],
  ['he-IL', '7 בדצמבר 2026', '5 בינואר 2027'],
])('on a computer in %s, %s and more are in their order', ([language = '', ...column]) => {
  onComputerIn(language)
  const rows = column.toReversed().map((cell) => [cell])
  const places = rows.map((_, place) => place)
  expect(visibleRowIndexes(rows, { column: 0, direction: 'asc' }, '', new Map())).toEqual(places.toReversed())
})

test('accents needn’t be typed', () => {
  expect(visibleRowIndexes([['Jaén'], ['Lleida']], undefined, 'jaen', new Map())).toEqual([0])
})

test.for<[string, TableSort | undefined, string, [number, ColumnFilter][], number[]]>([
  ['as written', undefined, '', [], [0, 1, 2, 3, 4]],
  ['numbers, then texts, then blanks', { column: 1, direction: 'asc' }, '', [], [3, 2, 0, 4, 1]],
  ['blanks stay last', { column: 1, direction: 'desc' }, '', [], [4, 0, 2, 3, 1]],
  ['equal cells keep their order', { column: 0, direction: 'desc' }, '', [], [2, 0, 1, 3, 4]],
  ['a search sees no markup', undefined, ' B ', [], [0]],
  ['nor finds it', undefined, '**', [], []],
  ['values are exact, a text is not', undefined, '', [[0, { values: ['A', 'a', 'c'], text: 'A' }]], [1, 3]],
  [
    'both columns have to pass',
    undefined,
    '',
    [
      [0, { text: 'a' }],
      [1, { values: [''] }],
    ],
    [1],
  ],
  ['a blank text filters nothing', undefined, '', [[0, { text: ' ' }]], [0, 1, 2, 3, 4]],
  ['a missing cell is empty', undefined, '', [[7, { values: [''] }]], [0, 1, 2, 3, 4]],
])('%s', ([, sort, query, filters, shown]) => {
  expect(visibleRowIndexes(ROWS, sort, query, new Map(filters))).toEqual(shown)
})

test('a filter that lets everything pass is none', () => {
  const values = columnValues(ROWS, 1)
  expect(values).toEqual(['−1', '$2', '10', '', '1a'])
  const without = toggledFilter(undefined, values, '10')
  expect(without).toEqual({ values: ['−1', '$2', '', '1a'] })
  expect(toggledFilter(without, values, '10')).toBeUndefined()
  expect(toggledFilter({ ...without, text: 'x' }, values, '10')).toEqual({ text: 'x' })
  expect(filterWithText({ text: 'x' }, '')).toBeUndefined()
})

test('a letter in the search makes no plain text anew', () => {
  const [row = []] = ROWS
  const cells = plainCellsOf(row)
  visibleRowIndexes(ROWS, undefined, 'b', new Map())
  expect(plainCellsOf(row)).toBe(cells)
})

const TABLE = '| a | b |\r\n|:-|-:|\r\n| 1 | x \\| y |\r\n\r\n| 2 |\r\n| 3 | z | more |'

test('a table that arrives letter by letter reads as a whole one, and whole rows stay the same ones', () => {
  const read = createTableReader()
  let first: readonly string[] | undefined
  for (let end = 0; end <= TABLE.length; end++) {
    const part = TABLE.slice(0, end)
    const table = read(part)
    expect(table).toEqual(createTableReader()(part))
    if (end <= TABLE.indexOf('| 2')) continue
    first ??= table?.rows[0]
    expect(table?.rows[0]).toBe(first)
  }
  expect(read(TABLE)).toEqual({
    headers: ['a', 'b'],
    alignments: ['left', 'right'],
    rows: [['1', 'x \\| y'], ['2'], ['3', 'z', 'more']],
  })
  expect(read(TABLE.replace('1', '7'))?.rows[0]?.[0]).toBe('7')
  expect(read('no table')).toBeUndefined()
})
