// A view is all that a person set up on a table. Views are stored and carried in addresses, so their names stay.
import type { SearchMatchMode, TableSort } from '@quendal/data-table/rules/address/query-state'
import { SEARCH_MATCH_MODES } from '@quendal/data-table/rules/address/query-state'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import { normalizeColumnFilters } from '@quendal/data-table/rules/filters/normalize-filters'
import { columnFilterSchema, filterLayerSchema, nonEmptyText } from '@quendal/data-table/rules/filters/stored-filters'
import { isEmptyTableStyle, normaliseTableStyle, type TableStyle } from '@quendal/design-system/table-style'
import { stableJson } from '@quendal/kit/stable-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import * as v from 'valibot'

export const VIEW_KIND = 'orvek-table-view'

interface ViewQuery {
  readonly pageSize: number
  readonly search: string
  readonly searchMatchMode?: SearchMatchMode
  readonly searchScope?: string
  readonly anyOf: string
  readonly layeredFilters?: readonly FilterLayer[]
  readonly columnFilters: ColumnFilters
  readonly sort: TableSort | null
}

interface ViewColumns {
  readonly order: readonly string[]
  readonly hidden: readonly string[]
  /** In pixels. */
  readonly widths?: Readonly<Record<string, number>>
  /** Shown although the table would fold them away for lack of room. */
  readonly kept?: readonly string[]
}

export interface ViewGrouping {
  readonly columnId: string | null
  readonly thenColumnIds?: readonly string[]
  /** Keys of groups. */
  readonly collapsed: readonly string[]
  readonly showColumn?: boolean
}

/** What of a table makes its view. */
interface ViewParts {
  readonly query: ViewQuery
  readonly columns: ViewColumns
  readonly grouping?: ViewGrouping
  readonly style?: TableStyle
  /** The host's own settings, by their names. */
  readonly custom?: Readonly<Record<string, unknown>>
}

export interface ViewDocument extends ViewParts {
  readonly __kind: typeof VIEW_KIND
  readonly version: 1
}

/** The library's own maps would drop a column named "constructor", so each entry is read for itself. */
const mapOf = <Value>(schema: v.GenericSchema<unknown, Value>) =>
  v.pipe(
    v.custom<Readonly<Record<string, unknown>>>(isPlainRecord),
    v.check((map) => Object.values(map).every((entry) => v.is(schema, entry))),
    v.transform(
      (map): Readonly<Record<string, Value>> =>
        Object.fromEntries(Object.entries(map).map(([key, entry]) => [key, v.parse(schema, entry)])),
    ),
  )

const ids = v.array(nonEmptyText)

const viewSchema = v.object({
  __kind: v.literal(VIEW_KIND),
  version: v.literal(1),
  query: v.object({
    pageSize: v.pipe(v.number(), v.safeInteger(), v.minValue(0)),
    search: v.string(),
    searchMatchMode: v.optional(v.picklist(SEARCH_MATCH_MODES)),
    searchScope: v.optional(nonEmptyText),
    anyOf: v.string(),
    layeredFilters: v.optional(v.array(filterLayerSchema)),
    columnFilters: mapOf(v.nullish(columnFilterSchema)),
    sort: v.nullable(v.object({ id: nonEmptyText, direction: v.picklist(['asc', 'desc']) })),
  }),
  columns: v.object({
    order: v.pipe(
      ids,
      v.check((order) => new Set(order).size === order.length, 'Column order must not contain duplicate IDs'),
    ),
    hidden: ids,
    widths: v.optional(mapOf(v.pipe(v.number(), v.finite(), v.gtValue(0)))),
    kept: v.optional(v.array(v.string())),
  }),
  grouping: v.optional(
    v.object({
      columnId: v.nullable(v.string()),
      thenColumnIds: v.optional(v.array(v.string())),
      collapsed: v.array(v.string()),
      showColumn: v.optional(v.boolean()),
    }),
  ),
  style: v.optional(v.unknown()),
  custom: v.optional(mapOf(v.unknown())),
})

/** The view that a stored value is; nothing for any other value. */
export function readSavedView(value: unknown): ViewDocument | undefined {
  const read = v.safeParse(viewSchema, value)
  if (!read.success) return undefined
  const { query, columns, style: storedStyle, ...others } = read.output
  const { kept = [], ...otherColumns } = columns
  const style = normaliseTableStyle(storedStyle)
  return {
    ...others,
    query: { ...query, columnFilters: normalizeColumnFilters(query.columnFilters) },
    columns: { ...otherColumns, ...(kept.length > 0 && { kept }) },
    ...(!isEmptyTableStyle(style) && { style }),
  }
}

const unlessEmpty = <List extends readonly unknown[]>(list: List | undefined) => (list?.length ? list : undefined)

/** Two views that mean the same give the same text. */
export function viewCompareForm({ query, columns, grouping, style, custom }: ViewParts): string {
  const { searchMatchMode, searchScope, layeredFilters, columnFilters, sort } = query
  const hasCustom = Object.values(custom ?? {}).some((value) => value !== undefined && value !== null && value !== '')
  return stableJson({
    query: {
      ...query,
      searchMatchMode: searchMatchMode === 'contains' ? undefined : searchMatchMode,
      searchScope: searchScope === 'all' ? undefined : searchScope,
      layeredFilters: unlessEmpty(layeredFilters),
      columnFilters: normalizeColumnFilters(columnFilters),
      sort: sort ?? null,
    },
    columns: {
      order: columns.order,
      hidden: columns.hidden.toSorted(),
      kept: unlessEmpty(columns.kept?.toSorted()),
      widths: Object.keys(columns.widths ?? {}).length > 0 ? columns.widths : undefined,
    },
    grouping,
    style: style && !isEmptyTableStyle(style) ? style : undefined,
    custom: hasCustom ? custom : undefined,
  })
}

export const viewsEqual = (one: ViewParts, other: ViewParts): boolean => viewCompareForm(one) === viewCompareForm(other)
