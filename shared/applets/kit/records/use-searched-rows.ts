import type { ListOptions, RowsPage } from '@quendal/data/entity'
import { unwrapResult } from '@quendal/data/query'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { MOST_DRILLED_ROWS } from '@quendal/data-table/rules/drill/vocabulary'
import type { ReadProgress } from '@quendal/design-system/copy-buttons'
import { useSourceRows } from '@quendal/records/data-port'
import { useEffect, useMemo, useState } from 'react'
import type { AppletColumn } from '../../contract'
import { useFrame } from '../frame/context'
import { listFactsOf } from '../rows/list-facts'
import { useReadError } from '../rows/read-state'
import { useAliasSource } from '../rows/use-rows'
import { type LinkedRows, linkTargetsOf } from './linked-rows'
import { type LinkIds, sourceQuestion } from './source-question'
import { usePaused } from './use-paused'
import { labelledLinksOf, type RowValues } from './value-text'

/** The largest page that sources give. */
const PAGE = 500

/** Of a longer list, the source itself searches, filters and sorts. */
const MOST_HELD = 10_000

/** Sources don't group rows as the table does, so it reads as many as it can group. */
const MOST_GROUPED = MOST_DRILLED_ROWS

const NO_OPTIONS: ListOptions = {}

interface Asked {
  /** What a person asks of the table. */
  readonly state: TableQueryState
  readonly isAsked: boolean
  /** All rows are wanted, also while nothing is asked: for the choices of a filter. */
  readonly needsAll: boolean
  /** The table groups the rows, and so adds up what it has. */
  readonly isGrouped: boolean
  readonly columns: readonly AppletColumn[]
  readonly linked: LinkedRows
}

/** Links are chosen by their names, and asked for by the ids that the rows at hand, or those they lead to, give them. */
const linkIdsIn =
  (rows: readonly RowValues[], linked: LinkedRows): LinkIds =>
  (column, label) => {
    const links = [...linkTargetsOf(column, linked).all, ...rows.flatMap((row) => labelledLinksOf(row[column.key]))]
    return [...new Set(links.flatMap((link) => (link.label === label ? link.id : [])))]
  }

/**
 * The rows for a table. An applet reads its list page by page, but whoever searches or sorts means all rows. Those of a
 * short list are read in large pages, and the table looks through them. Of a longer one the source is asked.
 */
export function useSearchedRows<Row extends RowValues>(
  alias: string,
  rows: readonly Row[],
  { state, isAsked, needsAll, isGrouped, columns, linked }: Asked,
) {
  const { queryClient, channel } = useFrame()
  const shown = listFactsOf(rows)
  const { options = NO_OPTIONS } = shown ?? {}
  // Of what was put away, sources only give one page after another.
  const mostHeld = isGrouped ? MOST_GROUPED : MOST_HELD
  const isLong = (shown?.total ?? 0) > mostHeld && !options.archived
  const search = usePaused(isLong ? state.search : '')
  const question = useMemo(
    () =>
      isLong && isAsked ? sourceQuestion(options, { ...state, search }, columns, linkIdsIn(rows, linked)) : undefined,
    [isLong, isAsked, options, state, search, columns, rows, linked],
  )
  const asksSource = question !== undefined
  const isOn = shown?.hasMore === true && (asksSource || (!isLong && (needsAll || isGrouped || isAsked)))
  const asked = question?.options ?? { ...options, pageSize: PAGE }
  const list = useSourceRows(queryClient, useAliasSource(alias), asked, { enabled: isOn })
  const error = useReadError(list.error, `RowsTable(${alias})`)

  const { loading, loadingMore, hasMore, loadMore } = list
  const isComing = isOn && !error && (loading || (!asksSource && hasMore && list.rows.length < mostHeld))
  const asksNext = isComing && !loading && !loadingMore
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that has come asks for the next.
  useEffect(() => {
    if (asksNext) loadMore()
  }, [asksNext, list.rows])

  const hasCome = isOn && !isComing && !error
  const found = list.rows as unknown as readonly Row[]
  // Until the source has answered, the table shows what it showed.
  const [last, setLast] = useState(rows)
  const isAnswering = isAsked && isOn && !error && (isComing || (asksSource && search !== state.search))
  const current = hasCome ? found : isAnswering ? last : rows
  if (!isAnswering && last !== current) setLast(current)

  /** For a file, which holds every row. */
  async function readAll({ signal, tell }: ReadProgress): Promise<readonly Row[]> {
    const all: Row[] = []
    let cursor: string | null = null
    do {
      const page: RowsPage = unwrapResult(await channel.data.list(alias, { ...asked, pageSize: PAGE }, cursor))
      signal.throwIfAborted()
      all.push(...(page.rows as unknown as readonly Row[]))
      tell(all.length, page.total ?? all.length)
      cursor = page.cursor
    } while (cursor !== null)
    return all
  }
  return {
    rows: current,
    /** The source itself searches, filters and sorts. */
    isLong,
    total: (asksSource && hasCome ? list.total : undefined) ?? shown?.total ?? rows.length,
    answeredBy: question?.isWhole && hasCome ? ('source' as const) : ('client' as const),
    isAnswering,
    hasMore: hasCome ? hasMore : (shown?.hasMore ?? false),
    isLoadingMore: isComing || (hasCome ? loadingMore : shown?.loadingMore),
    /** What the source was asked; nothing where the table had to leave out more. */
    asked: question ? (question.isWhole ? question.options : undefined) : options,
    error,
    loadMore: isOn ? (list.rows.length > 0 ? loadMore : list.refresh) : shown?.loadMore,
    readAll: isLong ? readAll : undefined,
  }
}
