import type { PendingEdits } from '@quendal/data-table/model/editing/use-pending-edits'
import { useRowLink } from '@quendal/data-table/model/live/row-link'
import { opensInWindow } from '@quendal/data-table/model/row-destination'
import type { OpeningSettings } from '@quendal/data-table/model/settings/opening-settings'
import type { TableBase } from '@quendal/data-table/model/table-base'
import { cellAround } from '@quendal/data-table/table/grid/event-place'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { isRowPress } from '@quendal/design-system/rows/row-opening'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { openWindow } from '@quendal/kit/outbound'
import { webAddressOf } from '@quendal/records/entity-refs'
import type { MouseEvent } from 'react'

type Press = MouseEvent<HTMLElement>

interface OpeningTableSettings<Row> {
  readonly settings: OpeningSettings<Row>
}

/** A table whose rows can be opened. */
interface OpeningTable<Row> extends TableBase<Row> {
  readonly edits: PendingEdits<Row>
  /** Goes to a row's page. */
  goTo(href: string): void
}

/** Goes to an address as the application does, and takes the state of the table along. */
export function useRowNavigation(): (href: string) => void {
  const { navigate } = useOrvekDataTableHost()
  const linkOf = useRowLink()
  return (href) => {
    const address = linkOf(href)
    if (navigate) navigate(address)
    // A page of ours has none of the web site's paths, and would be gone.
    else window.location.assign(webAddressOf(address))
  }
}

/** The address of the row's own page. */
export const pageOf = <Row>({ settings }: OpeningTableSettings<Row>, row: Row) =>
  safeHref(nullIfThrown(() => settings.getRowHref?.(row)) ?? undefined)

const canExpand = <Row>({ settings: { expandedRow } }: OpeningTableSettings<Row>, row: Row) =>
  expandedRow !== undefined && (expandedRow.canExpand?.(row) ?? true)

/** A press on the row leads somewhere. */
export function opensRow<Row>(table: OpeningTableSettings<Row>, row: Row): boolean {
  const { rowClick, onRowOpen } = table.settings
  if (canExpand(table, row)) return true
  if (rowClick === 'page') return onRowOpen !== undefined || pageOf(table, row) !== undefined
  return rowClick !== 'none'
}

const warned = new WeakMap<object, Set<string>>()

/** Once for each table and kind of mistake: a list of a thousand rows would else fill the console. */
function warn<Row>({ settings, open }: TableBase<Row>, kind: string, text: string) {
  const kinds = warned.get(open.store) ?? new Set()
  warned.set(open.store, kinds)
  if (kinds.has(kind)) return
  kinds.add(kind)
  const table = settings.tableId ? ` "${settings.tableId}"` : ''
  console.warn(`[OrvekDataTable${table}] ${text}`)
}

function openPage<Row>(table: OpeningTable<Row>, row: Row) {
  const href = pageOf(table, row)
  if (href) {
    table.goTo(href)
    return
  }
  const { getRowHref, onRowOpen } = table.settings
  const why = getRowHref ? 'returned nothing' : 'is not set'
  const instead = onRowOpen ? 'calling onRowOpen' : 'it does not open'
  const id = table.rows.idOf(row)
  warn(table, 'rowWithoutPage', `rowClick="page" but row "${id}" has no page (getRowHref ${why}); ${instead}.`)
  onRowOpen?.(row)
}

/** Whether the host draws something of a row in place of all its fields. */
const hasOwnBody = <Row>({ window: rowWindow, detail }: OpeningSettings<Row>) =>
  Boolean(rowWindow?.render || rowWindow?.renderView || rowWindow?.renderEdit || detail?.render)

const isUndecided = <Row>(settings: OpeningSettings<Row>) =>
  !settings.rowClick && !hasOwnBody(settings) && !settings.window?.openOnRowClick

/** Where a press on the row leads: "below" is into its own expansion, "host" to the host's function. */
type RowDestination = 'nowhere' | 'below' | 'page' | 'host' | 'link' | 'window' | 'detail'

export function rowDestination<Row>(table: OpeningTableSettings<Row>, row: Row): RowDestination {
  const { settings } = table
  const { rowClick, onRowOpen } = settings
  if (canExpand(table, row)) return 'below'
  if (rowClick === 'none') return 'nowhere'
  if (rowClick === 'page') return 'page'
  if (isUndecided(settings) && onRowOpen) return 'host'
  if (isUndecided(settings) && pageOf(table, row)) return 'link'
  return opensInWindow(settings) ? 'window' : 'detail'
}

/** Opens the row where the table opens its rows. */
export function openRow<Row>(table: OpeningTable<Row>, row: Row): void {
  const { settings, rows, open } = table
  const id = rows.idOf(row)
  switch (rowDestination(table, row)) {
    case 'nowhere':
      return
    case 'below':
      open.toggleExpanded(id)
      return
    case 'page':
      openPage(table, row)
      return
    case 'host':
      settings.onRowOpen?.(row)
      return
    case 'link': {
      const href = pageOf(table, row)
      if (href) table.goTo(href)
      return
    }
    case 'detail':
      open.setActiveId(id)
      return
    case 'window':
      if (isUndecided(settings)) {
        const missing = 'no onRowOpen, getRowHref, rowClick or window/detail body'
        warn(table, 'placeholderWindow', `row "${id}" has no destination (${missing}); opening the placeholder window.`)
      }
      open.setWindowId(id)
  }
}

function openInNewTab<Row>(table: OpeningTable<Row>, row: Row): boolean {
  const href = pageOf(table, row)
  if (href) openWindow(webAddressOf(href), '_blank', 'noopener')
  return href !== undefined
}

/** In a spreadsheet, a press selects the cell. */
const isForGrid = <Row>({ settings }: TableBase<Row>, event: Press) =>
  settings.spreadsheet === true && cellAround(event.target) !== undefined

export function pressRow<Row>(table: OpeningTable<Row>, row: Row, event: Press): void {
  if (!isRowPress(event) || isForGrid(table, event)) return
  if (event.metaKey || event.ctrlKey || event.shiftKey) openInNewTab(table, row)
  else openRow(table, row)
}

export function doublePressRow<Row>(table: OpeningTable<Row>, row: Row, event: Press): void {
  if (!table.settings.spreadsheet || (event.target instanceof Element && event.target.closest('a, button, input')))
    return
  const cell = cellAround(event.target)
  if (!cell || !table.edits.openEditor(cell, null)) openRow(table, row)
}

export function auxPressRow<Row>(table: OpeningTable<Row>, row: Row, event: Press): void {
  // A link in the row opens by itself.
  const isLink = event.target instanceof Element && event.target.closest('a[href]') !== null
  if (event.button === 1 && !isLink && openInNewTab(table, row)) event.preventDefault()
}
