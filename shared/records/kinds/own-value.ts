// Makes a kind value from a record's own fields, with the records that it contains inside.

import { filledOr } from '@quendal/data/stored-values'
import type { RecordValues, TableField } from '@quendal/data/types'
import type { SplitDocument } from '../documents'
import { childKindOf, type KindFacts, type KindValue, settingOf, takesPart } from './facts'

export type ContainedValue = readonly [fieldKey: string, position: number, value: KindValue]

const kindKeyOf = (field: TableField) => filledOr(settingOf(field, 'kind_key'), field.key)

/** Throws when a child belongs to no field of the table, and when a JSON field holds no JSON. */
export function assembleKindValue(
  values: RecordValues,
  children: readonly ContainedValue[],
  fields: readonly TableField[],
  kind?: string,
): KindValue {
  const byKey = new Map(fields.map((field) => [field.key, field]))
  const assembled = new Map<string, unknown>()
  for (const [key, value] of Object.entries(values)) {
    const field = byKey.get(key)
    if (!field || settingOf(field, 'kept_by') === 'agent_output') continue
    assembled.set(
      kindKeyOf(field),
      settingOf(field, 'holds_json') && typeof value === 'string' ? JSON.parse(value) : value,
    )
  }

  const placed = children.map(([key, position, value]) => {
    const field = byKey.get(key)
    if (!field) throw new Error(`a contained record names '${key}', which is no Field of this table`)
    return { field, position, value }
  })
  for (const [name, group] of Map.groupBy(placed, ({ field }) => kindKeyOf(field))) {
    const inOrder = group.toSorted((one, other) => one.position - other.position).map(({ value }) => ({ ...value }))
    assembled.set(name, group.some(({ field }) => settingOf(field, 'kind_many')) ? inOrder : inOrder[0])
  }
  return { ...(kind && { __kind: kind }), ...Object.fromEntries([...assembled].filter(([name]) => takesPart(name))) }
}

interface KindValueOptions {
  /** Without one, the value is of the table's own kind, `table:<id>`. */
  readonly kind?: string
  readonly children?: readonly ContainedValue[]
  /** Field keys. */
  readonly withheld?: readonly string[]
}

type Table = Pick<KindFacts, 'id' | 'fields'>

export function recordAsKindValue(table: Table, document: RecordValues, options: KindValueOptions = {}): KindValue {
  const { kind, children = [], withheld = [] } = options
  const shown = Object.entries(document).filter(([key]) => takesPart(key) && !withheld.includes(key))
  if (!kind) return { __kind: `table:${table.id}`, ...Object.fromEntries(shown) }
  const containing = table.fields.filter(childKindOf).map(({ key }) => key)
  const values = Object.fromEntries(shown.filter(([key]) => !containing.includes(key)))
  return assembleKindValue(values, children, table.fields, kind)
}

/** The same for a row of a list. */
export const rowAsTableKindValue = (
  row: Pick<SplitDocument, 'document'> & Partial<SplitDocument>,
  table: Table,
  kind?: string,
) => recordAsKindValue(table, row.document, { kind, withheld: Object.keys(row.hidden ?? {}) })
