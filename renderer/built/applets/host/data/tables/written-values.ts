import type { DataPortError, DataPortResult } from '@quendal/data/entity'
import { isRelation, type RecordValues, type TableField } from '@quendal/data/types'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ColumnFrame, findColumn } from '@quendal/records/data-port/columns'
import { fieldKind } from '@quendal/records/field-kinds'
import { storedValueOf } from '@quendal/records/values'

export const refused = (code: DataPortError['code'], message: string, hint?: string) =>
  ({ ok: false, error: { code, message, ...(hint && { hint }) } }) as const

const NUMBERS = ['number', 'currency', 'percent']
const TEXTS = ['text', 'long_text', 'email', 'phone', 'url']
const TICKS = new Map([
  ['true', true],
  ['false', false],
])

/**
 * Forms and jobs hand over most values as texts, and the store takes each column's own type alone. What is no value of
 * that type stays as it is: the store then says what it takes.
 */
function valueFor(field: TableField, value: unknown): unknown {
  if (isRelation(field)) return storedValueOf(field, value)
  const kind = fieldKind(field)
  if (TEXTS.includes(kind)) return ['number', 'boolean'].includes(typeof value) ? String(value) : value
  if (typeof value !== 'string') return value
  const text = value.trim()
  if (text === '') return null
  if (kind === 'checkbox') return TICKS.get(text.toLowerCase()) ?? value
  return NUMBERS.includes(kind) && Number.isFinite(Number(text)) ? Number(text) : value
}

/** What an applet writes, under the keys and in the form of the store. */
export function writtenValues(values: unknown, { columns, fields }: ColumnFrame): DataPortResult<RecordValues> {
  const written = new Map<string, unknown>()
  for (const [name, value] of Object.entries(isRecord(values) ? values : {})) {
    if (name === '_custom') {
      return refused('invalid_argument', 'A custom table has no _custom fields; write its columns by their keys.')
    }
    // A row that was read also has fields of the system, such as `_id`. They are skipped.
    if (name.startsWith('_')) continue
    const column = findColumn(columns, name)
    const field = column && fields.get(column.key)
    if (!column || !field) {
      const hint = 'Ask columns() for the keys this table has now. Nothing was saved.'
      return refused('invalid_argument', `This table has no column "${name}".`, hint)
    }
    if (column.readOnly) {
      const message = `"${column.label}" is worked out by the table, so it cannot be written.`
      return refused('invalid_argument', message, 'Nothing was saved.')
    }
    written.set(column.key, valueFor(field, value))
  }
  return { ok: true, data: Object.fromEntries(written) }
}
