import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { foldAccents } from '@quendal/kit/fold-accents'

/** Formats whose letters are the same for all values, but for the names of months. */
const NUMBER_FORMATS = ['number', 'integer', 'decimal', 'currency', 'percent', 'autonumber']
const DATE_FORMATS = ['date', 'datetime', 'created_time', 'modified_time']

const NUMBERS = [-1234.5]
const MONTHS = Array.from({ length: 12 }, (_, month) => new Date(Date.UTC(2020, month, 15, month * 2)).toISOString())

const DATE_TEXT = /^\d{4}-\d{2}-\d{2}/

/** Whether the column shows the value as a number or a date. */
export const isNumberOrDate = (value: unknown): boolean =>
  typeof value === 'number' || (typeof value === 'string' && DATE_TEXT.test(value))

/**
 * Whether the numbers or dates of the column, as it shows them, can hold the text at all. Most searches are for words, and
 * formatting a million amounts to find none of them would take many seconds.
 */
export function shownValuesCanHold<Row>(column: TableColumn<Row>, text: string): boolean {
  const letters = text.match(/\p{L}+/gu) ?? []
  if (letters.length === 0 || column.editOptions || column.filterOptions) return true
  const { format } = column
  // Such a column shows numbers in digits alone, and dates as they are written.
  if (!format) return false
  const samples = NUMBER_FORMATS.includes(format.id) ? NUMBERS : DATE_FORMATS.includes(format.id) ? MONTHS : undefined
  if (!samples) return true
  const shown = samples.map((value) => foldAccents(formatCellValue(column, value)?.text ?? '')).join(' ')
  return letters.every((run) => shown.includes(run))
}
