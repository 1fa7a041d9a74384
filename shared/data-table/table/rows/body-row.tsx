import { RowActionStrip } from '@quendal/data-table/around/row-actions/row-action-cell'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { CellContent, type RowEdits, useRowEdits } from '@quendal/data-table/table/cells/cell-content'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { useStored } from '@quendal/data-table/table/core/live/stores'
import { withValues } from '@quendal/data-table/table/editing/edit-session'
import { type CellMark, markAt, rowMarks } from '@quendal/data-table/table/grid/grid-marks'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { cellColour, rowColour } from '@quendal/design-system/table-style'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { Fragment, type KeyboardEvent, type MouseEvent, memo } from 'react'
import { frozenCell, isNarrowColumn } from './column-look'
import { ExpandedRow } from './expanded-row'
import { useRowBasis } from './row-basis'
import { SelectCell } from './select-cell'

export interface BodyRowProps<Row> {
  /** Tells rows apart that have the same id. */
  entryKey: string
  id: string
  row: Row
  index: number
  /** How deep it lies: in groups, or in other rows. */
  level: number
  /** A press on the row leads somewhere. */
  opens: boolean
  isSelectable: boolean
  isStriped: boolean
  className?: string
  /** By column id, as a text, so that rows whose classes are the same aren't drawn anew. */
  cellClasses?: string
}

const keepFromRow = (event: MouseEvent) => event.stopPropagation()

/** Some switch of the row is off, and the whole row looks like it. */
const isMuted = <Row,>(columns: readonly TableColumn<Row>[], row: Row) =>
  columns.some(({ switch: own }) => own && own.mutesOffRows !== false && nullIfThrown(() => own.checked(row)) === false)

const noColour = () => undefined

function Plain<Row>(props: BodyRowProps<Row>) {
  const { entryKey, id, row, opens, isStriped, className, cellClasses } = props
  const basis = useRowBasis<Row>()
  const { columns, hasSelection, selectedIds, openRows, handlers, selection, grid, spacers, frozenCount } = basis
  const isChecked = useStored(selectedIds, (ids) => ids.has(selection.current.idOf(row)))
  const isActive = useStored(openRows, ({ activeId }) => activeId === id)
  const isFocused = useStored(openRows, ({ focusId }) => focusId === id)
  const isExpanded = useStored(openRows, ({ expanded }) => expanded.has(id))
  const marks = useStored(grid.controller.marks, (all) => rowMarks(all, id))
  const edits = useRowEdits(id)
  const shown = withValues(row, edits.values)

  const styled = { id, data: shown as Readonly<Record<string, unknown>> }
  const tint = basis.tableStyle && rowColour(basis.tableStyle, styled, noColour)
  const classes: Readonly<Record<string, string>> = cellClasses ? JSON.parse(cellClasses) : {}
  const { columnIds } = grid.controller.marks.get().places
  const spacer = (side: 'start' | 'end') =>
    spacers[side] > 0 && <td aria-hidden data-orvek-table-column-spacer={side} />
  return (
    <>
      <tr
        data-row-id={id}
        data-orvek-row-key={entryKey}
        data-state={isActive ? 'selected' : undefined}
        data-orvek-row-tint={tint}
        data-orvek-row-focused={flag(isFocused)}
        data-orvek-row-checked={flag(isChecked)}
        data-orvek-row-opens={flag(opens)}
        data-orvek-row-striped={flag(isStriped)}
        data-orvek-row-muted={flag(isMuted(columns, shown))}
        data-orvek-row-cell-lines={basis.cellLines}
        // One of them is a tab stop, and the arrows lead to the others.
        tabIndex={basis.isSpreadsheet ? undefined : 0}
        className={className}
        onClick={(event) => handlers.current.onRowClick(row, event)}
        onDoubleClick={(event) => handlers.current.onRowDoubleClick(row, event)}
        onAuxClick={(event) => handlers.current.onRowAuxClick(row, event)}
      >
        {hasSelection && <SelectCell {...props} isChecked={isChecked} isFrozen={frozenCount > 0} />}
        {columns.map((column, place) => {
          const columnKey = columnId(column)
          return (
            <Fragment key={columnKey}>
              {place === frozenCount && spacer('start')}
              <BodyCell
                {...props}
                column={column}
                place={place}
                edits={edits}
                isExpanded={isExpanded}
                className={classes[columnKey]}
                mark={markAt(marks, marks ? columnIds.indexOf(columnKey) : undefined)}
                tint={
                  basis.tableStyle && cellColour(basis.tableStyle, styled, column.accessorKey ?? columnKey, noColour)
                }
              />
            </Fragment>
          )
        })}
        {spacer('end')}
        {basis.hasActions && (
          <td data-orvek-table-row-action-cell="" data-orvek-cell-no-open="">
            {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses of its buttons from the row. */}
            {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row. */}
            <div data-orvek-table-row-actions="" onClick={keepFromRow}>
              <RowActionStrip row={shown} rowId={id} controls={handlers.current.buildRecordControls(row)} />
            </div>
          </td>
        )}
      </tr>
      {isExpanded && basis.canExpand && <ExpandedRow id={id} row={shown} source={row} />}
    </>
  )
}

