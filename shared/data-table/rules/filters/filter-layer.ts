/** In the order in which they are stored and offered. */
export const LAYER_OPERATORS = [
  'contains',
  'not_contains',
  'equals',
  'not_equals',
  'starts_with',
  'ends_with',
  'word',
  'not_word',
  'is_empty',
  'is_not_empty',
  'greater_than',
  'greater_or_equal',
  'less_than',
  'less_or_equal',
  'between',
] as const

export type LayerOperator = (typeof LAYER_OPERATORS)[number]

/** One row of the advanced filters. Every layer must match, so their order is only the person's. */
export interface FilterLayer {
  readonly id: string
  /** The id of the column that it tests. */
  readonly field: string
  readonly operator: LayerOperator
  readonly value: string
  /** Of "between" alone. */
  readonly valueTo?: string
}
