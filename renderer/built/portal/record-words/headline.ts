import { isValidTimeZone, kitDateText, parseInstant } from '@quendal/kit/format-time'
import { ownValue } from '@quendal/kit/own-value'
import { sideBySide } from '@quendal/kit/text-direction'
import { singularOf } from '../../site-model/table-names'
import { isRelation, type RecordDocument, type ShownField } from './shown-field'
import { dateKindOf, isDateText, valueText } from './value-text'

interface HeadlineOptions {
  /** A field that says something else of the row, such as its stage. */
  readonly skip?: string | null
  readonly tableName: string
  /** The name of a file on the row. */
  readonly fileName?: string | null
}

interface Headline {
  /** The field that it comes from. */
  readonly key: string | null
  readonly text: string
}

/** A row's name: its first value, else its file's name, else what it is and when it was made. */
export function recordHeadline(
  document: RecordDocument,
  fields: readonly ShownField[],
  { skip, tableName, fileName }: HeadlineOptions,
): Headline {
  for (const field of fields) {
    const text = isRelation(field) || field.key === skip ? '' : valueText(ownValue(document, field.key), field)
    if (text.trim()) return { key: field.key, text }
  }
  const name = tableName.trim()
  const text = fileName?.trim() || sideBySide([singularOf(name) || name, dateOfRow(document, fields)])
  return { key: null, text }
}

function dateOfRow(document: RecordDocument, fields: readonly ShownField[]): string {
  const created = creationDay(document._created_at ?? document.created_at, fields[0]?.zone)
  if (created) return created
  const dates = fields.filter((field) => dateKindOf(field) || ['date', 'datetime'].includes(field.format?.id ?? ''))
  return dates.map((field) => valueText(ownValue(document, field.key), field)).find(Boolean) ?? ''
}

function creationDay(created: unknown, zone: string | null | undefined): string | null {
  if (typeof created !== 'string' || !isDateText(created.slice(0, 10))) return null
  const moment = parseInstant(created)
  // A plain day is that day everywhere.
  const timeZone = !isDateText(created) && zone && isValidTimeZone(zone) ? zone : 'UTC'
  return moment && kitDateText(moment, 'date', 'en-US', { dateStyle: 'medium', timeZone })
}
