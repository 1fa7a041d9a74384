/*
 * Rewrites a table's settings so that its rows are drawn as list items at every width. The host's
 * own `mobileCards` win over the renderer built here, while settings such as `selection` and
 * `summary` are overwritten whatever the host gave.
 */
import { TableListItem } from '@quendal/data-table/around/records/list-item'
import type { RowCardRenderer } from '@quendal/data-table/model/settings/look-settings'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { rowSubtitle, rowTitle } from '@quendal/data-table/rules/columns/row-words'

function listItemRenderer<Row>(settings: OrvekDataTableProps<Row>): RowCardRenderer<Row> {
  const { listItem, window: rowWindow, columns, getRowHref, getRowId, activeRowId } = settings
  // A title that comes out null or undefined falls through to the next source. A `subtitle`
  // function is final: if it returns nothing, the columns aren't asked for one.
  return (row, _index, { open }) => (
    <TableListItem
      title={listItem?.title?.(row) ?? rowWindow?.title?.(row) ?? rowTitle(row, columns)}
      subtitle={listItem?.subtitle ? listItem.subtitle(row) : rowSubtitle(row, columns)}
      href={getRowHref?.(row)}
      active={activeRowId != null && getRowId(row) === activeRowId}
      onOpen={open}
    />
  )
}

/** The settings of a table that is drawn as a list of one column. */
export function listSettings<Row>(settings: OrvekDataTableProps<Row>): OrvekDataTableProps<Row> {
  const { columns, toolbar, focusRowId, activeRowId } = settings
  const { title: _title, titleCount: _count, ...tools } = toolbar ?? {}
  return {
    ...settings,
    summary: undefined,
    viewTabsStore: undefined,
    columns: columns.map(({ kpi: _kpi, ...column }) => column),
    selection: false,
    focusRowId: focusRowId ?? activeRowId,
    mobileCards: settings.mobileCards ?? listItemRenderer(settings),
    mobileCardsBreakpoint: 'always',
    cardsLayout: 'list',
    toolbar: { ...tools, columns: false },
  }
}
