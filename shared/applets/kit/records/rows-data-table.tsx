import type { ListOptions } from '@quendal/data/entity'
import { OrvekDataTable } from '@quendal/data-table/board/data-table'
import { useAutomaticAddressId } from '@quendal/data-table/model/address/use-address-id'
import { useTableUrlState } from '@quendal/data-table/model/address/use-table-url-state'
import type { GroupingSettings } from '@quendal/data-table/model/settings/grouping-settings'
import type { ViewStore } from '@quendal/data-table/model/views/use-view-list'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import type { TableDrillConfig } from '@quendal/data-table/rules/drill/drill-config'
import { type SavedView, withViewChange } from '@quendal/data-table/rules/views/saved-views'
import type { ArchiveFilterValue } from '@quendal/design-system/archive-filter'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type SyntheticEvent, useCallback, useMemo, useState } from 'react'
import type { AppletColumn } from '../../contract'
import { listFactsOf } from '../rows/list-facts'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { useKept } from '../values/use-kept'
import { isArchived, RestoreButton } from './archived'
import { isLinkColumn } from './column-types'
import { type LinkedRows, LinkedSource, linkedSourceOf, namesakesOf } from './linked-rows'
import { isLongList } from './rows-from'
import type { RowsTableProps, TableRow } from './rows-table'
import { type RowsColumn, tableColumnMaker } from './table-columns'
import { openingSettings, type RowsProps, tableSettings } from './table-settings'
import { useCellEdits } from './use-cell-edits'
import { NO_TOTALS, useColumnTotals } from './use-column-totals'
import { useSearchedRows } from './use-searched-rows'
import { rowTitleOf } from './value-text'

const ARCHIVED: ListOptions = { archived: true, pageSize: 200 }
const LANES = ['active', 'archived'] as const

const NOTHING_LINKED: LinkedRows = {}

/** The parts of the table that search, sort, filter, select and save rows. */
const TOOLS = 'thead, [data-orvek-table-toolbar]'

/** Named arrangements of the table, which the applet keeps for this person. */
function WithViews(props: RowsProps) {
  const [views, keep] = useKept<readonly SavedView[]>(`views of ${props.source}`)
  const store: ViewStore = {
    views: views ?? [],
    onChange: (_, change) => void keep((kept) => withViewChange(kept ?? [], change)),
  }
  return <Rows {...props} store={store} />
}

const Shown = (props: RowsProps) => (props.views ? <WithViews {...props} /> : <Rows {...props} />)

/** The archived rows lie apart. They are only read there, and brought back. */
function WithArchive(props: RowsTableProps) {
  const { source, rows, status, editable } = props
  const [lane, setLane] = useState<ArchiveFilterValue>('active')
  const away = useRows(source, ARCHIVED)
  const isAway = lane === 'archived'
  const counts = { active: listFactsOf(rows)?.total ?? rows.length, archived: away.total ?? away.rows.length }
  return (
    <Shown
      {...props}
      rows={isAway ? away.rows : rows}
      status={isAway ? away.status : status}
      editable={editable && !isAway}
      archived={{ source: 'source', value: lane, onValueChange: setLane, counts, options: LANES }}
    />
  )
}

export const RowsDataTable = (props: RowsTableProps) =>
  props.archive ? <WithArchive {...props} /> : <Shown {...props} />

/** The question that a drill begins with: the totals by one column, the largest share first. */
function drillBy(column: string, specs: readonly (string | RowsColumn<TableRow>)[]): TableDrillConfig {
  const show = specs.flatMap((spec) =>
    typeof spec === 'object' && spec.total && spec.total !== 'count' ? `${spec.total}_${spec.field}` : [],
  )
  return { question: { ...emptyQuestion(show.length > 0 ? show : undefined), by: [column], share: true }, chart: true }
}

/** By what the rows are grouped, as the applet has begun it and a person goes on. */
function useGrouping(groups: RowsTableProps['groups']): GroupingSettings<TableRow> {
  const [columnId, onColumnIdChange] = useState(typeof groups === 'string' ? groups : null)
  const [thenColumnIds, onThenColumnIdsChange] = useState<readonly string[]>([])
  return { columnId, onColumnIdChange, thenColumnIds, onThenColumnIdsChange }
}

