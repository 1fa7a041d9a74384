import {
  DEFAULT_DATE_TIME,
  dayWrittenAsMidnight,
  displayLocale,
  displayZoneOptions,
  fixedOffsetZone,
  isWallClockText,
  readDateValue,
  valueDateText,
  zoneDateTimeText,
} from '@quendal/kit/format-time'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { ValueFormat } from './value-format'

const FIELDS = {
  date: { year: 'numeric', month: 'short', day: 'numeric' },
  datetime: DEFAULT_DATE_TIME,
} as const

export const dateFormat: ValueFormat = {
  label: 'Date',
  // A day that is stored as its midnight in UTC would be the day before for everyone west of it.
  format: (value) => storedDateText(dayWrittenAsMidnight(value) ?? value, 'date'),
}

export const dateTimeFormat: ValueFormat = {
  label: 'Date and time',
  format(value, { businessZone }) {
    const isZoned = stringOrEmpty(businessZone).trim() && !isWallClockText(value)
    // With a zone that the platform does not know, the value is still a good one and shows as without.
    return (isZoned && zoneDateTimeText(readDateValue(value), businessZone)) || storedDateText(value, 'datetime')
  },
}

function storedDateText(value: unknown, kind: keyof typeof FIELDS): string | null {
  const date = readDateValue(value)
  if (!date) return null
  // Without any zone, each cell of a long table would make a formatter of its own.
  const timeZone = displayZoneOptions(value).timeZone ?? fixedOffsetZone(date)
  return valueDateText(date, kind, displayLocale(), { ...FIELDS[kind], timeZone })
}
