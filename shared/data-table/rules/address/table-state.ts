import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import { readColumnFilters, readFilterLayers } from '@quendal/data-table/rules/filters/stored-filters'
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { stableJson } from '@quendal/kit/stable-json'
import { tableKey } from './address-ids'
import type { AddressUpdates } from './page-address'
import type { TableQueryState, TableSort } from './query-state'

/** Where a table begins, and so what its address doesn't say. */
interface TableStateDefaults {
  readonly pageSize: number
  readonly sort: TableSort | null
}

const ALL_FIELDS = 'all'

/** More digits are no page of any table. */
const wholeNumber = (text: string | null) => (text && /^\d{1,7}$/.test(text) ? Number(text) : undefined)

function readSort(text: string | null): TableSort | undefined {
  // A column's id may hold points too.
  const [, id, direction] = /^(.+)\.(asc|desc)$/s.exec(text ?? '') ?? []
  return id && direction ? { id, direction: direction === 'asc' ? 'asc' : 'desc' } : undefined
}

const sortText = (sort: TableSort | null) => (sort ? `${sort.id}.${sort.direction}` : '')

/** The state that an address holds. What doesn't fit reads as missing. */
export function readTableState(params: URLSearchParams, id: string, defaults: TableStateDefaults): TableQueryState {
  const read = (name: string) => params.get(tableKey(id, name))
  const scope = read('scope')
  return {
    page: wholeNumber(read('p')) || 1,
    pageSize: wholeNumber(read('ps')) ?? defaults.pageSize,
    search: read('q') ?? '',
    searchMatchMode: read('match') === 'whole_words' ? 'whole_words' : 'contains',
    ...(scope && { searchScope: scope }),
    anyOf: read('any') ?? '',
    layeredFilters: readFilterLayers(parseJson(read('lf') ?? '')),
    columnFilters: readColumnFilters(parseJson(read('f') ?? '')),
    sort: readSort(read('sort')) ?? defaults.sort,
  }
}

const STATE_KEYS = ['p', 'ps', 'q', 'match', 'scope', 'any', 'sort', 'lf', 'f']

/** The parameters that hold the state of this table: one text, which changes only when the state does. */
export const stateQueryOf = (params: URLSearchParams, id: string): string =>
  new URLSearchParams([...params].filter(([key]) => STATE_KEYS.some((name) => key === tableKey(id, name)))).toString()

const withoutAbsent = (filters: ColumnFilters) => Object.entries(filters).filter(([, filter]) => filter)

/** The state as it is written. A key without a text is left out of the address. */
export function tableStateParams(state: TableQueryState, id: string, defaults: TableStateDefaults): AddressUpdates {
  const { page, pageSize, search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters, sort } = state
  const filters = withoutAbsent(columnFilters)
  const texts = {
    p: page > 1 ? String(page) : '',
    ps: pageSize === defaults.pageSize ? '' : String(pageSize),
    q: search,
    match: searchMatchMode === 'whole_words' ? searchMatchMode : '',
    scope: searchScope === ALL_FIELDS ? '' : searchScope,
    any: anyOf,
    sort: sortText(sort) === sortText(defaults.sort) ? '' : sortText(sort),
    lf: layeredFilters.length > 0 ? JSON.stringify(layeredFilters) : '',
    f: filters.length > 0 ? JSON.stringify(Object.fromEntries(filters)) : '',
  }
  return Object.fromEntries(Object.entries(texts).map(([name, text]) => [tableKey(id, name), text || null]))
}

/** The members of the later state that differ. */
function changeBetween(from: TableQueryState, to: TableQueryState): Partial<TableQueryState> {
  const names = Object.keys({ ...from, ...to }) as (keyof TableQueryState)[]
  const changed = names.filter((name) => stableJson(from[name]) !== stableJson(to[name]))
  return Object.fromEntries(changed.map((name) => [name, to[name]]))
}

/** These decide which rows there are, so that a page of the rows before means nothing. */
const CHOOSE_ROWS: readonly (keyof TableQueryState)[] = [
  'search',
  'searchMatchMode',
  'searchScope',
  'anyOf',
  'layeredFilters',
  'columnFilters',
  'sort',
]

/** The filters with what changed from one map to the next, column by column. */
function withFilterChanges(filters: ColumnFilters, from: ColumnFilters, to: ColumnFilters): ColumnFilters {
  const changed = Object.keys({ ...from, ...to }).filter(
    (id) => stableJson(ownValue(from, id)) !== stableJson(ownValue(to, id)),
  )
  return { ...filters, ...Object.fromEntries(changed.map((id) => [id, ownValue(to, id)])) }
}

/** The state with what changed from one to the next, so that two changes in one turn both stay. */
export function withChange(state: TableQueryState, from: TableQueryState, to: TableQueryState): TableQueryState {
  const change = changeBetween(from, to)
  const startsAnew = change.page === undefined && CHOOSE_ROWS.some((name) => name in change)
  return {
    ...state,
    ...change,
    columnFilters: withFilterChanges(state.columnFilters, from.columnFilters, to.columnFilters),
    ...(startsAnew && { page: 1 }),
  }
}

/** The layers without what people type into them. */
const layersBare = ({ layeredFilters }: TableQueryState) =>
  stableJson(layeredFilters.map(({ id, field, operator }) => [id, field, operator]))

/** Whether a person only typed: into the search, or the value of a layer. That this leads to page 1 is a part of it. */
export function isTextChange(from: TableQueryState, to: TableQueryState): boolean {
  const names = Object.keys(changeBetween(from, to)).filter((name) => name !== 'page' || to.page !== 1)
  const isText = (name: string) =>
    name === 'search' || name === 'anyOf' || (name === 'layeredFilters' && layersBare(from) === layersBare(to))
  return names.length > 0 && names.every(isText)
}
