import { capitalize } from '@quendal/kit/capitalize'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ShownField } from './shown-field'

/** They say that nothing has happened yet, which is not worth a word. */
const NOT_STARTED_STATUSES: readonly string[] = [
  'not started',
  'to do',
  'todo',
  'new',
  'backlog',
  'open',
  'pending review',
  'draft',
]

const isNotStarted = (text: string) => NOT_STARTED_STATUSES.includes(text.trim().toLowerCase())

const isCurrency = ({ format }: ShownField) => format?.id === 'currency'

const isDateOrTime = ({ type, format }: ShownField) =>
  /date|time/i.test(type) || format?.id === 'date' || format?.id === 'datetime'

const withLabel = (label: string, text: string) => (label ? `${label} ${text}` : text)

/** "Due" of "Due date"; empty when the label says no more than that it is a date. */
function wordOfDateLabel(label: string): string {
  const rest = label
    .replace(/\b(?:date|time)\b/gi, '')
    .replace(/\s+/g, ' ')
    .trim()
  return /^(?:of|on|at)$/i.test(rest) ? '' : capitalize(rest.toLowerCase())
}

/** The text, behind its field's label where it would say little alone; null when it isn't worth a word. */
export function labelledValue(field: ShownField, text: string): string | null {
  if (!text.trim() || isNotStarted(text)) return null
  const label = field.label.trim()
  if (isCurrency(field)) return withLabel(label, text)
  if (isDateOrTime(field)) return withLabel(wordOfDateLabel(label), text)
  return /^(?:yes|no|true|false|-?[\d.,:]+)$/i.test(text) ? withLabel(label, text) : text
}

/** A headline that is an amount of money says what for. */
export const currencyLabelled = (field: ShownField | undefined, text: string): string =>
  field && text && isCurrency(field) ? withLabel(field.label.trim(), text) : text

export interface LinePart {
  readonly key: string
  readonly text: string
  /** It is the row's stage. */
  readonly isChip: boolean
}

interface LineOptions {
  /** The field that is already the row's headline. */
  readonly skip?: string | null
  readonly stageKey?: string | null
}

/** What stands under a row's headline. */
export function recordLine(
  fields: readonly ShownField[],
  textOf: (field: ShownField) => string,
  { skip, stageKey }: LineOptions,
): LinePart[] {
  return fields.flatMap((field) => {
    const { key } = field
    const value = key === skip ? '' : textOf(field)
    const isChip = key === stageKey
    const text = isChip ? value : labelledValue(field, value)
    return text?.trim() && !isNotStarted(text) ? [{ key, text, isChip }] : []
  })
}

export interface Stage {
  readonly key: string
  readonly label: string
}

function stageText(value: unknown): string {
  if (isRecord(value)) return stageText(value.value)
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : ''
}

export function stageLabel(value: unknown, stages: readonly Stage[]): string {
  const text = stageText(value)
  const word = text.trim().toLowerCase()
  if (!word) return ''
  const stage = stages.find(({ key, label }) => [key, label].some((name) => name.trim().toLowerCase() === word))
  return stage?.label || text
}
