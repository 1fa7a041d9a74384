// Filters as they come back from a saved view or an address, where anybody may have written them.
import { isPlainRecord } from '@quendal/kit/unknown-value'
import * as v from 'valibot'
import { type ColumnFilter, type ColumnFilters, NUMBER_FILTER_OPS, TEXT_FILTER_MODES } from './column-filter'
import { type FilterLayer, LAYER_OPERATORS } from './filter-layer'
import { TIME_WINDOW_KEYS } from './time-window-keys'

/**
 * A date alone passes, and so does a date followed by "T" or a blank and a time. Seconds, fraction
 * and zone may each be absent, so "2024-05-01 12:00" fits.
 */
const DATE_TIME = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}:?\d{2})?)?$/

export const nonEmptyText = v.pipe(v.string(), v.nonEmpty())
const dateTime = v.optional(v.pipe(v.string(), v.regex(DATE_TIME)))
const negated = v.optional(v.boolean())
/**
 * The text "3", NaN and Infinity all fail here, and so does null: `optional` lets through
 * undefined, not null.
 */
const bound = v.optional(v.pipe(v.number(), v.finite()))

/**
 * `kind` picks the one shape that an entry is held against, so an unknown kind fails. Keys that
 * the shape doesn't list are missing from the output, while a single bad value fails the whole
 * filter: `min: '3'` costs a number filter its `max` too.
 */
export const columnFilterSchema: v.GenericSchema<unknown, ColumnFilter> = v.variant('kind', [
  v.object({ kind: v.literal('text'), value: v.string(), mode: v.optional(v.picklist(TEXT_FILTER_MODES)), negated }),
  v.object({ kind: v.literal('select'), value: v.string(), values: v.optional(v.array(v.string())), negated }),
  v.object({ kind: v.literal('boolean'), value: v.boolean(), negated }),
  v.object({
    kind: v.literal('number'),
    min: bound,
    max: bound,
    op: v.optional(v.picklist(NUMBER_FILTER_OPS)),
    negated,
  }),
  v.object({
    kind: v.literal('date'),
    preset: v.optional(v.picklist(TIME_WINDOW_KEYS)),
    since: dateTime,
    until: dateTime,
    anchor: dateTime,
  }),
])

/**
 * `value` may be an empty text, but a layer without an id or a field is refused.
 */
export const filterLayerSchema: v.GenericSchema<unknown, FilterLayer> = v.object({
  id: nonEmptyText,
  field: nonEmptyText,
  operator: v.picklist(LAYER_OPERATORS),
  value: v.string(),
  valueTo: v.optional(v.string()),
})

/**
 * A list of one or none lets `flatMap` leave out what doesn't fit, so one bad entry costs neither
 * an exception nor its neighbours.
 */
const fitting = <Output>(schema: v.GenericSchema<unknown, Output>, value: unknown): readonly Output[] => {
  const result = v.safeParse(schema, value)
  return result.success ? [result.output] : []
}

/** The column filters among the entries. The library's own maps would drop a column named "constructor". */
export const readColumnFilters = (value: unknown): ColumnFilters =>
  Object.fromEntries(
    Object.entries(isPlainRecord(value) ? value : {}).flatMap(([id, entry]) =>
      fitting(columnFilterSchema, entry).map((filter) => [id, filter]),
    ),
  )

/** The layers among the entries, each under an id of its own. */
export function readFilterLayers(value: unknown): readonly FilterLayer[] {
  // Anything but an array counts as no layers.
  const layers = (Array.isArray(value) ? value : []).flatMap((entry) => fitting(filterLayerSchema, entry))
  const ids = layers.map(({ id }) => id)
  return layers.map((layer, at) => (ids.indexOf(layer.id) === at ? layer : { ...layer, id: `${layer.id}-${at}` }))
}
