import { withValues } from '@quendal/data-table/model/editing/edited-values'
import { markAt, rowMarks } from '@quendal/data-table/model/grid/grid-marks'
import { useStored } from '@quendal/data-table/model/live/stores'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { rowSpeech, rowTitle } from '@quendal/data-table/rules/columns/row-words'
import { useRowEdits } from '@quendal/data-table/table/cells/cell-content'
import { indentPlaceOf } from '@quendal/data-table/table/layout/widths/column-widths'
import { RowActionStrip } from '@quendal/data-table/table/row-actions/row-action-cell'
import { flag } from '@quendal/design-system/attributes'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { cellColour, rowColour } from '@quendal/design-system/table-style'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { Fragment, memo, useId } from 'react'
import { BodyCell } from './body-cell'
import { ExpandedRow } from './expanded-row'
import { useRowBasis } from './row-basis'
import { SelectCell } from './select-cell'

interface BodyRowProps<Row> {
  /** Tells rows apart that have the same id. */
  entryKey: string
  id: string
  row: Row
  index: number
  ariaRowIndex: number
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
  const titleId = useId()
  const indentPlace = indentPlaceOf(columns)
  const spacer = (side: 'start' | 'end') =>
    spacers[side] > 0 && <td aria-hidden data-orvek-table-column-spacer={side} />
  return (
    <>
      <DescribedByContext value={titleId}>
        <tr
          // biome-ignore lint/a11y/noRedundantRoles: without it, the engine keeps the row's name from screen readers.
          role="row"
          aria-label={rowSpeech(shown, columns)}
          data-row-id={id}
          aria-rowindex={props.ariaRowIndex}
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
                  isIndented={place === indentPlace}
                  edits={edits}
                  isExpanded={isExpanded}
                  title={place === 0 ? { id: titleId, text: rowTitle(shown, columns) } : undefined}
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
              <div data-orvek-table-row-actions="" data-orvek-tap-dense="" onClick={stopPropagation}>
                <RowActionStrip row={shown} rowId={id} controls={handlers.current.buildRecordControls(row)} />
              </div>
            </td>
          )}
        </tr>
      </DescribedByContext>
      {isExpanded && basis.canExpand && <ExpandedRow id={id} row={shown} source={row} />}
    </>
  )
}

/** One record as a row of the table. It is drawn anew only for what concerns it. */
export const BodyRow = memo(Plain) as typeof Plain
