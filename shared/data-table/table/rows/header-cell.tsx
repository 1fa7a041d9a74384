import { useTable } from '@quendal/data-table/model/table-model'
import type { SortDirection, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { columnCurrency, columnId, columnLabel, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { columnFilterSetup, SAMPLED_ROWS } from '@quendal/data-table/rules/filters/filter-kind'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { ColumnHeader } from '@quendal/data-table/table/header/column-header'
import { cellWidthStyle } from '@quendal/data-table/table/layout/column-width-style'
import { HeaderDropTarget } from '@quendal/data-table/table/layout/drag/header-drop-target'
import { ColumnResizeHandle } from '@quendal/data-table/table/layout/resize/column-resize-handle'
import { cn } from '@quendal/design-system/cn'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { ownValue } from '@quendal/kit/own-value'
import { type RefObject, useMemo, useState } from 'react'
import { frozenCell, isNarrowColumn } from './column-look'
import { useRowBasis } from './row-basis'
import type { ColumnValuesStore } from './use-column-values'

const SORTED = { asc: 'ascending', desc: 'descending' } as const

interface SortPlace {
  readonly direction: SortDirection | undefined
  /** Among several sorts, the first is 1. */
  readonly rank: number | undefined
}

/** How the column takes part in the table's sorts. */
function useSortPlace(id: string): SortPlace {
  const { query, settings } = useTable()
  const { sort } = query.state
  const { then = [] } = settings.multiSort ?? {}
  const at = then.findIndex((further) => further.id === id)
  if (at !== -1) return { direction: then[at]?.direction, rank: at + 2 }
  return {
    direction: sort?.id === id ? sort.direction : undefined,
    rank: sort?.id === id && then.length > 0 ? 1 : undefined,
  }
}

interface HeaderCellProps {
  column: TableColumn<unknown>
  /** Among the drawn columns. */
  place: number
  tableRef: RefObject<HTMLTableElement | null>
  values: ColumnValuesStore
}

/** The head of one column: it sorts, filters, moves and resizes. */
export function HeaderCell({ column, place, tableRef, values }: HeaderCellProps) {
  const { settings, columns, query, rows } = useTable<unknown>()
  const { MenuIcon } = useOrvekDataTableHost()
  const { frozenCount } = useRowBasis()
  const { resizableColumns = true, reorderableColumns = true, headerFilters = {}, multiSort, facets } = settings
  const id = columnId(column)
  const label = columnLabel(column, id)
  const canMove = reorderableColumns && column.reorderable !== false
  const canSort = column.sortable !== false && !column.customActions

  const sorted = useSortPlace(id)
  const { sort } = query.state
  const sortBy = (direction: SortDirection) => query.change({ sort: { id, direction } })
  const isFromSource = query.answeredBy === 'source'
  const hasRows = rows.loaded.length > 0
  // The first rows say how a column is filtered. All of them are read for its choices, and only once somebody looks.
  const [openings, setOpenings] = useState(0)
  // What a column is filtered by doesn't change under the hand that filters it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above.
  const setup = useMemo(() => {
    const read = openings > 0 ? rows.loaded : rows.loaded.slice(0, SAMPLED_ROWS)
    return column.customActions ? {} : columnFilterSetup(column, read, { definitionOnly: isFromSource })
  }, [column, hasRows, isFromSource, openings])
  const known = values.known.get(id)
  const offersValues = setup.kind !== undefined && facets?.enabled !== false && !column.filterOptions?.length
  return (
    <th
      scope="col"
      data-orvek-table-column-id={id}
      data-orvek-header-column-id={id}
      data-align={columnAlign(column)}
      data-narrow={isNarrowColumn(column) ? '' : undefined}
      data-orvek-table-pinned-actions={column.customActions && place === columns.shown.length - 1 ? '' : undefined}
      aria-sort={sorted.direction && SORTED[sorted.direction]}
      className={cn('sm:w-(--orvek-col-w)', column.headerClassName)}
      {...frozenCell(place, frozenCount, cellWidthStyle(id))}
    >
      <ColumnHeader
        label={column.header ?? label}
        labelText={label}
        labelLines={settings.headerWrap === 'two-lines' ? 2 : 1}
        align={columnAlign(column)}
        compact={isNarrowColumn(column)}
        marker={columnMarker(column)}
        helpText={column.helpText}
        sortable={canSort}
        sortRefusal={canSort ? undefined : column.sortRefusal}
        sortScope={sorted.direction && !rows.isPending ? rows.coverage.notice || undefined : undefined}
        isSorted={sorted.direction !== undefined}
        sortDirection={sorted.direction ?? sort?.direction ?? column.defaultSortDirection ?? 'asc'}
        sortRank={sorted.rank}
        labelSorts
        onHeaderSortClick={({ shiftKey }) => {
          if (shiftKey && multiSort) multiSort.shiftSort(id)
          else if (sorted.direction) sortBy(sort?.direction === 'asc' ? 'desc' : 'asc')
          else sortBy(column.defaultSortDirection ?? 'asc')
        }}
        onSortAsc={() => sortBy('asc')}
        onSortDesc={() => sortBy('desc')}
        onClearSort={() => query.change({ sort: null })}
        filterKind={setup.kind}
        filterValue={ownValue(query.state.columnFilters, id) ?? undefined}
        onFilterChange={(filter) =>
          query.change({ columnFilters: { ...query.state.columnFilters, [id]: filter }, page: 1 })
        }
        selectOptions={setup.options}
        selectSingle={column.filterSingle}
        selectAllowCustom={column.filterAllowCustom}
        filterValueClass={column.filterValueClass}
        filterValueLabel={column.format && ((value) => formatCellValue(column, value)?.text ?? String(value))}
        filterUnit={columnCurrency(column)}
        filterApplyLabel={headerFilters.applyLabel}
        filterShowCancel={headerFilters.showCancel}
        filterFooterHint={headerFilters.footerHint}
        allowNullModes={headerFilters.allowNullModes}
        allowNegation={headerFilters.allowNegation ?? !isFromSource}
        rowNoun={settings.grouping?.rowNoun}
        {...(offersValues && {
          facets: known?.data ?? undefined,
          facetsLoading: known?.loading,
          facetsError: known?.error,
        })}
        onFilterOpen={() => {
          setOpenings(openings + 1)
          if (offersValues) values.load(id)
        }}
        reorderColumn={canMove ? { id, label } : undefined}
        menuItems={column.headerMenu}
        MenuIcon={MenuIcon}
      />
      <HeaderDropTarget columnId={id} disabled={!canMove} />
      {resizableColumns && column.resizable !== false && (
        <ColumnResizeHandle
          columnId={id}
          label={label}
          tableRef={tableRef}
          minWidth={column.minWidth ?? (columnMarker(column) ? 40 : undefined)}
          maxWidth={column.maxWidth}
          onResizeCommit={columns.setWidth}
          onResizeReset={(reset) => columns.setWidth(reset, undefined)}
        />
      )}
    </th>
  )
}
