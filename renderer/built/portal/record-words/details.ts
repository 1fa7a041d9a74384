import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { isRelation, type RecordDocument, type ShownField } from './shown-field'
import { valueText } from './value-text'

/** Stands in place of a value that the organization keeps from them. */
export const HIDDEN_WORD = 'Hidden'

export const isHidden = (document: RecordDocument, key: string): boolean =>
  isRecord(document._hidden) && Object.hasOwn(document._hidden, key)

interface DetailRow {
  readonly key: string
  readonly label: string
  readonly value: string
}

/** A client's own record, a row for each field. */
export function detailRows(document: RecordDocument | null, fields: readonly ShownField[]): DetailRow[] {
  if (!document) return []
  const textOf = (field: ShownField) =>
    isHidden(document, field.key) ? '' : valueText(ownValue(document, field.key), field)
  return fields
    .filter((field) => !isRelation(field))
    .map((field) => ({ key: field.key, label: field.label, value: textOf(field) }))
}
