import type { ListOptions } from '@quendal/data/entity'
import { useSourceRows } from '@quendal/records/data-port'
import { useEffect } from 'react'
import { useFrame } from '../frame/context'
import { listFactsOf } from '../rows/list-facts'
import { useReadError } from '../rows/read-state'
import { useAliasSource } from '../rows/use-rows'
import type { RowValues } from './value-text'

/** The largest page that sources give. */
const PAGE = 500

/** In a longer list the table searches only the rows that have been read, and says so. */
const MOST_SEARCHED = 10_000

const NO_OPTIONS: ListOptions = {}

/**
 * The rows for a table. An applet reads its list page by page, but whoever searches or sorts means all rows. `needsAll`
 * has them read in large pages, and they show all at once, so that rows move only once.
 */
export function useSearchedRows<Row extends RowValues>(alias: string, rows: readonly Row[], needsAll: boolean) {
  const shown = listFactsOf(rows)
  const isLong = (shown?.total ?? 0) > MOST_SEARCHED
  const isOn = needsAll && shown?.hasMore === true && !isLong
  const { options = NO_OPTIONS } = shown ?? {}
  const source = useAliasSource(alias)
  const all = useSourceRows(useFrame().queryClient, source, { ...options, pageSize: PAGE }, { enabled: isOn })
  const error = useReadError(all.error, `RowsTable(${alias})`)

  const { loading, loadingMore, hasMore, loadMore } = all
  const isComing = isOn && !error && (loading || (hasMore && all.rows.length < MOST_SEARCHED))
  const asksNext = isComing && !loading && !loadingMore
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that has come asks for the next.
  useEffect(() => {
    if (asksNext) loadMore()
  }, [asksNext, all.rows])

  const hasCome = isOn && !isComing && all.rows.length >= rows.length
  return {
    rows: hasCome ? (all.rows as unknown as readonly Row[]) : rows,
    total: shown?.total ?? rows.length,
    hasMore: hasCome ? hasMore : (shown?.hasMore ?? false),
    isLoadingMore: isComing || (hasCome ? loadingMore : shown?.loadingMore),
    error,
    loadMore: isOn ? (all.rows.length > 0 ? loadMore : all.refresh) : shown?.loadMore,
  }
}