/** Archived rows have their way back in a column of its own. */
function wayBack(source: string, columns: readonly AppletColumn[]): RowsColumn<TableRow> {
  const titleColumn = columns.find(({ title }) => title)
  return {
    field: '_archived_at',
    label: 'Archived',
    filter: false,
    cell: (row) =>
      isArchived(row) && <RestoreButton source={source} id={row._id} title={rowTitleOf(row, titleColumn)} />,
  }
}

/** Applets make their functions anew whenever they are drawn. The table's rows aren't drawn anew for that. */
function useOpening({ onOpen, editable = false, panel }: RowsProps) {
  const latest = useLatestRef(onOpen)
  const hasPage = onOpen !== undefined
  const isPressTaken = editable || panel !== undefined
  return useMemo(
    () => openingSettings(hasPage ? (row) => latest.current?.(row) : undefined, isPressTaken),
    [hasPage, isPressTaken, latest],
  )
}

/** What people ask of the table outlasts a reload, in the page's address. */
function Rows(props: RowsProps) {
  const { source, rows: shownRows, columns: specs, editable, drill } = props
  const { columns } = useColumns(source)
  const addressId = useAutomaticAddressId(source)
  const asked = useTableUrlState({ tableId: addressId })
  const grouping = useGrouping(props.groups)
  const isGrouped = grouping.columnId !== null || drill !== undefined
  const isLong = isLongList(listFactsOf(shownRows), isGrouped)
  const [linked, setLinked] = useState<LinkedRows>(NOTHING_LINKED)
  const noteLinked = useCallback(
    (to: string, rows: LinkedRows[string]) => setLinked((before) => ({ ...before, [to]: rows })),
    [],
  )
  const editing = useCellEdits(source, { tableId: addressId, columns, linked })
  // The choices of a filter and an exported file need all rows, and not only those that have been read.
  const [usesTools, setUsesTools] = useState(false)
  const noteTools = ({ target }: SyntheticEvent) => {
    if (target instanceof Element && target.closest(TOOLS)) setUsesTools(true)
  }
  const searched = useSearchedRows(source, shownRows, {
    state: asked.state,
    isGrouped,
    needsAll: usesTools,
    columns,
    linked,
  })
  const { rows } = searched
  const namesakes = useMemo(
    () => new Map(columns.filter(isLinkColumn).map((column) => [column.key, namesakesOf(column, linked, rows)])),
    [columns, linked, rows],
  )
  const [tableColumnsFor] = useState(() => tableColumnMaker<TableRow>())
  const valueColumns = useMemo(() => {
    const shown = specs ?? columns.map(({ key }) => key)
    const withWayBack = rows.some(isArchived) ? [...shown, wayBack(source, columns)] : shown
    return tableColumnsFor(withWayBack, columns, rows, { isEditable: editable, linked, namesakes, isLong })
  }, [tableColumnsFor, specs, columns, rows, source, editable, linked, namesakes, isLong])
  const opening = useOpening(props)
  const tableColumns = useMemo(
    () => (opening.column ? [...valueColumns, opening.column] : valueColumns),
    [valueColumns, opening],
  )
  const totals = useColumnTotals({
    source,
    specs: drill ? [] : (specs ?? []),
    columns,
    asked: searched.asked,
    isWhole: !searched.hasMore && !searched.isLoadingMore,
  })
  const drillConfig = useMemo(() => (drill ? drillBy(drill, specs ?? []) : undefined), [drill, specs])
  const needsNames = ({ key }: AppletColumn) => editable || isLong || namesakes.get(key)?.size
  const linkedSources = new Set(columns.filter(needsNames).flatMap((column) => linkedSourceOf(column) ?? []))
  return (
    <div className="contents" onPointerDownCapture={noteTools} onKeyDownCapture={noteTools}>
      {[...linkedSources].map((to) => (
        <LinkedSource key={to} source={to} onRead={noteLinked} />
      ))}
      <OrvekDataTable<TableRow>
        {...tableSettings(props, {
          addressId,
          columns: tableColumns,
          searched,
          asked,
          grouping,
          editing,
          opening,
          // A drill tells the totals of the group that is open.
          summary: drill ? NO_TOTALS : totals,
          drill: drillConfig,
        })}
      />
    </div>
  )
}
