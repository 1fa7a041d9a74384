import { useMemo, useState } from 'react'
import { type ColumnFilter, type ColumnFilters, type TableSort, visibleRowIndexes } from './visible-rows'

const NO_FILTERS: ColumnFilters = new Map()

/** The table's search, sort and filters. While `enabled` is false, they are remembered but not applied. */
export function useTableView(headers: readonly string[], rows: readonly (readonly string[])[], enabled: boolean) {
  const [storedSort, setSort] = useState<TableSort>()
  const [storedQuery, setQuery] = useState('')
  const [searchOpen, setSearchOpen] = useState(false)
  const [storedFilters, setFilters] = useState(NO_FILTERS)

  const sort = enabled && storedSort && storedSort.column < headers.length ? storedSort : undefined
  const query = enabled ? storedQuery : ''
  const filters = enabled ? storedFilters : NO_FILTERS
  const rowIndexes = useMemo(() => visibleRowIndexes(rows, sort, query, filters), [rows, sort, query, filters])

  function cycleSort(column: number): void {
    if (sort?.column !== column) setSort({ column, direction: 'asc' })
    else setSort(sort.direction === 'asc' ? { column, direction: 'desc' } : undefined)
  }
  function setFilter(column: number, filter: ColumnFilter | undefined): void {
    setFilters((now) => {
      const next = new Map(now)
      if (filter) next.set(column, filter)
      else next.delete(column)
      return next
    })
  }
  return {
    sort,
    cycleSort,
    query,
    setQuery,
    searchOpen,
    setSearchOpen,
    filters,
    setFilter,
    rows,
    rowIndexes,
    shown: rowIndexes.length,
    total: rows.length,
  }
}

export type TableView = ReturnType<typeof useTableView>
