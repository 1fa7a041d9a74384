/*
 * Draws one table block, either as a toolbar above a grid or as records in a JSON viewer, with a
 * chart below it on demand. DrawnTable makes a single model and hands it to the toolbar, the grid,
 * the data view and the block's menu rows, so a switch thrown in one of them shows in the others.
 * The chart gets its own plain copy of the rows, in an order that suits its kind.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Skeleton } from '@quendal/design-system/loaders'
import {
  AppWindowGlyph,
  BracesGlyph,
  ChartColumnGlyph,
  CopyGlyph,
  DownloadGlyph,
  PrinterGlyph,
  TableGlyph,
} from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type TableCells, tableHeaderKey } from '@quendal/rich-content/artifacts/editors'
import { JsonViewer } from '@quendal/rich-content/blocks/app-bindings/json-viewer'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { useBlockMenuRows, useOverflowMenuClaim } from '@quendal/rich-content/blocks/menu/scope'
import {
  type DelimitedTable,
  defaultChartType,
  detectTableRoles,
  isChartable,
} from '@quendal/rich-content/figures/table-chart'
import { loadTableChartPanel } from '@quendal/rich-content/late-parts'
import { useMemo } from 'react'
import { plainTable } from '../transfer/table-source'
import { TableGrid } from './table-grid'
import { TableToolbar } from './table-toolbar'
import { type ReadTableProps, type TableModel, useTableModel } from './use-table-model'

const TableChartPanel = clientLazy(loadTableChartPanel, { loading: () => <Skeleton height="9xl" /> })

/**
 * Entries whose condition fails are passed as falsy values. Window and copy need only a settled
 * table; the others also need isMenuDrawn.
 */
function useTableMenuRows(model: TableModel): void {
  const { isSettled, isMenuDrawn, openWindow, transfers, showChart, showData, table } = model
  const isAlone = isSettled && isMenuDrawn
  // isChartable looks at the table only once the answer can be used, and again only when the table
  // or that condition changes.
  const canChart = useMemo(() => isAlone && isChartable(table), [isAlone, table])
  useBlockMenuRows([
    isSettled && openWindow && { id: 'window', label: 'Window', icon: AppWindowGlyph, run: openWindow },
    isSettled && {
      id: 'copy',
      label: 'Copy block',
      icon: CopyGlyph,
      run: () => void transfers.copy('markdown', 'Markdown'),
    },
    isAlone && {
      id: 'download',
      label: 'Download CSV',
      icon: DownloadGlyph,
      run: () => void transfers.download('csv'),
    },
    isAlone && { id: 'print', label: 'Print', icon: PrinterGlyph, run: () => void transfers.print() },
    canChart && {
      id: 'chart',
      label: showChart ? 'Hide chart' : 'Chart this',
      icon: ChartColumnGlyph,
      run: model.toggleChart,
    },
    isAlone && {
      id: 'data',
      label: showData ? 'Show table' : 'Show as data',
      icon: BracesGlyph,
      run: model.toggleData,
    },
  ])
}

/** A table that people search, sort, edit, chart and take along. */
export function TableArtifactView(props: ReadTableProps) {
  return (
    <KindFullScreen title={props.saveAsTable?.title ?? 'Table'}>
      <DrawnTable {...props} />
    </KindFullScreen>
  )
}

/** The table as it is sorted. Time runs on in its own order, unless that is what the table is sorted by. */
function chartedTable(table: TableCells, sorted: TableCells, sortedBy: number | undefined): DelimitedTable {
  // A chart draws no markdown: its names would stand there with their marks.
  const plain = plainTable(sorted)
  const roles = detectTableRoles(plain)
  // Say dates stand in column 0 and the table is sorted by column 2: a line would jump back and
  // forth in time, so the unsorted rows are drawn. Sorted by column 0, the sorted rows stay.
  // Without roles, or for another chart type, the sorted rows are used too.
  const isOverTime = roles !== null && defaultChartType(plain, roles) === 'line'
  return isOverTime && sortedBy !== roles.categoryCol ? plainTable(table) : plain
}

function DrawnTable(props: ReadTableProps) {
  const model = useTableModel(props)
  const { place, sizeRef, showData, showChart, isStreamActive, toggleChart, hasBlockRows, editor } = model
  const { table, sorted, view } = model
  useTableMenuRows(model)
  // In edit mode TableEditToolbar takes the place of the usual tools, and in the data view no
  // toolbar is drawn, so the claim is dropped in both.
  useOverflowMenuClaim(hasBlockRows && !editor.isEditing && !showData)
  // While the answer streams nothing is charted, but showChart keeps its value, so the chart
  // appears when the stream ends.
  const isCharted = showChart && !isStreamActive
  const sortedBy = view.sort?.column
  const charted = useMemo(
    () => (isCharted ? chartedTable(table, sorted, sortedBy) : undefined),
    [isCharted, table, sorted, sortedBy],
  )
  return (
    <div ref={useMergedRefs(place, sizeRef)} className={cn('my-3 min-w-0', props.className)}>
      {showData ? (
        <RowsAsData model={model} />
      ) : (
        <>
          <TableToolbar model={model} content={props.content} />
          <TableGrid model={model} />
        </>
      )}
      {charted && <TableChartPanel table={charted} onClose={toggleChart} />}
    </div>
  )
}

function RowsAsData({ model: { table, toggleData } }: { model: TableModel }) {
  const records = useMemo(() => {
    const keys = table.headers.map(tableHeaderKey)
    // Cells are matched to headers by place. With three headers, a row of two cells gets '' for
    // the third, and cells beyond the last header are left out.
    return table.rows.map((cells) => Object.fromEntries(keys.map((key, index) => [key, cells[index] ?? ''])))
  }, [table])
  return (
    <>
      <Button icon={<TableGlyph />} data-table-data="" className="mb-1.5" onClick={toggleData}>
        View Table
      </Button>
      <JsonViewer value={records} label="Normalized data" readOnly />
    </>
  )
}
