// What the editors of a filter make of what a person enters.
import { tableZone } from '@quendal/data-table/rules/columns/moments'
import { numberToType } from '@quendal/kit/decimal-sign'
import { calendarPartsInZone, momentOfWallTime } from '@quendal/kit/format-time/wall-clock'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { readTypedNumber } from '@quendal/records-ui/typed-values'
import type { ColumnFilter, DateFilter, NumberFilter, NumberFilterOp } from './column-filter'
import { chosenValues } from './match-column'

/** The values that the filter chooses; none for a filter of another kind. */
export const chosenIn = (filter: ColumnFilter | undefined): readonly string[] =>
  filter?.kind === 'select' ? chosenValues(filter) : []

export const choiceOf = (values: readonly string[]): ColumnFilter => ({
  kind: 'select',
  value: values[0] ?? '',
  values,
})

export const toggled = (values: readonly string[], value: string): readonly string[] =>
  values.includes(value) ? values.filter((other) => other !== value) : [...values, value]

/** A filter that excludes what it would else find. Date ranges have no such form. */
export function withNegation(filter: ColumnFilter | undefined, negated: boolean): ColumnFilter | undefined {
  if (!filter || filter.kind === 'date') return filter
  const { negated: _, ...plain } = filter
  return negated ? { ...plain, negated } : plain
}

export interface NumberFields {
  readonly op: NumberFilterOp
  /** The texts of the fields. */
  readonly low: string
  readonly high: string
}

const textOf = (bound: number | undefined) => (bound === undefined ? '' : numberToType(bound))

export function numberFieldsOf(filter: ColumnFilter | undefined): NumberFields {
  if (filter?.kind !== 'number') return { op: 'eq', low: '', high: '' }
  const { min, max } = filter
  const op = filter.op ?? (min !== undefined && min === max ? (filter.negated ? 'ne' : 'eq') : 'between')
  return { op, low: textOf(op === 'lt' ? max : min), high: textOf(max) }
}

/** Whether something was typed that is no number, and so narrows nothing. The unit is the column's. */
export const isNoNumber = (text: string, unit?: string): boolean =>
  text.trim() !== '' && readTypedNumber(text, { unit }) === undefined

/** A comparison without a number is kept too, though it narrows nothing yet. */
export function numberFilterOf({ op, low, high }: NumberFields, unit?: string): NumberFilter {
  const [first, second] = [readTypedNumber(low, { unit }), readTypedNumber(high, { unit })]
  const bounds: Readonly<Record<NumberFilterOp, Pick<NumberFilter, 'min' | 'max'>>> = {
    eq: { min: first, max: first },
    ne: { min: first, max: first },
    lt: { max: first },
    gt: { min: first },
    between: { min: first, max: second },
    empty: {},
    not_empty: {},
  }
  return { kind: 'number', op, ...withoutUndefined({ ...bounds[op] }) }
}

/** "2024-05-01T09:30", as the zone's clocks show the moment; the empty text for none. */
export function boundText(bound: string | undefined, zone = tableZone()): string {
  const moment = Date.parse(bound ?? '')
  if (Number.isNaN(moment)) return ''
  const { year, month, day, hour, minute } = calendarPartsInZone(moment, zone)
  return new Date(Date.UTC(year, month - 1, day, hour, minute)).toISOString().slice(0, 16)
}

/** The filter with one bound changed to what the table's clocks show; nothing when no bound is left. */
export function withDateBound(
  filter: ColumnFilter | undefined,
  bound: 'since' | 'until',
  text: string | null,
): DateFilter | undefined {
  const { since, until } = filter?.kind === 'date' ? filter : {}
  const wallTime = Date.parse(`${text ?? ''}Z`)
  const moment = Number.isNaN(wallTime) ? undefined : momentOfWallTime(wallTime, tableZone()).instant.toISOString()
  const bounds = withoutUndefined({ since, until, [bound]: moment })
  return Object.keys(bounds).length > 0 ? { kind: 'date', ...bounds } : undefined
}
