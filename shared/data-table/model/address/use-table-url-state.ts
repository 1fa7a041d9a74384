import {
  type HistoryMode,
  isInHistoryStep,
  pageParams,
  writeAddressParams,
} from '@quendal/data-table/rules/address/page-address'
import type { TableQueryState, TableSort } from '@quendal/data-table/rules/address/query-state'
import {
  isTextChange,
  readTableState,
  stateQueryOf,
  tableStateParams,
  withChange,
} from '@quendal/data-table/rules/address/table-state'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useAddressParams } from './use-address-params'
import { type HeldParams, useHeldParams } from './use-held-params'

/** "session" adds one history entry for each burst of typing. */
export type TextHistory = HistoryMode | 'session'

export interface TableUrlStateOptions {
  /** The table's id in the address. */
  readonly tableId: string
  readonly defaultSort?: Partial<TableSort> | null
  readonly defaultPageSize?: number
  readonly searchDebounceMs?: number
  readonly history?: HistoryMode
  readonly textHistory?: TextHistory
  /** Keeps the state in memory, not in the address. */
  readonly held?: boolean
  readonly heldState?: HeldParams
  /** Of a held state. */
  readonly initialSearch?: string
  /** Of a held state. */
  onSearchChange?(search: string): void
}

export interface StateChangeOptions {
  /**
   * A change that fills a box or follows scrolling replaces the history entry. Otherwise Back would only undo such
   * changes, one by one.
   */
  readonly history?: HistoryMode
}

export interface TableUrlState {
  readonly state: TableQueryState
  /** What to ask for: while a person types, the search before, from its first page. */
  readonly queryState: TableQueryState
  /** Takes a whole state, and writes what differs from the one last drawn. */
  onStateChange(state: TableQueryState, options?: StateChangeOptions): void
  reset(): void
}

const BURST_MS = 750

/** The text once it has rested for that long, and a way to settle it at once. */
function useSettled(text: string, restMs: number) {
  const [settled, setSettled] = useState(text)
  useEffect(() => {
    if (text === settled) return
    const timer = setTimeout(setSettled, restMs, text)
    return () => clearTimeout(timer)
  }, [text, settled, restMs])
  return [settled, setSettled] as const
}

/** What a person asks of a table, kept in the page's address. */
export function useTableUrlState(options: TableUrlStateOptions): TableUrlState {
  const { tableId, defaultSort, defaultPageSize = 25, searchDebounceMs = 300 } = options
  const { id: sortId, direction } = defaultSort ?? {}
  const defaults = useMemo(
    () => ({ pageSize: defaultPageSize, sort: sortId && direction ? { id: sortId, direction } : null }),
    [defaultPageSize, sortId, direction],
  )

  const address = useAddressParams()
  const held = useHeldParams(tableId, options)
  const params = held?.params ?? address
  // Much else stands there, and the rows needn't be asked for anew because of it.
  const own = stateQueryOf(params, tableId)
  const state = useMemo(() => readTableState(new URLSearchParams(own), tableId, defaults), [own, tableId, defaults])
  const [settled, setSettled] = useSettled(state.search, searchDebounceMs)
  const queryState = useMemo(
    () => (state.search === settled ? state : { ...state, search: settled, page: 1 }),
    [state, settled],
  )

  const lastTyped = useRef(Number.NEGATIVE_INFINITY)
  useEffect(() => {
    // What is typed after a way back is a burst of its own, or it would replace the entry that was found again.
    const forget = () => {
      lastTyped.current = Number.NEGATIVE_INFINITY
    }
    window.addEventListener('popstate', forget)
    return () => window.removeEventListener('popstate', forget)
  }, [])

  const historyOf = (next: TableQueryState): HistoryMode => {
    const { history = 'push', textHistory = 'session' } = options
    if (isInHistoryStep() || !isTextChange(state, next)) return history
    if (textHistory !== 'session') return textHistory
    const now = performance.now()
    const isInBurst = now - lastTyped.current < BURST_MS
    lastTyped.current = now
    return isInBurst ? 'replace' : history
  }

  const write = (change: (now: TableQueryState) => TableQueryState, mode: HistoryMode) => {
    const before = held ? held.now() : pageParams()
    const updates = tableStateParams(change(readTableState(before, tableId, defaults)), tableId, defaults)
    if (held) held.write(updates)
    else writeAddressParams(updates, mode)
  }

  const latest = useLatestRef({
    change(next: TableQueryState, mode?: HistoryMode) {
      write((now) => withChange(now, state, next), mode ?? historyOf(next))
    },
    reset() {
      setSettled('')
      write(() => readTableState(new URLSearchParams(), tableId, defaults), options.history ?? 'push')
    },
  })
  const onStateChange = useCallback<TableUrlState['onStateChange']>(
    (next, { history } = {}) => latest.current.change(next, history),
    [latest],
  )
  const reset = useCallback(() => latest.current.reset(), [latest])
  return { state, queryState, onStateChange, reset }
}
