import { wantedColumns } from '@quendal/data-table/model/columns/wanted-columns'
import type { TableModel } from '@quendal/data-table/model/table-model'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { columnWidthProperty, columnWidthsStyle } from '@quendal/data-table/table/layout/column-width-style'
import { automaticColumnWidth, columnFloor } from '@quendal/data-table/table/layout/widths/automatic-width'
import { indentPlaceOf, restoreColumnWidths } from '@quendal/data-table/table/layout/widths/column-widths'
import { textScale } from '@quendal/data-table/table/layout/widths/label-width'
import type { Widths } from '@quendal/data-table/table/layout/widths/share-widths'
import { useIsPrinting } from '@quendal/data-table/table/row-window/use-is-printing'
import { useIsMobile, useMediaQuery } from '@quendal/kit/media-query'
import { type CSSProperties, type RefObject, useLayoutEffect, useMemo } from 'react'
import { fitTable } from './fit-table'
import { useActionWidths } from './use-action-widths'
import { useBoxWidth } from './use-box-width'

export interface FittedTable<Row> {
  /** The box has been measured, so that rows drawn now stay as they are. */
  readonly isReady: boolean
  /** Those for which there is room, in order. */
  readonly columns: readonly TableColumn<Row>[]
  /** Absent where the engine lays the columns out. */
  readonly widths: Widths | undefined
  readonly actionsWidth: number
  /** 0 where no rows can be ticked. */
  readonly selectionWidth: number
  /** How many of the first columns stay in view sideways. */
  readonly frozenCount: number
  readonly style: CSSProperties
}

// In pixels of a page whose text has its usual size.
const SELECTION_COLUMN_PX = 36
/** So much of the first column says which row it is. */
const NAMED_ROW_PX = 180
const TOGGLE_PX = 26
const GROUP_INDENT_PX = 32
const LEVEL_INDENT_PX = 12

export const frozenLeftProperty = (place: number): string => `--orvek-frozen-left-${place}`

const sumOfProperties = (parts: readonly string[]) => (parts.length > 0 ? `calc(${parts.join(' + ')})` : '0px')

/** Every width is read from the properties that a dragged edge writes, so that the whole table follows it. */
function styleOf(widths: Widths, ids: readonly string[], frozenCount: number, sides: readonly string[]) {
  const own = ids.map((id) => `var(${columnWidthProperty(id)})`)
  const frozen = Array.from({ length: frozenCount }, (_, place) => [
    frozenLeftProperty(place),
    sumOfProperties([...sides.slice(0, 1), ...own.slice(0, place)]),
  ])
  return {
    ...columnWidthsStyle(widths),
    ...Object.fromEntries(frozen),
    width: sumOfProperties([...sides, ...own]),
  } as CSSProperties
}

/** How the table fits its box: which columns stay, and how wide they are. */
export function useTableFit<Row>(
  table: TableModel<Row>,
  tableRef: RefObject<HTMLTableElement | null>,
): FittedTable<Row> {
  const { settings, columns, grouping, rows, selection } = table
  const { columnWidths: mode = 'grow', foldColumns = true } = settings
  const boxWidth = useBoxWidth(table.scrollBox)
  const isPhone = useIsMobile()
  // Nobody can open a row's details on paper.
  const isPrinting = useIsPrinting()
  const canFold = useMediaQuery('(min-width: 640px)') && foldColumns && !isPrinting
  const { order, hidden, byId, kept, widths: storedWidths, setFolded } = columns
  const { showsColumn, columnIds } = grouping
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are all that it reads.
  const wanted = useMemo(
    () => wantedColumns({ columns, grouping }, isPhone),
    [order, hidden, byId, showsColumn, columnIds, isPhone],
  )
  // Views and addresses may bring any width.
  const userWidths = useMemo(() => restoreColumnWidths(storedWidths, wanted), [storedWidths, wanted])
  const hasRows = rows.loaded.length > 0
  const { actions, custom } = useActionWidths(tableRef, hasRows && boxWidth !== undefined ? wanted : undefined)

  const scale = textScale()
  // By the first rows alone: a table whose widths follow every new row would never rest.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above.
  const automatic = useMemo(
    () => new Map(wanted.map((column) => [columnId(column), automaticColumnWidth(column, rows.loaded)])),
    [wanted, hasRows, scale],
  )
  const selectionWidth = selection.settings ? SELECTION_COLUMN_PX * scale : 0
  const wantedIds = wanted.map(columnId)
  const [firstWanted, indented] = [wantedIds[0], wantedIds[indentPlaceOf(wanted)]]
  const toggle = settings.expandedRow ? TOGGLE_PX * scale : 0
  const indent = columnIds.length > 0 ? (GROUP_INDENT_PX + LEVEL_INDENT_PX * (columnIds.length - 1)) * scale : 0
  const fit = useMemo(() => {
    const automaticWidth = (id: string) =>
      (automatic.get(id) ?? 0) + (id === firstWanted ? toggle : 0) + (id === indented ? indent : 0)
    return fitTable({
      mode,
      columns: wanted,
      boxWidth: boxWidth ?? 0,
      canFold: canFold && boxWidth !== undefined,
      hasRows,
      selectionWidth,
      actionsWidth: actions,
      customWidths: custom,
      userWidths,
      kept,
      automaticWidth,
      floorOf(id) {
        const column = byId.get(id)
        if (!column) return 0
        const floor = columnFloor(column, automaticWidth(id))
        return id === firstWanted ? Math.max(floor, Math.min(automaticWidth(id), NAMED_ROW_PX * scale)) : floor
      },
    })
  }, [
    mode,
    wanted,
    boxWidth,
    canFold,
    hasRows,
    selectionWidth,
    actions,
    custom,
    userWidths,
    kept,
    automatic,
    byId,
    firstWanted,
    indented,
    toggle,
    indent,
    scale,
  ])

  const foldedKey = JSON.stringify(fit.folded)
  const knownKey = JSON.stringify(columns.folded)
  useLayoutEffect(() => {
    if (foldedKey !== knownKey) setFolded(JSON.parse(foldedKey))
  }, [setFolded, foldedKey, knownKey])
  const shown = useMemo(() => {
    const folded: readonly string[] = JSON.parse(foldedKey)
    return wanted.filter((column) => !folded.includes(columnId(column)))
  }, [wanted, foldedKey])

  // How wide the paper is, only the engine knows.
  const widths = isPrinting ? undefined : fit.plan?.widths
  const firstFree = shown.findIndex(({ frozen }) => !frozen)
  const frozenCount = widths ? (firstFree === -1 ? shown.length : firstFree) : 0
  const style = useMemo(() => {
    if (!widths) return columnWidthsStyle(userWidths)
    const sides = [`${selectionWidth}px`, `${actions}px`]
    return styleOf(widths, shown.map(columnId), frozenCount, sides)
  }, [widths, userWidths, shown, frozenCount, selectionWidth, actions])
  return {
    isReady: boxWidth !== undefined,
    columns: shown,
    widths,
    actionsWidth: actions,
    selectionWidth,
    frozenCount,
    style,
  }
}
