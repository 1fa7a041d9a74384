import { expect, test } from 'vitest'
import { tablesWorkbook } from './tables-workbook'

test('each table of a text is a sheet, with its numbers as numbers', () => {
  const text = '# Fair\n\n|Stand|Boxes|\n|-|-:|\n|**Oil**|61|\n\nTable: Sold\n\n> |No.|\n> |-|\n> |007|'
  expect(tablesWorkbook(text)).toEqual({
    kind: 'registered',
    format: 'workbook',
    value: {
      sheets: [
        {
          name: 'Sold',
          rows: [
            ['Stand', 'Boxes'],
            ['Oil', 61],
          ],
        },
        { name: 'Fair', rows: [['No.'], ['007']] },
      ],
    },
  })
})
