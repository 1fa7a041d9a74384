/*
 * Holds what is asked of the rows (search, filters, sort, page), either in its own state or in the
 * host's, and works out whether filters are active and who answers them. Changes go through one
 * step, which reads the newest state from a ref and then sets the own state or tells the host.
 */
import type { QuerySettings } from '@quendal/data-table/model/settings/query-settings'
import type { TableQuery } from '@quendal/data-table/model/table-base'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { withChange } from '@quendal/data-table/rules/address/table-state'
import { isLayerComplete } from '@quendal/data-table/rules/filters/layers'
import { columnFilterActive } from '@quendal/data-table/rules/filters/match-column'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useMemo, useState } from 'react'

const DEFAULT_PAGE_SIZE = 25

type Beginning<Row> = Pick<QuerySettings<Row>, 'pageSize' | 'defaultSort' | 'initialSearch' | 'initialColumnFilters'>

/** What a table asks before anybody has asked anything of it. */
export const firstQueryState = <Row>(settings: Beginning<Row>): TableQueryState => ({
  page: 1,
  pageSize: settings.pageSize ?? DEFAULT_PAGE_SIZE,
  search: settings.initialSearch ?? '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: settings.initialColumnFilters ?? {},
  sort: settings.defaultSort ?? null,
})

const NO_FILTERS = { search: '', anyOf: '', layeredFilters: [], columnFilters: {} } satisfies Partial<TableQueryState>

/** A filter that is only begun narrows nothing yet. */
export const isFiltered = ({ search, anyOf, layeredFilters, columnFilters }: TableQueryState) =>
  search.trim() !== '' ||
  anyOf.trim() !== '' ||
  layeredFilters.some(isLayerComplete) ||
  Object.values(columnFilters).some(columnFilterActive)

/** What is asked of the table's rows: held here, or by whoever handed in the state. */
export function useTableQuery<Row>(settings: QuerySettings<Row>): TableQuery {
  const { query } = settings
  // A host that names another mode but hands in no state leaves the table with its own, and isn't
  // told of changes.
  const outside = query && query.mode !== 'local' && query.state ? query : undefined
  const [own, setOwn] = useState(() => firstQueryState(settings))
  const state = outside?.state ?? own
  const latest = useLatestRef({ state, outside })
  // Reading through the ref, both steps stay the same functions while the state changes.
  const steps = useMemo((): Pick<TableQuery, 'change' | 'clearFilters'> => {
    const change: TableQuery['change'] = (part, options) => {
      const { state: drawn, outside: owner } = latest.current
      const next = { ...drawn, ...part }
      // The updater gets the newest own state, so a second change before the next draw doesn't
      // start from an outdated one.
      if (!owner) setOwn((now) => withChange(now, drawn, next))
      else owner.onStateChange?.(part.page === undefined ? withChange(drawn, drawn, next) : next, options)
    }
    return {
      change,
      clearFilters() {
        const { search, anyOf, layeredFilters, columnFilters } = {
          ...NO_FILTERS,
          ...latest.current.outside?.defaultState,
        }
        // The host's default filters win over empty ones. Sort and page size stay as they are, and
        // page 1 is named because the old page may not exist among the new matches.
        change({ search, anyOf, layeredFilters, columnFilters, page: 1 })
      },
    }
  }, [latest])
  // Appended rows are searched here unless the host says that the source did it.
  const answeredBy =
    query?.mode === 'controlled' || (query?.mode === 'controlled-append' && query.answeredBy === 'source')
      ? 'source'
      : 'client'
  return { state, ...steps, isFiltered: isFiltered(state), answeredBy }
}
