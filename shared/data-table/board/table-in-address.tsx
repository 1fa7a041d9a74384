/*
 * Keeps a table's query state, its open rows and, if asked, its ticked rows in the page's address,
 * and hands `TableBoard` settings that read and write there. What the address keeps replaces the
 * host's values, while the host's callbacks for rows and selection are still called. The host's
 * initial search and filters fill in until an effect has written them to the address. Row links
 * get the table's state through a context.
 */
import { useExplicitAddressId } from '@quendal/data-table/model/address/use-address-id'
import {
  ID_LIST_PARAM,
  TEXT_PARAM,
  useAddressParam,
  useAddressParams,
} from '@quendal/data-table/model/address/use-address-params'
import { useTableUrlState } from '@quendal/data-table/model/address/use-table-url-state'
import { RowLinkProvider } from '@quendal/data-table/model/live/row-link'
import type { AddressSettings } from '@quendal/data-table/model/settings/address-settings'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { tableKey } from '@quendal/data-table/rules/address/address-ids'
import { carryTableState } from '@quendal/data-table/rules/address/carry-table-state'
import { pageParams, writeAddressParams } from '@quendal/data-table/rules/address/page-address'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { TableBoard, type TableBoardProps } from './table-board'

const isEmpty = (record: object) => Object.keys(record).length === 0

/** What the host begins with, until the address holds it. What the address says already wins. */
function useSeeds<Row>(id: string, { initialSearch = '', initialColumnFilters = {} }: OrvekDataTableProps<Row>) {
  // Starts false without seeds, so such a table writes none to the address when it begins.
  const [isPending, setIsPending] = useState(initialSearch !== '' || !isEmpty(initialColumnFilters))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a table begins once.
  useEffect(() => {
    if (!isPending) return
    const now = pageParams()
    const seeds = { q: initialSearch, f: isEmpty(initialColumnFilters) ? '' : JSON.stringify(initialColumnFilters) }
    // Only keys absent from the address are written. With `f` there and `q` not, the initial
    // search goes in and the initial filters don't.
    const missing = Object.entries(seeds)
      .map(([name, text]) => [tableKey(id, name), text] as const)
      .filter(([key]) => !now.has(key))
    writeAddressParams(Object.fromEntries(missing), 'replace')
    // From here on the address alone counts. Otherwise a search that somebody cleared would be
    // filled in again.
    setIsPending(false)
  }, [])
  return useCallback(
    (state: TableQueryState): TableQueryState =>
      isPending
        ? {
            ...state,
            search: state.search || initialSearch,
            columnFilters: isEmpty(state.columnFilters) ? initialColumnFilters : state.columnFilters,
          }
        : state,
    [isPending, initialSearch, initialColumnFilters],
  )
}

/** One key for an id that is open; the host's own value where the address has no part in it. */
function useOpenId(
  key: string,
  isKept: boolean,
  history: AddressSettings['history'],
  own: string | null | undefined,
  tell: ((id: string | null) => void) | undefined,
) {
  const [id, write] = useAddressParam(key, TEXT_PARAM)
  // The host is told also where the address keeps the id. Where it doesn't, telling the host is
  // all that happens.
  const change = (next: string | null) => {
    if (isKept) write(next ?? '', { history })
    tell?.(next)
  }
  // An empty text in the address means that nothing is open, and the table gets null for it.
  return [isKept ? id || null : own, change] as const
}

/**
 * A hook can't be called on a condition, so this one sits in a component that is drawn only where
 * `isAutomatic` is false.
 */
function HoldId({ id }: { id: string }) {
  useExplicitAddressId(id)
  return null
}

interface TableInAddressProps<Row> extends TableBoardProps<Row> {
  address: AddressSettings
  isAutomatic: boolean
}

/** A table whose view lives in the page's address. */
export function TableInAddress<Row>({ address, isAutomatic, settings, ...board }: TableInAddressProps<Row>) {
  const { id, history, textHistory, defaultSort = settings.defaultSort } = address
  // The host's query is replaced below, so one that the host controls itself is refused here. No
  // query at all and the mode 'local' both pass.
  if (settings.query && settings.query.mode !== 'local') {
    throw new Error(
      `OrvekDataTable "${id}" cannot combine urlState with controlled query mode. Use useTableUrlState({ tableId: "${id}" }) in the remote query owner.`,
    )
  }
  const url = useTableUrlState({ tableId: id, defaultSort, defaultPageSize: settings.pageSize, history, textHistory })
  const withSeeds = useSeeds(id, settings)
  const state = useMemo(() => withSeeds(url.state), [withSeeds, url.state])
  const { onStateChange } = url
  const query = useMemo(() => ({ mode: 'controlled-local' as const, state, onStateChange }), [state, onStateChange])

  const { selectedId, onSelectedIdChange, windowRowId, onWindowRowIdChange } = settings
  const keyOf = (name: string) => tableKey(id, name)
  // Leaving out `selectedRow` or `windowRow` keeps the id in the address; only false hands it back
  // to the host. `selection` further down works the other way and needs an explicit true.
  const [activeRow, setActiveRow] = useOpenId(
    keyOf('row'),
    address.selectedRow !== false,
    history,
    selectedId,
    onSelectedIdChange,
  )
  const [windowRow, setWindowRow] = useOpenId(
    keyOf('window'),
    address.windowRow !== false,
    history,
    windowRowId,
    onWindowRowIdChange,
  )
  const [selectedIds, setSelectedIds] = useAddressParam(keyOf('selection'), ID_LIST_PARAM)
  const selection = address.selection === true && settings.selection
  const params = useAddressParams()
  const linkOf = useCallback((href: string) => carryTableState(href, params, id), [params, id])

  const inner: OrvekDataTableProps<Row> = {
    ...settings,
    query,
    selectedId: activeRow,
    onSelectedIdChange: setActiveRow,
    windowRowId: windowRow,
    onWindowRowIdChange: setWindowRow,
    ...(selection && {
      selection: {
        ...selection,
        selectedIds,
        // The address is written first and the host told after. Which rows are ticked is read from
        // the address, not from the host's `selectedIds`.
        onSelectedIdsChange(ids: readonly string[]) {
          setSelectedIds(ids, { history })
          selection.onSelectedIdsChange(ids)
        },
      },
    }),
  }
  return (
    <RowLinkProvider value={linkOf}>
      {!isAutomatic && <HoldId id={id} />}
      <TableBoard {...board} settings={inner} addressId={id} />
    </RowLinkProvider>
  )
}
