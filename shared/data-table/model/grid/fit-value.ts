import type { CellEditType, TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellEditOptions, cellEditType, type TypedCell, typedCell } from '@quendal/data-table/rules/paste/typed-cell'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** Whether a cell of that type could hold the value as it is. Texts never are: they may come from anywhere. */
const FITS: Readonly<Record<CellEditType, (value: unknown) => boolean>> = {
  string: () => false,
  number: isFiniteNumber,
  boolean: (value) => typeof value === 'boolean',
  select: () => false,
  tags: Array.isArray,
  date: (value) => value instanceof Date,
}

/** What the row's cell stores for a value that comes from another cell, or for a text that was pasted. */
export function fitValue<Row>(column: TableColumn<Row>, row: Row, value: unknown): TypedCell {
  const type = cellEditType(column, row)
  if (type && isEmptyValue(value)) return { value: null }
  if (type && FITS[type](value)) return { value }
  // A stored choice stays what it is, also if its word is that of another.
  const isChoice = type === 'select' && cellEditOptions(column, row).some((choice) => choice.value === value)
  return isChoice ? { value } : typedCell(column, row, cellText(value))
}
