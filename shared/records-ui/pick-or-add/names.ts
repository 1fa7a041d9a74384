// What a record and a field are called, for whoever has only their stored members.
import type { RecordValues, TableField } from '@quendal/data/types'
import { humanizeLabel, isTrimmedUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { textOf } from '@quendal/kit/unknown-value'

/** These stand where a record's name would, and are never stored as one. */
export const NO_ACCESS_NAME = 'A record you have not been given access to'
export const NAME_NOT_LOADED = "Couldn't load this name"

const TITLE_KEYS = ['title', 'name', 'label', 'full_name', 'subject', 'summary']
const NAMES_SOMETHING = /(?:^|_)name$/i
/** A field such as `company_name` names something else, which the record only mentions. */
const NAMES_SOMETHING_ELSE = /service|provider|staff|company|business|product|pet|file|user/i

const nameIn = (value: unknown): string => (typeof value === 'string' && !isTrimmedUuid(value) ? value.trim() : '')

/** The name of the record that a field's id points at. */
export type PointedName = (fieldKey: string, recordId: string) => string | null | undefined

export function recordTitleOf(
  values: RecordValues,
  titleField: string | null | undefined,
  fallback = 'Untitled',
  pointedName?: PointedName,
): string {
  const titleValue = titleField ? ownValue(values, titleField) : undefined
  const pointsAt = isTrimmedUuid(titleValue) ? textOf(titleValue).trim() : ''
  const pointed = titleField && pointsAt ? nameIn(pointedName?.(titleField, pointsAt)) : ''
  if (pointed) return pointed

  for (const key of [titleField, ...TITLE_KEYS]) {
    const value = key ? ownValue(values, key) : undefined
    const name = typeof value === 'number' ? String(value) : nameIn(value)
    if (name) return name
  }
  const named = Object.entries(values).find(
    ([key, value]) => NAMES_SOMETHING.test(key) && !NAMES_SOMETHING_ELSE.test(key) && nameIn(value),
  )
  return nameIn(named?.[1]) || fallback
}

const LOOKS_LIKE_A_KEY = /^[a-z\d]+(?:[_.-][a-z\d]+)+$/

export function fieldLabelOf({ label, key, name }: Pick<TableField, 'label' | 'key' | 'name'>): string {
  const written = label?.trim()
  if (written) return written === key && LOOKS_LIKE_A_KEY.test(written) ? humanizeLabel(written) : written
  return name?.trim() || humanizeLabel(key)
}
