import { useMirrorStore } from '@quendal/data-table/model/live/stores'
import { isDetailOn } from '@quendal/data-table/model/row-destination'
import type { OpeningSettings } from '@quendal/data-table/model/settings/opening-settings'
import type { ActionsLayout, OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableModel } from '@quendal/data-table/model/table-model'
import { type TableCopy, useTableCopy } from '@quendal/data-table/model/use-table-copy'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { pageOf, rowDestination } from '@quendal/data-table/table/rows/open-row'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { RowAction } from '@quendal/design-system/table-contexts'
import type { Store } from '@quendal/kit/listeners'
import { useMemo } from 'react'

/** Where the table itself shows a row: the "Details" of a row hold only the columns that found no room. */
export type TableDoor = 'detail' | 'window' | 'folded'

/** What each row of a table offers, beside its values. */
export interface RowOffers<Row> {
  readonly rowActions: OrvekDataTableProps<Row>['rowActions']
  readonly copy: TableCopy<Row> | undefined
  readonly copyPlacement: 'menu' | 'inline'
  readonly layout: ActionsLayout
  /** The actions whose places every row keeps, also where it lacks them. */
  slots(): readonly RowAction[] | undefined
  /** The column of the host's own buttons that takes in what the table offers. */
  readonly hostColumnId: string | undefined
  readonly copyColumnId: string | undefined
  pageOf(row: Row): string | undefined
  doorOf(row: Row): TableDoor | undefined
  /** Of the handle that moves the row in the tree of rows. */
  moveOf(row: Row): { readonly label: string; readonly isOff: boolean }
}

const NO_LAYOUT: ActionsLayout = {}

/** Rows mostly offer the same; the first ones tell of all. */
const SAMPLED_ROWS = 20

/** The door that the table draws for the row; nothing where a press leads elsewhere, and nothing is folded. */
function tableDoor<Row>(settings: OpeningSettings<Row>, row: Row, hasFolded: boolean): TableDoor | undefined {
  const destination = rowDestination({ settings }, row)
  if (destination === 'window' || (destination === 'detail' && isDetailOn(settings))) return destination
  return hasFolded ? 'folded' : undefined
}

/**
 * For the end of each row. It lies in a store, since hosts make their functions anew at every draw, and then only these
 * ends are drawn anew.
 */
export function useRowOffers<Row>(table: TableModel<Row>): Store<RowOffers<Row>> {
  const { settings, columns, rows, handlers, query } = table
  const { rowActions, rowCopyPlacement = 'inline', actionsLayout = NO_LAYOUT } = settings
  const { rowClick, onRowOpen, getRowHref, window: rowWindow, detail, expandedRow } = settings
  // What stands in an opened row is of no concern here, and mostly drawn by another function each time.
  const { canExpand } = expandedRow ?? {}
  const canOpenOut = expandedRow !== undefined
  // The whole settings are made anew whenever the address changes.
  const opening = useMemo(() => {
    const openedOut = canOpenOut ? { canExpand, render: () => null } : undefined
    return { rowClick, onRowOpen, getRowHref, window: rowWindow, detail, expandedRow: openedOut }
  }, [rowClick, onRowOpen, getRowHref, rowWindow, detail, canOpenOut, canExpand])
  const copy = useTableCopy(table)
  const hasFolded = columns.folded.some((id) => !columns.kept.has(id))
  const hostColumn = columns.shown.findLast((column) => column.customActions)
  const ownColumnId = hostColumn && columnId(hostColumn)
  const { hierarchy } = settings
  // In another order than their own, rows have no place to be moved to.
  const isReordered = query.isFiltered || query.state.sort !== null || rows.tree === undefined
  const latestPage = useLatestRef(rows.page)
  const slots = useMemo(() => {
    const { slots: wanted } = actionsLayout
    let known: readonly RowAction[] | undefined
    return () => {
      if (!wanted || !rowActions) return undefined
      known ??= latestPage.current
        .slice(0, SAMPLED_ROWS)
        .flatMap((row) => rowActions(row, handlers.current.buildRecordControls(row)))
      return wanted.flatMap((id) => known?.find((action) => action.id === id) ?? [])
    }
  }, [actionsLayout, rowActions, latestPage, handlers])
  const offers = useMemo(
    (): RowOffers<Row> => ({
      rowActions,
      copy,
      copyPlacement: rowCopyPlacement,
      layout: actionsLayout,
      slots,
      hostColumnId: actionsLayout.hostColumnId ?? ownColumnId,
      copyColumnId: actionsLayout.copyColumnId ?? ownColumnId,
      pageOf: (row) => pageOf({ settings: opening }, row),
      doorOf: (row) => tableDoor(opening, row, hasFolded),
      moveOf: (row) => ({
        label: hierarchy?.itemLabel?.(row) || 'row',
        isOff: isReordered || hierarchy?.canReparent?.(row) === false,
      }),
    }),
    [opening, rowActions, copy, rowCopyPlacement, actionsLayout, slots, ownColumnId, hasFolded, hierarchy, isReordered],
  )
  return useMirrorStore(offers)
}
