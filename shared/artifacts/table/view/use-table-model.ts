import { useKeptFocus } from '@quendal/design-system/kept-focus'
import { useElementSize } from '@quendal/kit/page-hooks'
import { tableDirection } from '@quendal/kit/text-direction'
import { useOpenTableViewerWindow } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useIsAuthenticated } from '@quendal/rich-content/blocks/app-bindings/people'
import { useBlockMenuDrawn } from '@quendal/rich-content/blocks/menu/contexts'
import { useCanvasFit } from '@quendal/rich-content/canvas'
import { useIsStreaming } from '@quendal/rich-content/contexts/message-state'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useMemo, useState } from 'react'
import { columnWeights, measureColumns } from '../columns/column-measure'
import { useColumnWidths } from '../columns/use-column-widths'
import { cellsOf } from '../editing/edited-table'
import { useTableEditing } from '../editing/use-table-editing'
import type { ReadTable } from '../read/table-reader'
import { useTableView } from '../rows/use-table-view'
import { sortedTable, withoutColumns } from '../rows/visible-rows'
import { headingAbove, tableMarkdown } from '../transfer/table-source'
import { useTableTransfers } from '../transfer/use-table-transfers'
import { type SaveAsTableOptions, useTurnIntoTable } from '../transfer/use-turn-into-table'
import { alignedIn, columnLabel, type ShownColumn } from './columns'

const COMPACT_BELOW_PX = 480
const NONE: ReadonlySet<number> = new Set()

export interface TableViewProps {
  /** The table's text. */
  content: string
  isStreamActive?: boolean
  /** All of it has arrived, though the answer goes on. */
  isComplete?: boolean
  className?: string
  /** In pixels at the usual text size. */
  fontSize?: number
  onContentChange?: (content: string) => void
  /** Told of the table as it is whenever editing moves on or ends. */
  onSave?: (table: { readonly headers: readonly string[]; readonly rows: readonly (readonly string[])[] }) => void
  saveAsTable?: SaveAsTableOptions
  /** It has a window of its own. */
  expanded?: boolean
}

export interface ReadTableProps extends TableViewProps {
  parsedTable: ReadTable
  /** How many rows are whole. */
  drawnRows: number
}

const NO_OPTIONS: SaveAsTableOptions = {}

/** Only the rows that are near are drawn, but each of them with all of its cells. */
const MOST_COLUMNS = 100

/** Hidden until the person wants to see all. */
const columnsBeyond = (count: number): ReadonlySet<number> =>
  count <= MOST_COLUMNS
    ? NONE
    : new Set(Array.from({ length: count - MOST_COLUMNS }, (_, index) => MOST_COLUMNS + index))

/** What leads to the rows as data, and back. In a narrow table that is in its menu. */
const DATA_SWITCH = '[data-table-data], [data-table-more]'

