import type { DataPortColumn as PortColumn } from '@quendal/data/entity'
import { storedFieldTypeOf, type TableField } from '@quendal/data/types'
import { allowedTypesOf, type FieldKind, fieldKind, fieldTypeOf } from '../field-kinds'

export interface ColumnChoice {
  /** What a row holds. */
  readonly value: string
  readonly label: string
}

/** A column of an organization's own table, as applets see it. */
export interface DataPortColumn extends PortColumn {
  readonly origin: 'custom'
  /** It names the rows. */
  readonly title?: true
  readonly choices?: readonly ColumnChoice[]
  /** Nobody can choose them any more, but rows may still hold them. */
  readonly formerChoices?: readonly ColumnChoice[]
  /** The tables that a link may point at, by id or record type. */
  readonly linksTo?: string | readonly string[]
}

/** A table's columns, each with the field behind it. */
export interface ColumnFrame {
  readonly columns: readonly DataPortColumn[]
  readonly fields: ReadonlyMap<string, TableField>
}

export const isComputed = (field: TableField): boolean => storedFieldTypeOf(field) === 'formula'

const isSet = (value: unknown) => value !== null && value !== undefined && value !== ''

function columnOf(
  field: TableField,
  titleField: string | null | undefined,
  choices: readonly ColumnChoice[] | undefined,
  formerChoices: readonly ColumnChoice[] = [],
): DataPortColumn {
  const { key, label, name, relation_target } = field
  const types = allowedTypesOf(field)
  const linksTo = storedFieldTypeOf(field) === 'relation' ? relation_target || (types.length > 0 && types) : undefined
  return {
    key,
    label: label || name || key,
    type: fieldTypeOf(field),
    origin: 'custom',
    required: field.required === true,
    multi: field.multi === true,
    readOnly: isComputed(field) || field.source === 'formula' || isSet(field.compute_on),
    ...(titleField && (titleField === key || titleField === field.id) && { title: true }),
    ...(choices && { choices }),
    ...(formerChoices.length > 0 && { formerChoices }),
    ...(linksTo && { linksTo }),
  }
}

export function columnsFromFields(
  fields: readonly TableField[],
  titleField: string | null | undefined,
  choices: ReadonlyMap<string, readonly ColumnChoice[]>,
  formerChoices?: ReadonlyMap<string, readonly ColumnChoice[]>,
): ColumnFrame {
  const shown = fields.filter(({ key }) => key && !key.startsWith('_'))
  return {
    columns: shown.map((field) => columnOf(field, titleField, choices.get(field.id), formerChoices?.get(field.id))),
    fields: new Map(shown.map((field) => [field.key, field])),
  }
}

const ORDERS: Readonly<Record<FieldKind, 'date' | 'number' | undefined>> = {
  datetime: 'date',
  number: 'number',
  currency: 'number',
  percent: 'number',
  text: undefined,
  long_text: undefined,
  email: undefined,
  url: undefined,
  phone: undefined,
  json: undefined,
  checkbox: undefined,
  select: undefined,
  multi_select: undefined,
  relation: undefined,
  member: undefined,
  attachment: undefined,
  entity_reference: undefined,
  lookup: undefined,
  rollup: undefined,
  formula: undefined,
}

/** How a column's values are compared; nothing for one whose values have no order. */
export const orderOf = (field: TableField) => ORDERS[fieldKind(field)]

const plain = (name: string | null | undefined) =>
  (name ?? '')
    .trim()
    .toLowerCase()
    .replace(/[\s_]+/g, ' ')

/** The column that an applet means. A name that fits several finds none. */
export function findColumn<Column extends Pick<DataPortColumn, 'key' | 'label'>>(
  columns: readonly Column[],
  name: unknown,
  { prefix = false }: { readonly prefix?: boolean } = {},
): Column | undefined {
  if (typeof name !== 'string' || !name) return undefined
  const exact = columns.find(({ key }) => key === name)
  const sought = plain(name)
  if (exact || !sought) return exact
  const named = (fits: (text: string) => boolean) =>
    columns.filter(({ key, label }) => [key, label].map(plain).some(fits))
  const same = named((text) => text === sought)
  const found = same.length === 0 && prefix ? named((text) => text.startsWith(`${sought} `)) : same
  return found.length === 1 ? found[0] : undefined
}
