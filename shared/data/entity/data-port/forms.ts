// Translates rows, values and columns between the entity functions and the port.
import type { EntityColumn, EntityRow, EntityValues } from '../types'
import type { DataPortColumn, DataPortRow, RowValues } from './contract'

/** Members that begin with `_` describe a row on either side. They are no columns. */
export const columnValuesOf = (values: RowValues): EntityValues =>
  Object.fromEntries(Object.entries(values).filter(([key]) => !key.startsWith('_')))

export const portRowOf = (row: EntityRow): DataPortRow => ({
  ...columnValuesOf(row),
  _id: row.id,
  _version: row.version ?? 0,
  _organization_id: row.organization_id,
})

export function portColumnOf({ key, label, type = 'text', origin, required, writable }: EntityColumn): DataPortColumn {
  return {
    key,
    label: label || key,
    type: type.replace(/\[]$/, ''),
    origin: origin ?? 'standard',
    required: required === true,
    multi: type.endsWith('[]'),
    readOnly: writable === false,
  }
}
