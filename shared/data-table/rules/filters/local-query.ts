/*
 * Answers a table query over rows in memory: it keeps the rows that pass each test, then sorts
 * them. Column filters, layers, the any-of query and the search each become a list of row tests,
 * and a part that asks for nothing adds none. Tests read cells through filterValueOf, the order
 * through sortValueOf. keepEditedRowsPlaced works apart from this, on rows sorted before, and
 * moves just the edited ones whose sort value changed.
 */
import type { SearchMatchMode, TableSort } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnsById, filterValueOf, hasAccessor, sortValueOf } from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { compareSortKeys, type SortKey, sortKeyOf, sortRows } from '@quendal/design-system/rows/sort-rows'
import { foldAccents } from '@quendal/kit/fold-accents'
import { columnSearchTexts, identifierMatches, readySearchText, type SearchText, textMatches } from './cell-texts'
import type { ColumnFilters } from './column-filter'
import type { FilterLayer } from './filter-layer'
import { isLayerComplete, layerTest } from './layers'
import { columnFilterTest } from './match-column'

type RowTest<Row> = (row: Row) => boolean
type Columns<Row> = ReadonlyMap<string, TableColumn<Row>>

export interface LocalQuery<Row> {
  readonly columnFilters?: ColumnFilters
  readonly sort?: TableSort | null
  readonly search?: string
  readonly anyOf?: { readonly query: string; readonly columnIds: readonly string[] } | null
  readonly layers?: readonly FilterLayer[]
  /** "contains" when absent. */
  readonly matchMode?: SearchMatchMode
  /** A further text under which the search finds a row. */
  rowSearchText?(row: Row): string | null | undefined
}

function filterTests<Row>(filters: ColumnFilters, columns: Columns<Row>): RowTest<Row>[] {
  return Object.entries(filters).flatMap(([id, filter]) => {
    const column = columns.get(id)
    // A filter on an unknown or unfilterable column is skipped and hides nothing, whereas a
    // complete layer on an unknown column hides each row.
    if (!filter || !column || column.filter === false) return []
    const test = columnFilterTest(filter)
    return (row: Row) => test(filterValueOf(row, column))
  })
}

function layerTests<Row>(layers: readonly FilterLayer[], columns: Columns<Row>): RowTest<Row>[] {
  return layers.filter(isLayerComplete).map((layer) => {
    const column = columns.get(layer.field)
    const test = layerTest(layer)
    // A layer on a column that is gone lets nothing through, so that nobody takes the rest for the answer.
    return (row: Row) => column !== undefined && test(filterValueOf(row, column))
  })
}

function anyOfTests<Row>({ anyOf }: LocalQuery<Row>, columns: Columns<Row>): RowTest<Row>[] {
  const needle = anyOf && foldAccents(anyOf.query).trim()
  if (!anyOf || !needle) return []
  // Unknown ids drop out. If none is left, some() finds nothing, and a query that isn't blank lets
  // no row through.
  const looked = anyOf.columnIds.flatMap((id) => columns.get(id) ?? [])
  return [(row) => looked.some((column) => foldAccents(cellText(filterValueOf(row, column))).includes(needle))]
}

function searchTests<Row>(query: LocalQuery<Row>, columns: Columns<Row>): RowTest<Row>[] {
  const needle = foldAccents(query.search ?? '').trim()
  if (!needle) return []
  const searched = [...columns.values()]
    .filter((column) => column.filter !== false || hasAccessor(column))
    .map((column) => ({ column, textsOf: columnSearchTexts(column) }))
  const rowTexts = (row: Row): SearchText[] => {
    const texts = searched.flatMap(({ column, textsOf }) => textsOf(filterValueOf(row, column)))
    const extra = query.rowSearchText?.(row)
    return extra ? [...texts, readySearchText(extra)] : texts
  }
  const isFoundById = ({ folded, isIdentifier }: SearchText) => isIdentifier && identifierMatches(folded, needle)
  // Each text is tested by itself in this mode, so a needle that runs over two cells isn't found.
  if (query.matchMode !== 'whole_words') {
    const isFound = (text: SearchText) => (text.isIdentifier ? isFoundById(text) : text.folded.includes(needle))
    return [(row) => rowTexts(row).some(isFound)]
  }
  return [
    (row) => {
      // Read once, as both checks below need the same texts. Identifiers stay out of the joined
      // text and are matched by their own rule alone.
      const texts = rowTexts(row)
      // The words may stand in different cells.
      const others = texts.flatMap(({ folded, isIdentifier }) => (isIdentifier ? [] : folded)).join(' ')
      return texts.some(isFoundById) || textMatches(others, needle, 'whole_words')
    },
  ]
}

function sortedColumn<Row>(columns: Columns<Row>, sort: TableSort | null | undefined) {
  const column = sort ? columns.get(sort.id) : undefined
  // Undefined stands for no sort, an unknown column or one that can't be sorted. Callers then keep
  // the order they have.
  return column?.sortable === false ? undefined : column
}

/** The rows that pass, in the order asked for. Each test is readied once, and reads each cell once. */
export function queryRowsLocally<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  query: LocalQuery<Row>,
): readonly Row[] {
  const known = columnsById(columns)
  const tests = [
    ...filterTests(query.columnFilters ?? {}, known),
    ...layerTests(query.layers ?? [], known),
    ...anyOfTests(query, known),
    ...searchTests(query, known),
  ]
  // Without tests and without a sort, the caller's own array comes back, not a copy.
  const passed = tests.length > 0 ? rows.filter((row) => tests.every((test) => test(row))) : rows
  const { sort } = query
  const column = sortedColumn(known, sort)
  return column && sort ? sortRows(passed, (row) => sortValueOf(row, column), sort.direction) : passed
}

/**
 * Sorted rows of which some were edited. A row whose sort value differs from the one that is held for it moves to where
 * it belongs now, and all others stay as they are.
 */
export function keepEditedRowsPlaced<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  sort: TableSort | null | undefined,
  rowId: (row: Row) => string,
  held: ReadonlyMap<string, unknown>,
): readonly Row[] {
  const column = sortedColumn(columnsById(columns), sort)
  if (!sort || !column || held.size === 0 || rows.length < 2) return rows
  const keyed = rows.map((row) => ({ row, key: sortKeyOf(sortValueOf(row, column)) }))
  const hasMoved = ({ row, key }: { row: Row; key: SortKey }) => {
    const id = rowId(row)
    // Only equality matters here, so the direction is fixed. A row without a held value counts as
    // unmoved.
    return held.has(id) && compareSortKeys(key, sortKeyOf(held.get(id)), 'asc') !== 0
  }
  // The set knows entries by identity, so the filter below has to go over the same objects.
  const moved = new Set(keyed.filter(hasMoved))
  if (moved.size === 0) return rows
  const placed = keyed.filter((entry) => !moved.has(entry))
  for (const entry of moved) {
    // A moved row goes before the first one that it sorts ahead of, and thus behind its equals.
    // Ascending, with 10, 20, 30, 40 and the 10 edited to 30, the others are 20, 30, 40. The first
    // larger key is at index 2, which gives 20, 30, 30, 40.
    const before = placed.findIndex(({ key }) => compareSortKeys(entry.key, key, sort.direction) < 0)
    // Given -1, splice would insert ahead of the last row, so the end is named outright. Later
    // entries are placed among those already inserted.
    placed.splice(before === -1 ? placed.length : before, 0, entry)
  }
  return placed.map(({ row }) => row)
}
