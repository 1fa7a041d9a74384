import type { TimeWindowKey } from './time-window-keys'

// Filters stand in saved views and in page addresses, so their names and words stay as they are.

/** Turns the whole test around. */
interface Negatable {
  readonly negated?: boolean
}

export const TEXT_FILTER_MODES = ['contains', 'empty', 'not_empty', 'null', 'not_null'] as const
export type TextFilterMode = (typeof TEXT_FILTER_MODES)[number]

export interface TextFilter extends Negatable {
  readonly kind: 'text'
  readonly value: string
  /** "contains" when absent. */
  readonly mode?: TextFilterMode
}

export interface SelectFilter extends Negatable {
  readonly kind: 'select'
  /** `ANY_CHOICE` stands for no choice. */
  readonly value: string
  /** Takes the place of `value`. An empty list lets no row through. */
  readonly values?: readonly string[]
}

interface BooleanFilter extends Negatable {
  readonly kind: 'boolean'
  readonly value: boolean
}

export const NUMBER_FILTER_OPS = ['eq', 'ne', 'lt', 'gt', 'between', 'empty', 'not_empty'] as const
export type NumberFilterOp = (typeof NUMBER_FILTER_OPS)[number]

export interface NumberFilter extends Negatable {
  readonly kind: 'number'
  readonly min?: number
  /** The same as `min` for "eq" and "ne". */
  readonly max?: number
  readonly op?: NumberFilterOp
}

/** A window by its key, or bounds of its own. */
export interface TimeWindowRequest {
  readonly preset?: TimeWindowKey
  /** Date-time texts. */
  readonly since?: string
  readonly until?: string
  /** The moment that the preset counts from, so that a stored filter goes on meaning the same days. */
  readonly anchor?: string
}

export interface DateFilter extends TimeWindowRequest {
  readonly kind: 'date'
}

export type ColumnFilter = TextFilter | SelectFilter | BooleanFilter | NumberFilter | DateFilter
export type ColumnFilterKind = ColumnFilter['kind']

/** By column id. A column without an entry has no filter. */
export type ColumnFilters = Readonly<Record<string, ColumnFilter | undefined>>

/** Values of a choice filter that stand for states, not for texts. */
export const ANY_CHOICE = '__all__'
export const NULL_CHOICE = '__null__'
export const EMPTY_CHOICE = '__empty__'
export const NOT_EMPTY_CHOICE = '__not_empty__'
