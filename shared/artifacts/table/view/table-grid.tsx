/*
 * Draws the headers and rows and turns presses on them into moves of the editor. Clicks bubble up
 * to two handlers on the table element, which read the row and column from data attributes, so
 * cells need no handlers for this. openCell remembers the wanted cell and tells the editor which
 * row, or the headers, to open; the render that follows gives the focus to that cell's field. What
 * is typed goes back through editor.change.
 */
import { cn } from '@quendal/design-system/cn'
import { Input } from '@quendal/design-system/control-input'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import { shownWidth } from '@quendal/kit/shown-width'
import { MarkdownTableScrollArea } from '@quendal/rich-content/prose/table-scroll-area'
import { type MouseEvent, useCallback, useMemo, useRef, useState } from 'react'
import { ColumnFilterMenu, ColumnSortButton } from '../columns/column-controls'
import { ColumnResizeHandle } from '../columns/column-resize-handle'
import { ColumnActionsMenu } from '../editing/edit-menus'
import { setCell, setHeader } from '../editing/edited-table'
import { ALIGN_CLASSES, type ShownColumn } from './columns'
import { CellText } from './table-cell'
import { type RowEditing, TableRow } from './table-row'
import type { TableModel } from './use-table-model'

/**
 * The height that NearRows is given for each row. Text wraps in the cells, so a drawn row can be
 * taller.
 */
const ROW_PX = 34
/**
 * Presses in these keep their own meaning and do not open the cell around them. The button that
 * opens a row is the exception, made in onClick.
 */
const INSIDE_FIELDS = 'input, textarea, button, a, [role=separator]'

const textOfHidden = (count: number) => `${count} hidden ${count === 1 ? 'column' : 'columns'} — click to show all`

/**
 * Stored as the row of a wanted header cell, so one state serves both headers and rows.
 */
const HEADER = -1

/** A cell that the person wants to write into. */
interface WantedCell {
  /**
   * The value of data-table-row: the row's own id in edit mode, its place in the table otherwise.
   */
  readonly row: number
  readonly column: number
}

