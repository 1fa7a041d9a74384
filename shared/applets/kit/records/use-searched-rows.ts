import type { ListOptions, RowsPage } from '@quendal/data/entity'
import { unwrapResult } from '@quendal/data/query'
import type { ReadProgress } from '@quendal/design-system/copy-buttons'
import { stableJson } from '@quendal/kit/stable-json'
import { useSourceRows } from '@quendal/records/data-port'
import { useEffect, useMemo, useState } from 'react'
import type { AppletColumn, AppletError } from '../../contract'
import { useFrame } from '../frame/context'
import { listFactsOf } from '../rows/list-facts'
import { useReadError } from '../rows/read-state'
import { useAliasSource } from '../rows/use-rows'
import { type LinkedRows, linkTargetsOf } from './linked-rows'
import { asksAnything, isLongList, rowsFrom, type WantedRows } from './rows-from'
import type { KnownLinks } from './source-question'
import { usePaused } from './use-paused'
import { labelledLinksOf, type RowValues } from './value-text'

/** The largest page that sources give. */
const PAGE = 500

const NO_OPTIONS: ListOptions = {}

export interface SearchedRows<Row> {
  readonly rows: readonly Row[]
  readonly total: number
  readonly answeredBy: 'source' | 'client'
  /** The answer is on its way. Until it has come, these are the rows that were shown before. */
  readonly isAnswering: boolean
  readonly hasMore: boolean
  readonly isLoadingMore: boolean
  /** What the source was asked; nothing where the table had to leave out more. */
  readonly asked: ListOptions | undefined
  /** What the source's search has passed over, since it is stored otherwise. */
  readonly omission: string | undefined
  readonly error: AppletError | null
  loadMore?(): unknown
  /**
   * For a file, which holds every row. Absent where the table has all that can be had, and while the source is still asked what
   * matches.
   */
  readAll?(progress: ReadProgress): Promise<readonly Row[]>
}

interface Shown<Row> {
  readonly rows: readonly Row[]
  readonly isAnswering: boolean
  /** Of which list they are all that was asked for; nothing while they are only its first. */
  readonly listed: string | undefined
}

/** Links are chosen and searched by the names that the rows at hand, or those they lead to, give them. */
const linksIn =
  (rows: readonly RowValues[], linked: LinkedRows): KnownLinks =>
  (column) => [...linkTargetsOf(column, linked).all, ...rows.flatMap((row) => labelledLinksOf(row[column.key]))]

interface Wanted extends WantedRows {
  readonly columns: readonly AppletColumn[]
  readonly linked: LinkedRows
}

/** Reads the rows that a table is to show, wherever they come from. */
export function useSearchedRows<Row extends RowValues>(
  alias: string,
  rows: readonly Row[],
  { state, isGrouped, needsAll, columns, linked }: Wanted,
): SearchedRows<Row> {
  const { queryClient, channel } = useFrame()
  const shown = listFactsOf(rows)
  const isLong = isLongList(shown, isGrouped)
  const pausedSearch = usePaused(isLong ? state.search : '')
  const search = isLong && state.search !== '' ? pausedSearch : state.search
  const origin = useMemo(
    () => rowsFrom(shown, { state: { ...state, search }, isGrouped, needsAll }, columns, linksIn(rows, linked)),
    [shown, state, search, isGrouped, needsAll, columns, rows, linked],
  )
  const { options = NO_OPTIONS } = shown ?? {}
  const question = origin.from === 'source' ? origin.question : undefined
  const isRead = origin.from !== 'applet'
  const source = useAliasSource(alias)
  const asWritten = question?.options ?? { ...options, pageSize: PAGE }
  const written = useSourceRows(queryClient, source, asWritten, { enabled: isRead })
  const hasNone = isRead && !written.loading && !written.error && written.rows.length === 0
  const missed = hasNone ? question?.missed : undefined
  const asStored = useSourceRows(queryClient, source, missed?.options ?? asWritten, { enabled: missed !== undefined })
  const [asked, list] = missed ? [missed.options, asStored] : [asWritten, written]
  const error = useReadError(list.error, `RowsTable(${alias})`)

  const { loading, loadingMore, hasMore, loadMore } = list
  const isPartial = origin.from === 'whole list' && hasMore && list.rows.length < origin.upTo
  const arrival = !isRead || error ? 'none' : loading || isPartial ? 'coming' : 'here'
  const asksNext = arrival === 'coming' && !loading && !loadingMore
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that has come asks for the next.
  useEffect(() => {
    if (asksNext) loadMore()
  }, [asksNext, list.rows])

  const isTyping = search !== state.search
  const isAsking = isTyping || (arrival === 'coming' && asksAnything(state))
  const found = arrival === 'here' ? (list.rows as unknown as readonly Row[]) : rows
  const listed = stableJson([alias, options])
  const [last, setLast] = useState<Shown<Row>>({ rows, isAnswering: false, listed })
  // Where the applet lists another customer's orders by now, those of the former one are no answer.
  const isAnswering = isAsking && last.listed === listed
  const current = isAnswering ? last.rows : found
  const next = { rows: current, isAnswering, listed: isAsking && !isAnswering ? undefined : listed }
  if (last.rows !== current || last.isAnswering !== isAnswering || last.listed !== next.listed) {
    setLast(next)
  }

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
  const total = shown?.total ?? rows.length
  return {
    rows: current,
    isAnswering,
    asked: question ? (question.isWhole ? asked : undefined) : options,
    omission: missed ? undefined : question?.missed?.omission,
    error,
    loadMore: isRead ? (list.rows.length > 0 ? loadMore : list.refresh) : shown?.loadMore,
    readAll: (isLong ? isAnswering : arrival === 'here' || error) ? undefined : readAll,
    ...(arrival === 'here'
      ? {
          total: list.total ?? total,
          answeredBy: question?.isWhole ? 'source' : 'client',
          hasMore,
          isLoadingMore: loadingMore,
        }
      : {
          total,
          answeredBy: 'client',
          hasMore: shown?.hasMore ?? false,
          isLoadingMore: arrival === 'coming' || shown?.loadingMore === true,
        }),
  }
}
