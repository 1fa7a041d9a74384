import { recordsOf, type Stored } from '@quendal/data/stored-values'
import type { TableField } from '@quendal/data/types'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { FIELD_KIND_CATALOGUE } from '@quendal/records/field-kinds/stored-kinds'
import { valueFromTypedText } from '@quendal/records-ui/typed-values'
import type { DeclaredField, DeclaredTable } from './declaration'

/** Lead to records that the table's author cannot know. */
const LINKS = ['relation', 'entity_reference']

const storedFieldOf = ({ key, label, type, multi, options }: DeclaredField): TableField => ({
  id: key,
  key,
  label,
  type: type === 'date' ? 'range' : FIELD_KIND_CATALOGUE.get(type),
  format: type,
  config: { kind: type },
  multi: multi || type === 'multi_select',
  public_choices: options.map((option) => ({ key: option, label: option })),
})

/** The store says what is wrong with a value that is none of the field's. */
function sampleValueOf(field: DeclaredField, value: unknown): unknown {
  if (typeof value !== 'string') return value
  // Whoever opens the tool, its author has written the dates.
  const typed = valueFromTypedText(storedFieldOf(field), value, { locale: 'en-US' })
  return typed.refusal === undefined ? typed.value : value
}

const isFilled = (value: unknown) => value !== null && value !== undefined && value !== ''

const entriesOf = (row: Stored): (readonly [string, unknown])[] =>
  Array.isArray(row.cells) ? recordsOf(row.cells).map(({ key, value }) => [String(key), value]) : Object.entries(row)

/** The rows with which the table begins, without those that hold nothing. */
export function sampleRowsOf({ fields, rows }: Pick<DeclaredTable, 'fields' | 'rows'>): Record<string, unknown>[] {
  return recordsOf(rows).flatMap((row) => {
    if (!isPlainRecord(row)) return []
    const values = entriesOf(row)
      .filter(([, value]) => isFilled(value))
      .flatMap(([key, value]) => {
        const field = fields.find((one) => one.key === key)
        if (!field) return [[key, value] as const]
        return LINKS.includes(field.type) ? [] : [[key, sampleValueOf(field, value)] as const]
      })
      .filter(([, value]) => isFilled(value))
    return values.length > 0 ? [Object.fromEntries(values)] : []
  })
}