/** The table itself. Presses are heard here for all cells, of which there may be tens of thousands. */
export function TableGrid({ model }: { model: TableModel }) {
  const { table, columns, editor, view, isCompact, isFinished, canEdit, canvasFit, fontSize, isExpanded, weights } =
    model
  const { mode, isEditing, working } = editor
  const [wanted, setWanted] = useState<WantedCell>()
  const latestEditor = useLatestRef(editor)
  // As long as the ref is the same object, so is this function. Memoised rows are then not drawn
  // anew just because the editor has changed, yet their handlers reach the current one.
  const editorNow = useCallback(() => latestEditor.current, [latestEditor])

  // Places in table.rows, in the order they are drawn. Editing sets search, filter and sort aside:
  // three rows give [0, 1, 2], even where the sorted view had [2, 0, 1]. While rows still arrive,
  // only the first drawnRows places are taken.
  const rows = useMemo(() => {
    const places = isEditing ? table.rows.map((_, place) => place) : view.rowIndexes
    return isFinished || isEditing ? places : places.slice(0, model.drawnRows)
  }, [table.rows, view.rowIndexes, isEditing, isFinished, model.drawnRows])

  // Goes only to the row whose id equals the editor's mode. If the wanted cell lies in another
  // row, focused is undefined and no field takes the keyboard.
  const editing = useMemo(
    (): RowEditing => ({
      focused: wanted?.row === mode ? wanted?.column : undefined,
      // The mode is read at the moment of typing and is a row id then, since no other row is given
      // this object.
      type: (column, text) => editorNow().change((now) => setCell(now, Number(editorNow().mode), column, text)),
    }),
    [wanted, mode, editorNow],
  )

  const cellAt = (target: EventTarget) =>
    target instanceof Element ? target.closest<HTMLElement>('[data-cell]') : null
  // Gives NaN where no row with an id surrounds the cell, and openCell then does nothing.
  const rowIdAt = (cell: HTMLElement) => Number(cell.closest<HTMLElement>('[data-table-row]')?.dataset.tableRow)

  /** Opens the cell's row, or the headers. */
  function openCell(cell: HTMLElement): void {
    const column = Number(cell.dataset.cellCol)
    if (cell.dataset.cell === 'header') {
      // The wanted cell and the new mode are set in one event, so React renders them together. A
      // header field takes the focus only as it mounts, and would miss a wish that came later.
      setWanted({ row: HEADER, column })
      if (isEditing) editor.moveTo('header')
      else editor.start('header')
      return
    }
    const row = rowIdAt(cell)
    if (!Number.isInteger(row) || !Number.isInteger(column)) return
    setWanted({ row, column })
    if (isEditing) editor.moveTo(row)
    else editor.start(row)
  }
  /** The first press of a double click opens the cell for editing; the second then belongs to the field. */
  const hasJustOpened = useRef(false)
  // Outside edit mode a single press does nothing; onDoubleClick starts the editing there.
  function onClick({ target, detail }: MouseEvent): void {
    // detail counts the presses of one run. A double click arrives as click 1, click 2 and then
    // dblclick: the flag is reset at 1, may be set there, and must outlive click 2 for
    // onDoubleClick to see it.
    if (detail < 2) hasJustOpened.current = false
    if (!isEditing || !(target instanceof Element)) return
    const opener = target.closest('[data-open-row]')
    // The button in front of a row has no data-cell around it, so the first cell of its row is
    // opened instead.
    const cell = opener ? opener.closest('tr')?.querySelector<HTMLElement>('[data-cell]') : cellAt(target)
    if (!cell || (!opener && target.closest(INSIDE_FIELDS))) return
    hasJustOpened.current = true
    openCell(cell)
  }
  function onDoubleClick({ target }: MouseEvent): void {
    // The first press has put a field under the pointer, where a double click would select just
    // one word. The whole text is selected instead.
    if (hasJustOpened.current && target instanceof HTMLTextAreaElement) target.select()
    const cell = canEdit && isFinished && !isEditing ? cellAt(target) : null
    if (cell && !(target as Element).closest(INSIDE_FIELDS)) openCell(cell)
  }

  const padding = isExpanded ? 'px-3 py-2' : 'px-2 py-1.5'
  // Counts the columns left out of the grid: five headers with three columns shown give a "+2"
  // button. It is 0 in edit mode, which also drops the empty cell at the end of the rows.
  const hidden = isEditing ? 0 : table.headers.length - columns.length
  const sticksFirst = canvasFit === 'tight' && !isCompact && !isEditing
  // Weights of [10, 30] make a total of 40: the columns get 25.000% and 75.000%, and the table is
  // at least 40ch wide. Without weights the total is not used for any width.
  const total = weights?.reduce((sum, weight) => sum + weight, 0) ?? 1
  return (
    <MarkdownTableScrollArea
      holdControls={!isFinished}
      className={cn(
        'max-h-140 overflow-y-auto rounded-md border border-border',
        isEditing ? 'border-dashed' : 'phone-stack',
      )}
    >
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard opens a row by the button in front of it. */}
      <table
        dir={model.direction}
        data-canvas-fit={canvasFit === 'outside' ? undefined : canvasFit}
        data-table-layout={weights && 'fixed'}
        className={cn('w-full border-collapse', weights && 'table-fixed')}
        style={{ fontSize: `${fontSize / 16}rem`, ...(weights && { minWidth: `${total}ch` }) }}
        onClick={onClick}
        onDoubleClick={onDoubleClick}
      >
        {weights && (
          <colgroup>
            {weights.map((weight, column) => {
              // A dragged width replaces the column's share. The other shares are still reckoned
              // from the full total.
              const dragged = model.columnWidths.widths.get(column)
              // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place.
              return <col key={column} style={{ width: dragged ?? `${((weight / total) * 100).toFixed(3)}%` }} />
            })}
          </colgroup>
        )}
        <thead data-table-sticky-header="" className="sticky top-0 z-2 bg-muted">
          <tr>
            {isEditing && (
              <td className="w-0">
                <span className="sr-only">Row actions</span>
              </td>
            )}
            {columns.map((column) => (
              <HeaderCell
                key={column.index}
                {...{ column, model, padding, editorNow }}
                isWanted={column.index === (wanted?.row === HEADER ? wanted.column : 0)}
              />
            ))}
            {hidden > 0 && (
              <th scope="col" className="w-0 p-0">
                <button
                  type="button"
                  title={textOfHidden(hidden)}
                  aria-label={textOfHidden(hidden)}
                  className="focus-ring cursor-pointer rounded-sm px-1.5 text-muted-foreground hover:text-foreground"
                  onClick={model.showAllColumns}
                >
                  +{hidden}
                </button>
              </th>
            )}
          </tr>
        </thead>
        <NearRows
          rows={rows}
          as="tbody"
          rowHeight={ROW_PX}
          columns={columns.length + 1}
          isWanted={(place) => isEditing && working.rows[place]?.id === mode}
        >
          {(place) => {
            // In edit mode the key is the row's own id, so a field stays with its row when the
            // places shift. Otherwise the place serves as id.
            const id = isEditing ? (working.rows[place]?.id ?? place) : place
            return (
              <TableRow
                key={id}
                {...{ id, place, columns, padding, sticksFirst }}
                cells={table.rows[place] ?? []}
                isStreaming={model.isAnswerStreaming && place === table.rows.length - 1}
                editing={isEditing && id === mode ? editing : undefined}
                editorNow={isEditing ? editorNow : undefined}
                hasEnd={hidden > 0}
              />
            )
          }}
        </NearRows>
      </table>
    </MarkdownTableScrollArea>
  )
}

