// How a column is typed in and shown. Organizations' own tables and the platform's name the same types differently.
import type { AppletColumn } from '../../contract'

const LINKS = ['relation', 'entity_reference', 'member', 'link']
const NUMBERS = ['number', 'currency', 'percent', 'rating', 'integer', 'decimal', 'money']
const WORKED_OUT = ['formula', 'rollup', 'lookup', 'count', 'autonumber']
const YES_NO = ['checkbox', 'boolean']
const DAYS = ['date']
const MOMENTS = ['datetime', 'timestamp', 'timestamptz']
const LONG_TEXTS = ['long', 'long_text', 'rich_text', 'markdown', 'textarea']

/** Its values point at records. */
export const isLinkColumn = ({ type, linksTo }: Pick<AppletColumn, 'type' | 'linksTo'>): boolean =>
  LINKS.includes(type) || linksTo !== undefined

/** Its values are days, without a time. */
export const holdsDays = ({ type }: Pick<AppletColumn, 'type'>): boolean => DAYS.includes(type)

export const isShownAsTime = (column: Pick<AppletColumn, 'format'> | undefined): boolean =>
  ['date', 'datetime'].includes(column?.format?.id ?? '')

/**
 * The type by which values are compared; nothing where that is their text. What is worked out holds numbers where it is shown as
 * such: a sum of their texts would take a German "1.280" for 1.28.
 */
export function comparedAs(column: Pick<AppletColumn, 'type' | 'format'>): 'number' | 'boolean' | 'date' | undefined {
  const { type, format } = column
  if (NUMBERS.includes(type) || (WORKED_OUT.includes(type) && NUMBERS.includes(format?.id ?? ''))) return 'number'
  if (YES_NO.includes(type)) return 'boolean'
  return [...DAYS, ...MOMENTS].includes(type) ? 'date' : undefined
}

export type InputKind =
  'link' | 'links' | 'date' | 'datetime' | 'choice' | 'choices' | 'number' | 'boolean' | 'long_text' | 'text'

export function inputKindOf(column: AppletColumn): InputKind {
  const { type, multi, choices, format } = column
  if (isLinkColumn(column)) return multi ? 'links' : 'link'
  if (DAYS.includes(type) || (MOMENTS.includes(type) && format?.id === 'date')) return 'date'
  if (MOMENTS.includes(type)) return 'datetime'
  if (type === 'multi_select' || (choices && multi)) return 'choices'
  if (choices) return 'choice'
  if (NUMBERS.includes(type)) return 'number'
  if (YES_NO.includes(type)) return 'boolean'
  return LONG_TEXTS.includes(type) ? 'long_text' : 'text'
}