export function useTableModel(props: ReadTableProps) {
  const { content, parsedTable, drawnRows, isStreamActive = false, isComplete = false, fontSize = 13 } = props
  const { onContentChange, onSave, saveAsTable = NO_OPTIONS, expanded: isExpanded = false } = props
  const size = useElementSize()
  const isCompact = size.width !== null && size.width < COMPACT_BELOW_PX
  const canvasFit = useCanvasFit()
  const canWrite = useIsAuthenticated()
  const canEdit = canWrite && onContentChange !== undefined
  const isMenuDrawn = useBlockMenuDrawn()
  const isUnified = useUnifiedBlocks()
  const isAnswerStreaming = useIsStreaming() || isStreamActive
  const isFinished = !isStreamActive || isComplete

  const editor = useTableEditing({ content, read: parsedTable, onContentChange, onSave })
  const { isEditing, working } = editor
  const table = useMemo(() => (isEditing ? cellsOf(working) : parsedTable), [isEditing, working, parsedTable])
  const view = useTableView(table.headers, table.rows, !isEditing && isFinished)
  const { sort } = view
  const sorted = useMemo(() => sortedTable(table, sort), [table, sort])

  const [chosenHidden, setHiddenColumns] = useState<ReadonlySet<number>>()
  const unasked = useMemo(() => columnsBeyond(table.headers.length), [table.headers.length])
  const hiddenColumns = chosenHidden ?? unasked
  const taken = useMemo(() => {
    const shown = { headers: table.headers, rows: view.rowIndexes.map((index) => table.rows[index] ?? []) }
    if (!chosenHidden || isEditing) return shown
    // Nobody has hidden the columns that are only too many to draw.
    return withoutColumns(shown, new Set([...chosenHidden].filter((column) => !unasked.has(column))))
  }, [table, view.rowIndexes, chosenHidden, isEditing, unasked])
  const [showData, setShowData] = useState(false)
  const place = useKeptFocus<HTMLDivElement>(showData, DATA_SWITCH)
  const [showChart, setShowChart] = useState(false)
  const columnWidths = useColumnWidths()
  const { widths } = columnWidths
  const [firstWeights] = useState(() =>
    isStreamActive
      ? columnWeights({ ...parsedTable, rows: parsedTable.rows.slice(0, Math.max(1, drawnRows)) })
      : undefined,
  )
  const isFixed = firstWeights?.length === table.headers.length && !isEditing && hiddenColumns.size === 0
  const weights = isFixed ? firstWeights : undefined

  const { headers, rows } = table
  const { alignments } = parsedTable
  const direction = useMemo(() => tableDirection(headers, rows), [headers, rows])
  // While rows arrive, only their number changes, and no column is measured anew.
  const measured = isFixed ? undefined : table
  const columns = useMemo((): ShownColumn[] => {
    const measures = measured && measureColumns(measured)
    return headers.flatMap((header, index) => {
      if (!isEditing && hiddenColumns.has(index)) return []
      const dragged = measures && widths.get(index)
      const measure = measures?.[index]
      return {
        index,
        label: columnLabel(header, index),
        align: alignedIn(direction, alignments[index] ?? 'left'),
        className: measure?.isShort && dragged === undefined ? 'whitespace-nowrap' : undefined,
        style:
          dragged === undefined
            ? measure?.minWidth === undefined
              ? undefined
              : { minWidth: measure.minWidth }
            : { width: dragged, minWidth: dragged, maxWidth: dragged },
      }
    })
  }, [headers, measured, alignments, direction, isEditing, hiddenColumns, widths])

  const titleNow = () => saveAsTable.title ?? headingAbove(place.current)
  const take = () => ({ table: taken, markdown: tableMarkdown(content, taken), title: titleNow() })
  const openWindow = useOpenTableViewerWindow()
  return {
    place,
    sizeRef: size.ref,
    table,
    /** With its rows in the order that the person sees. */
    sorted,
    /** What leaves the table: the rows and columns that the person sees. Nobody they give it to may see the others. */
    taken,
    columns,
    direction,
    labelOf: (column: number) => columnLabel(headers[column] ?? '', column),
    drawnRows,
    weights,
    view,
    editor,
    columnWidths,
    fontSize,
    canvasFit,
    isCompact,
    isExpanded,
    isFinished,
    /** Neither arriving rows nor the person change the table at the moment. */
    isSettled: !isStreamActive && !isEditing,
    isStreamActive,
    isAnswerStreaming,
    isMenuDrawn,
    /** The menu of the table lists what can be done with the block. */
    hasBlockRows: isUnified && !isMenuDrawn,
    canWrite,
    canEdit,
    hiddenColumns,
    toggleColumn: (column: number) =>
      setHiddenColumns((chosen) => {
        const now = chosen ?? unasked
        return now.has(column) ? new Set([...now].filter((one) => one !== column)) : new Set([...now, column])
      }),
    showAllColumns: () => setHiddenColumns(NONE),
    showData,
    toggleData: () => setShowData((now) => !now),
    showChart,
    toggleChart: () => setShowChart((now) => !now),
    transfers: useTableTransfers(take),
    turning: useTurnIntoTable(taken, saveAsTable, titleNow, JSON.stringify([view.query, [...view.filters]])),
    openWindow:
      openWindow && !isExpanded
        ? () => {
            openWindow({ content: tableMarkdown(content, sorted), title: titleNow() ?? 'Table' })
          }
        : undefined,
  }
}

export type TableModel = ReturnType<typeof useTableModel>