/** Longer names are scrolled in their fields. */
const MOST_HEADER_CHARS = 24

interface HeaderCellProps {
  column: ShownColumn
  model: TableModel
  padding: string
  /** The field of this header gets the focus. */
  isWanted: boolean
  editorNow(): TableModel['editor']
}

/**
 * In header mode the name becomes a field at least as wide as the name plus 3ch, with the name
 * counted up to MOST_HEADER_CHARS: a shown width of 10 gives 13ch, one of 40 gives 27ch.
 */
function HeaderCell({ column, model, padding, isWanted, editorNow }: HeaderCellProps) {
  const { table, editor, view, isCompact, isFinished } = model
  const { index, label, align, style, className } = column
  const header = table.headers[index] ?? ''
  const direction = view.sort?.column === index ? view.sort.direction : undefined
  // In a right-aligned column the controls stand before the name, so that the name itself ends at
  // the edge where the cells' text ends.
  const hasControlsFirst = align === 'right' && model.direction === 'ltr'
  // Until the table is finished the sort and filter controls are invisible but keep their room, so
  // the names do not shift when they appear.
  const controls = editor.isEditing ? (
    <ColumnActionsMenu column={index} editorNow={editorNow} />
  ) : (
    <span className={cn('mx-0.5', !isFinished && 'invisible')}>
      <ColumnFilterMenu {...{ view, column: index, label }} />
      <ColumnSortButton {...{ view, column: index, label }} />
    </span>
  )
  return (
    <th
      scope="col"
      data-cell="header"
      data-cell-col={index}
      data-column-short={className ? '' : undefined}
      aria-sort={direction && (direction === 'asc' ? 'ascending' : 'descending')}
      style={style}
      className={cn('group/head group/edit relative font-semibold', padding, ALIGN_CLASSES[align])}
    >
      {/* In one line of text, as that of a cell: whoever selects the table and copies it gets its names side by side. */}
      <span className={editor.isEditing ? 'flex min-w-0 items-center gap-0.5' : 'whitespace-nowrap'}>
        {hasControlsFirst && controls}
        <span
          dir="auto"
          className={cn('wrap-break-word min-w-0', editor.isEditing ? 'flex-1' : 'whitespace-normal', className)}
          // Above a column of short numbers the field would be too narrow for any of its letters.
          style={
            editor.mode === 'header'
              ? { minWidth: `${Math.min(shownWidth(header), MOST_HEADER_CHARS) + 3}ch` }
              : undefined
          }
        >
          {editor.mode === 'header' ? (
            <Input
              autoFocus={isWanted}
              aria-label={`Column ${index + 1} name`}
              value={header}
              onChange={(event) => {
                // Read before the change is handed on, because currentTarget is set only while the
                // event is being handled and the updater may run after that.
                const text = event.currentTarget.value
                editor.change((now) => setHeader(now, index, text))
              }}
            />
          ) : (
            <CellText text={header} isStreaming={model.isAnswerStreaming && table.rows.length === 0} />
          )}
        </span>
        {!hasControlsFirst && controls}
      </span>
      {!isCompact && isFinished && (
        <ColumnResizeHandle column={index} label={label} columnWidths={model.columnWidths} />
      )}
    </th>
  )
}
