/*
 * Gathers the members of a value that its view leaves over, and writes them as markdown bullets,
 * if wanted under a heading. Members nested in the value's own additional details are lifted to
 * the top level beside the others. With nothing to list, the writers return null instead of an
 * empty section.
 */
import { NO_VALUE } from '@quendal/kit/no-value'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { unusedTicks } from '@quendal/rich-content/code-ranges'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { isScalar } from './readable-markdown'

const DETAILS = 'additionalDetails'

/** The members of a value that a view doesn't draw by itself. */
export function additionalDetailsOf(
  value: Readonly<Record<string, unknown>>,
  knownFields: readonly string[],
): Record<string, unknown> {
  const { [DETAILS]: details } = value
  // Details that are no record stay whole under their own key; if they are missing, the filter at
  // the end drops them.
  const given = isRecord(details) ? Object.entries(details).filter(([key]) => key !== KIND_KEY) : [[DETAILS, details]]
  const known = new Set([...knownFields, KIND_KEY, DETAILS])
  const others = Object.entries(value).filter(([key]) => !known.has(key))
  // Later entries win: with b false in the details and b true on the value itself, the result has
  // b true.
  return Object.fromEntries([...given, ...others].filter(([, member]) => member != null))
}

export function detailsBulletList(details: Readonly<Record<string, unknown>>): string | null {
  const lines = Object.entries(details).map(([key, value]) => `- **${key}:** ${detailText(value)}`)
  return lines.length > 0 ? lines.join('\n') : null
}

export function additionalDetailsSection(
  details: Readonly<Record<string, unknown>>,
  headingMarks = '##',
): string | null {
  const list = detailsBulletList(details)
  return list && `${headingMarks} Additional details\n\n${list}`
}

function detailText(value: unknown): string {
  if (value == null) return NO_VALUE
  if (isScalar(value)) return `${value}`
  if (Array.isArray(value) && value.every(isScalar)) return value.join(', ')
  // The replacer runs at all depths, so kind keys inside nested values vanish too. Stringifying
  // throws on a cycle, and then textOf takes over.
  const json = nullIfThrown(() => JSON.stringify(value, (key, member) => (key === KIND_KEY ? undefined : member)))
  if (typeof json !== 'string') return textOf(value)
  const ticks = unusedTicks(json)
  return ticks + json + ticks
}
