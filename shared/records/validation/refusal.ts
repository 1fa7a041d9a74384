import type { TableField } from '@quendal/data/types'
import { fieldDisplayName } from '../fields/display-name'

/** What the store's own check would say of a value, in the store's words. */
export interface PredictedRefusal {
  /** A check violation. */
  readonly sqlstate: '23514'
  readonly predicted_by: 'custom.validate_values'
  readonly field_key: string
  readonly message: string
  readonly hint: string
  readonly detail?: Readonly<Record<string, unknown>>
}

/** Every message begins with the field's name; `problem` is the rest of it. */
export function refusalOf(field: TableField, problem: string, hint: string, detail?: object): PredictedRefusal {
  return {
    sqlstate: '23514',
    predicted_by: 'custom.validate_values',
    field_key: field.key,
    message: `${fieldDisplayName(field)} ${problem}`,
    hint,
    ...(detail && { detail: { field_key: field.key, ...detail } }),
  }
}
