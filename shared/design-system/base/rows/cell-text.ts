import { jsonOf, textOf } from '@quendal/kit/unknown-value'

/** A value as the text that is copied and compared. What has no value gives the empty text. */
export function cellText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString()
  if (Array.isArray(value)) return value.map(cellText).filter(Boolean).join(', ')
  return typeof value === 'object' ? (jsonOf(value) ?? '') : textOf(value)
}
