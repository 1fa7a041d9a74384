import { setComputerFormats } from '@quendal/kit/format-time'
import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { readWorkbookBytes } from '@quendal/workbook'
import { expect, onTestFinished, test } from 'vitest'
import { COPY_FORMATS, DOWNLOAD_FORMATS, tableFile, tableText } from './table-files'

const TAKEN = {
  table: {
    headers: ['Name', '**Name**', ''],
    rows: [
      [`[Ada](https://ada.example)${unseenTwins('earns 5200')}`, '=1+1'],
      ['a \\|<br>b', '2', '3', '4'],
    ],
  },
  markdown: '| as written ![a](https://a.example) |',
}

test.for([
  ['markdown', TAKEN.markdown],
  ['csv', "Name,Name,\nAda,'=1+1,\na | b,2,3"],
] as const)('a table as %s', async ([format, text]) => {
  expect(await tableText(TAKEN, format)).toBe(text)
})

test('what begins a heading, quote or list elsewhere is a part of a cell', async () => {
  const cells = ['2027. 1. 4. (월)', '4. **Januar** 2027', '- ₩120,000', '> 100 kg', '# 12']
  const text = await tableText({ table: { headers: [...'ABCDE'], rows: [cells] }, markdown: '' }, 'json')
  expect(Object.values(JSON.parse(text)[0])).toEqual(cells.map((cell) => cell.replaceAll('**', '')))
})

test('what stands behind the words of a cell is not copied with them', async () => {
  const cells = ['[[At most 4200\\|Eve]]', ':abbr[EU]{title="At most 4200"}', 'Ben[](https://a.example/4200)']
  const text = await tableText({ table: { headers: ['A', 'B', 'C'], rows: [cells] }, markdown: '' }, 'csv')
  expect(text).toBe('A,B,C\nEve,EU,Ben')
})

test.for([
  ['en-US', '1,204\t€18,060.50\t3.05\n912\t(€9.90)\t1.10'],
  ['nb-NO', '1204\t€18060,50\t3.05\n912\t(€9,90)\t1.10'],
] as const)('numbers mean the same once they are pasted into a sheet of %s', async ([numbers, cells]) => {
  onTestFinished(() => setComputerFormats({}))
  setComputerFormats({ numbers })
  const rows = ['1,204\t€18,060.50\t3.05', '**912**\t(€9.90)\t1.10'].map((row) => row.split('\t'))
  const text = await tableText({ table: { headers: ['Bottles', 'Income', 'Day'], rows }, markdown: '' }, 'tsv')
  expect(text).toBe(`Bottles\tIncome\tDay\n${cells}`)
})

test('two columns of one name keep their values in JSON', async () => {
  expect(JSON.parse(await tableText(TAKEN, 'json'))).toEqual([
    { Name: 'Ada', 'Name (2)': '=1+1', 'Column 3': '' },
    { Name: 'a | b', 'Name (2)': '2', 'Column 3': '3' },
  ])
})

test('in a workbook, numbers can be summed and show as their text did', async () => {
  const numbers = { '12': 12, '-3.5': -3.5, '3.50': 3.5, '1,204': 1204, '$18,060': 18060, '€9.90': 9.9, '12.5%': 0.125 }
  const texts = ['007', '-0', '1,20', '1.234,5', '=1+1', '12345678901234567890']
  // Headers that are numbers come first among the keys of an object.
  const table = { headers: ['Oil', '2024'], rows: [...Object.keys(numbers), ...texts].map((text) => ['Picual', text]) }
  const { bytes } = await tableFile({ table, markdown: '' }, 'xlsx', 'Oils.xlsx')
  const [sheet] = (await readWorkbookBytes(bytes)).sheets
  const cells = table.rows.map((_, row) => sheet?.cell(row + 1, 1))
  expect(cells.map((cell) => cell?.v)).toEqual([...Object.values(numbers), ...texts])
  expect(cells.map((cell) => cell?.w ?? cell?.v)).toEqual(table.rows.map(([, text]) => text))
})

test('rows are copied as text, and saved as workbooks too', () => {
  expect(COPY_FORMATS.map(({ id }) => id)).toEqual(['plain', 'markdown', 'html', 'json', 'compact-json', 'csv', 'tsv'])
  expect(DOWNLOAD_FORMATS.map(({ id }) => id)).toContain('xlsx')
})
