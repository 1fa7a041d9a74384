import type { CellEditType, ColumnChoice, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnCurrency, columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { dayLocaleAmong } from '@quendal/design-system/written-dates'
import { byWord, ofWord } from '@quendal/kit/any-case'
import { decimalSignOf, numberToType } from '@quendal/kit/decimal-sign'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { TableField } from '@quendal/records'
import { type ColumnSpelling, readDateColumn, valueFromTypedText } from '@quendal/records-ui/typed-values'

/** How the row's cell is edited; nothing where it can't be. */
export function cellEditType<Row>(column: TableColumn<Row>, row: Row): CellEditType | undefined {
  const { editable } = column
  return typeof editable === 'function' ? (nullIfThrown(() => editable(row)) ?? undefined) : editable
}

export const cellEditOptions = <Row>(column: TableColumn<Row>, row: Row): readonly ColumnChoice[] =>
  nullIfThrown(() => column.editOptionsFor?.(row)) ?? column.editOptions ?? []

/** Either what to store, where null empties the cell, or the sentence that says why the text doesn't fit. */
export type TypedCell = { readonly value: unknown } | { readonly refusal: string }

const FIELD_TYPES: Readonly<Record<CellEditType, Partial<TableField>>> = {
  string: { type: 'text' },
  number: { type: 'range' },
  boolean: { type: 'boolean' },
  date: { type: 'range', config: { kind: 'date' } },
  select: { type: 'list' },
  tags: { type: 'list', multi: true },
}

/** The column as the field that it shows, whose rules for typed texts hold here too. */
function fieldOf<Row>(column: TableColumn<Row>, type: CellEditType): TableField {
  const format = column.format?.id
  const key = columnId(column)
  const field = { id: key, key, ...FIELD_TYPES[type] }
  if (type === 'date' && format === 'datetime') return { ...field, config: { kind: 'datetime' } }
  if (type !== 'number' || (format !== 'currency' && format !== 'percent')) return field
  const unit = columnCurrency(column)
  return { ...field, format, ...(unit !== undefined && { unit }) }
}

/** Each cell of a paste asks for them again. */
const known = new WeakMap<readonly ColumnChoice[], ReadonlyMap<string, string>>()

function valuesByWord(choices: readonly ColumnChoice[]): ReadonlyMap<string, string> {
  const values =
    known.get(choices) ?? byWord(choices.flatMap(({ value, label }) => [value, label].map((word) => [word, value])))
  known.set(choices, values)
  return values
}

/** Tags are free: a word that is no choice yet becomes one. */
function tagsOf(text: string, choices: readonly ColumnChoice[]): readonly string[] {
  const words = text.split(/[;,]/).flatMap((word) => word.trim() || [])
  const values = valuesByWord(choices)
  return [...new Set(words.map((word) => ofWord(values, word) ?? word))]
}

/** The number as it is typed where texts are read so. "12.345" yen would be thousands: they get one more zero. */
export function numberToTypeFor(value: number, read: (text: string) => TypedCell): string {
  const text = numberToType(value)
  const cell = /[.,]\d{3}$/.test(text) ? read(text) : undefined
  return cell && 'value' in cell && cell.value !== value ? `${text}0` : text
}

/** What a text that was typed or pasted into the row's cell stores there. */
export function typedCell<Row>(
  column: TableColumn<Row>,
  row: Row,
  text: string,
  spelling: ColumnSpelling = {},
): TypedCell {
  const type = cellEditType(column, row)
  if (!type) return { refusal: `${columnLabel(column)} cannot take a pasted value.` }
  if (text.trim() === '') return { value: null }
  const choices = cellEditOptions(column, row)
  if (type === 'tags') return { value: tagsOf(text, choices) }
  const { value, refusal } = valueFromTypedText(fieldOf(column, type), text, {
    ...spelling,
    label: columnLabel(column),
    options: { byWord: valuesByWord(choices), labels: choices.map(({ label }) => label) },
  })
  return refusal === undefined ? { value: value ?? null } : { refusal }
}

/**
 * The texts that were pasted into one column, with the numbers and dates that they mean. Whether "05/03" is in March or in
 * May, and "1.250" more than a thousand, only the others can tell. Days may ask all columns that came with them.
 */
export function pastedColumn<Row>(
  column: TableColumn<Row>,
  row: Row,
  texts: readonly string[],
  columns: readonly (readonly string[])[] = [],
): readonly unknown[] {
  const type = cellEditType(column, row)
  if (type === 'number') {
    const decimalSign = decimalSignOf(texts)
    return texts.map((text) => {
      const cell = typedCell(column, row, text, { decimalSign })
      return 'value' in cell && isFiniteNumber(cell.value) ? cell.value : text
    })
  }
  if (type !== 'date') return texts
  const inDoubt = dayLocaleAmong(columns)
  const { readings } = readDateColumn(texts, { withTime: column.format?.id === 'datetime', inDoubt })
  return texts.map((text) => readings.get(text) ?? text)
}
