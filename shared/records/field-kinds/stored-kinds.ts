import type { StoredFieldType } from '@quendal/data/types'
import type { FieldTypeId } from './kinds'

/**
 * The type of field that keeps each kind. Those without one are no kinds to the store: a field's look or a system value
 * tells them.
 */
const KEPT_AS: Readonly<Record<FieldTypeId, StoredFieldType | undefined>> = {
  text: 'text',
  long_text: 'text',
  rich_text: 'text',
  email: 'text',
  phone: 'text',
  url: 'text',
  address: 'text',
  color_pair: undefined,
  type_style: undefined,
  shadow: undefined,
  json: 'text',
  barcode: 'text',
  button: 'text',
  number: 'range',
  currency: 'range',
  percent: 'range',
  rating: 'range',
  duration: 'range',
  time: 'text',
  measure: undefined,
  datetime: 'range',
  select: 'list',
  multi_select: 'list',
  status: 'list',
  checkbox: 'boolean',
  member: 'relation',
  attachment: 'relation',
  signature: 'text',
  relation: 'relation',
  entity_reference: 'relation',
  lookup: 'formula',
  rollup: 'formula',
  count: 'formula',
  formula: 'formula',
  autonumber: undefined,
  created_time: undefined,
  modified_time: undefined,
  created_by: 'formula',
  modified_by: 'formula',
}

/** Each kind that the store has, with the type of field that keeps it. */
export const FIELD_KIND_CATALOGUE: ReadonlyMap<string, StoredFieldType> = new Map(
  Object.entries(KEPT_AS).flatMap(([kind, type]) => (type ? [[kind, type] as const] : [])),
)

export const isStoredKind = (id: string): boolean => FIELD_KIND_CATALOGUE.has(id)
