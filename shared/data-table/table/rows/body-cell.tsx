import type { CellMark } from '@quendal/data-table/model/grid/grid-marks'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { CellContent, type RowEdits } from '@quendal/data-table/table/cells/cell-content'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { RowMoveHandle } from '@quendal/data-table/table/row-moves/row-move-handle'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { type KeyboardEvent, type MouseEvent, use } from 'react'
import { frozenCell, isNarrowColumn } from './column-look'
import { useRowBasis } from './row-basis'

/** Rows lie below the toggles of their group, or further in than the row that holds them. */
function indentOf(level: number, isGrouped: boolean) {
  const rem = (isGrouped ? 2 : 0) + 0.75 * level
  return rem > 0 ? { paddingInlineStart: `${rem}rem` } : undefined
}

interface BodyCellProps<Row> {
  /** The row's id. */
  id: string
  row: Row
  index: number
  /** How deep the row lies: in groups, or in other rows. */
  level: number
  className: string | undefined
  column: TableColumn<Row>
  place: number
  /** It shows how deep the row lies. */
  isIndented: boolean
  edits: RowEdits
  isExpanded: boolean
  /** What the controls of the row are told apart by. Its first cell holds it. */
  title: { readonly id: string; readonly text: string } | undefined
  mark: CellMark | undefined
  tint: string | undefined
}

export function BodyCell<Row>(props: BodyCellProps<Row>) {
  const { id, row, index, level, column, place, isIndented, title, edits, mark, tint, className } = props
  const basis = useRowBasis<Row>()
  const { isSpreadsheet, frozenCount, isGrouped, cellLines, hasActions, columns } = basis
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
        data-orvek-table-group-child-indent={flag(isGrouped && isIndented)}
        style={isIndented ? indentOf(level, isGrouped) : undefined}
        className="flex min-w-0 items-center gap-1"
      >
        {place === 0 && basis.canMoveRows && <RowMoveHandle id={id} row={row} />}
        {place === 0 && basis.canExpand && <ExpandToggle {...props} />}
        <div data-orvek-cell-content="" data-orvek-cell-lines={cellLines}>
          <CellContent row={row} rowId={id} column={column} index={index} edits={edits} />
        </div>
      </div>
      {title && <span hidden id={title.id} role="img" aria-label={title.text} />}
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
  const titleId = use(DescribedByContext)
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
      aria-describedby={titleId}
      aria-expanded={isExpanded}
      icon={<ChevronRightGlyph className={isExpanded ? 'rotate-90' : 'rtl:rotate-180'} />}
      onClick={toggle}
    />
  )
}
