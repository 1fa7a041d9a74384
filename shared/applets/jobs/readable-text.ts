// What a job answered, as a text that people can read.
import { fieldLabel } from '@quendal/kit/format'
import { isRecord, textOf } from '@quendal/kit/unknown-value'

/** Answers come from outside, and may be nested without end. */
const DEEPEST_LIST = 20

/** Members that name a value for programs begin with an underscore. */
const shownEntries = (value: object) => Object.entries(value).filter(([key]) => !key.startsWith('_'))

const isPlain = (value: unknown) => ['string', 'number', 'boolean', 'bigint'].includes(typeof value)

function plainText(value: unknown): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  return isPlain(value) ? textOf(value).trim() : ''
}

const joined = (texts: readonly string[], between: string) => texts.filter(Boolean).join(between)

/** The value on one line; empty when it says nothing. */
function summaryLine(value: unknown, depth = 0): string {
  if (typeof value !== 'object' || value === null) return plainText(value)
  if (depth > DEEPEST_LIST) return '…'
  const parts = Array.isArray(value) ? value : shownEntries(value).map(([, member]) => member)
  const lines = parts.map((part) => {
    const line = summaryLine(part, depth + 1)
    return line && depth > 0 && isRecord(part) ? `(${line})` : line
  })
  return joined(lines, Array.isArray(value) ? ', ' : ' · ')
}

function memberLines(key: string, value: unknown): string[] {
  const label = fieldLabel(key) || key
  if (isPlain(value)) return [`${label}: ${plainText(value)}`]
  if (Array.isArray(value)) {
    return value.length === 0 ? [`${label}: none`] : [`${label}:`, ...value.map((item) => summaryLine(item))]
  }
  const line = summaryLine(value)
  return line ? [`${label}: ${line}`] : []
}

/** The value on as many lines as it needs. */
export function summaryText(value: unknown): string {
  if (Array.isArray(value)) return value.length === 0 ? 'Nothing.' : value.map((item) => summaryLine(item)).join('\n')
  if (!isRecord(value)) return plainText(value)
  return (
    shownEntries(value)
      .flatMap(([key, member]) => memberLines(key, member))
      .join('\n') || 'Done.'
  )
}