/** One record as a row of the table. It is drawn anew only for what concerns it. */
export const BodyRow = memo(Plain) as typeof Plain

/** Rows lie below the toggles of their group, or further in than the row that holds them. */
function indentOf(level: number, isGrouped: boolean) {
  const rem = (isGrouped ? 2 : 0) + 0.75 * level
  return rem > 0 ? { paddingInlineStart: `${rem}rem` } : undefined
}

interface BodyCellProps<Row> extends BodyRowProps<Row> {
  column: TableColumn<Row>
  place: number
  edits: RowEdits
  isExpanded: boolean
  mark: CellMark | undefined
  tint: string | undefined
}

function BodyCell<Row>(props: BodyCellProps<Row>) {
  const { id, row, index, level, column, place, edits, mark, tint, className } = props
  const { isSpreadsheet, frozenCount, isGrouped, cellLines, hasActions, columns, canExpand } = useRowBasis<Row>()
  const key = columnId(column)
  const isOfGrid = isSpreadsheet && !column.customActions
  const isPinned = column.customActions !== undefined && !hasActions && place === columns.length - 1
  return (
    <td
      data-orvek-table-column-id={key}
      data-align={columnAlign(column)}
      data-narrow={flag(isNarrowColumn(column))}
      data-orvek-cell-no-open={flag(column.opensRow === false || column.switch)}
      data-orvek-cell-tone={nullIfThrown(() => column.tone?.(row)) ?? undefined}
      data-orvek-cell-tint={tint}
      data-orvek-table-pinned-actions={flag(isPinned)}
      {...(isOfGrid && { 'data-orvek-cell-row': id, 'data-orvek-cell-col': key })}
      data-orvek-cell-selected={mark?.isSelected ? 'true' : undefined}
      data-orvek-cell-active={mark?.isActive ? 'true' : undefined}
      data-orvek-cell-fill-preview={mark?.isPreview ? 'true' : undefined}
      className={cn(column.className, className)}
      {...frozenCell(place, frozenCount)}
    >
      <div
        data-orvek-table-group-child-indent={flag(isGrouped && place === 0)}
        style={place === 0 ? indentOf(level, isGrouped) : undefined}
        className="flex min-w-0 items-center gap-1"
      >
        {place === 0 && canExpand && <ExpandToggle {...props} />}
        <div data-orvek-cell-content="" data-orvek-cell-lines={cellLines}>
          <CellContent row={row} rowId={id} column={column} index={index} edits={edits} />
        </div>
      </div>
      {mark?.hasHandle && (
        <button
          type="button"
          tabIndex={-1}
          data-orvek-table-fill-handle=""
          aria-label="Drag to fill the cells below or beside this selection"
        />
      )}
    </td>
  )
}

function ExpandToggle<Row>({ id, row, isExpanded }: BodyCellProps<Row>) {
  const { handlers } = useRowBasis<Row>()
  const controls = handlers.current.buildRecordControls(row)
  if (!controls.toggleExpanded) return null
  const toggle = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation()
    handlers.current.toggleExpanded(id)
  }
  return (
    <Button
      variant="quiet"
      placement="cell-glyph"
      data-orvek-table-expand-toggle=""
      aria-label={isExpanded ? 'Collapse row details' : 'Expand row details'}
      title={isExpanded ? 'Collapse details' : 'Expand details'}
      aria-expanded={isExpanded}
      icon={<ChevronRightGlyph className={isExpanded ? 'rotate-90' : 'rtl:rotate-180'} />}
      onClick={toggle}
    />
  )
}
