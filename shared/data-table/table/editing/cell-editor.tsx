import { CardEditSlotContext } from '@quendal/data-table/around/record-cards/record-card'
import type { CellEditType, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { cellEditOptions, type TypedCell, typedCell } from '@quendal/data-table/rules/paste/typed-cell'
import { CellLink } from '@quendal/data-table/table/cells/cell-link'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { useStored } from '@quendal/data-table/table/core/live/stores'
import type { EndDirection } from '@quendal/data-table/table/grid/grid-controller'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ChevronDownGlyph, PencilGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, type SyntheticEvent, use, useEffect, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { fieldKeyOf } from './field-key'
import { InlineTextEditor } from './inline-text-editor'
import { PopoverEditor } from './popover-editor'

export type EndedBy = 'keyboard' | 'pointer'

/** What every editor of a cell is given. */
export interface EditorProps {
  value: unknown
  /** What was typed on the cell to open it. */
  seed: string | null
  label: string
  /** In a spreadsheet, Tab goes on to the next cell. */
  takesTab: boolean
  /** What a text stores in the cell. */
  read(text: string): TypedCell
  /** A sentence refuses the value. */
  onCommit(value: unknown): string | undefined
  onClose(direction?: EndDirection, by?: EndedBy): void
}

interface CellEditorProps<Row> {
  row: Row
  rowId: string
  column: TableColumn<Row>
  type: CellEditType
  value: unknown
  display: ReactNode
  href: string | undefined
  /** It holds a change that isn't saved. */
  isDirty: boolean
}

const keepFromRow = (event: SyntheticEvent) => event.stopPropagation()

/** Around a cell that can be changed in place. */
export function CellEditor<Row>(props: CellEditorProps<Row>) {
  const { row, rowId, column, type, value, isDirty } = props
  const { editing, editRequest, grid, isSpreadsheet, handlers } = useRowBasis<Row>()
  const id = columnId(column)
  const address = { rowId, fieldName: id }
  const request = useStored(editRequest, (asked) =>
    asked?.rowId === rowId && asked.fieldName === id ? asked : undefined,
  )
  const isOpen = request !== undefined
  const root = useRef<HTMLDivElement>(null)
  useEffect(() => (isOpen ? editing.current.noteOpened(rowId) : undefined), [isOpen, editing, rowId])

  const returnsKeyboard = useRef(false)
  useLayoutEffect(() => {
    if (isOpen || !returnsKeyboard.current) return
    returnsKeyboard.current = false
    root.current?.querySelector<HTMLElement>('[data-orvek-cell-trigger]')?.focus({ preventScroll: true })
  }, [isOpen])

  const editor: EditorProps = {
    value,
    seed: request?.seed ?? null,
    label: columnLabel(column),
    takesTab: isSpreadsheet,
    read: (text) => typedCell(column, row, text),
    onCommit(next) {
      const refusal = handlers.current.commitCell(rowId, fieldKeyOf(column), next)
      if (refusal === undefined) grid.controller.noteEdit(address, value, next)
      return refusal
    },
    onClose(direction = 'stay', by = 'keyboard') {
      if (editRequest.get() !== request) return
      editRequest.set(undefined)
      if (isSpreadsheet) grid.endEdit(direction, address, by)
      else returnsKeyboard.current = by === 'keyboard'
    },
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses of its editor from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row.
    <div
      ref={root}
      data-orvek-cell-editor={isOpen ? 'open' : 'closed'}
      data-orvek-cell-dirty={flag(isDirty)}
      className={cn('min-w-0', !isSpreadsheet && 'relative')}
      onClick={isOpen || !isSpreadsheet ? keepFromRow : undefined}
    >
      {isOpen && type === 'string' ? (
        <>
          {/* Holds the place of the text, so that neither the row nor the column changes its size. */}
          <span aria-hidden className="invisible">
            {props.display || '\u00a0'}
          </span>
          <InlineTextEditor key={request.nonce} {...editor} align={columnAlign(column)} />
        </>
      ) : (
        <EditTrigger {...props} onOpen={() => editing.current.openEditor(address, null)} />
      )}
      {isOpen && type !== 'string' && (
        <PopoverEditor
          key={request.nonce}
          {...editor}
          type={type}
          isDateTime={column.format?.id === 'datetime'}
          options={cellEditOptions(column, row)}
          anchor={root}
        />
      )}
    </div>
  )
}

/** The cell as it reads, and what opens its editor. */
function EditTrigger<Row>({ column, type, display, href, onOpen }: CellEditorProps<Row> & { onOpen(): void }) {
  const { isSpreadsheet } = useRowBasis<Row>()
  const slot = use(CardEditSlotContext)
  if (!isSpreadsheet && !href && column.editTrigger !== 'pencil') {
    return (
      <>
        <span className="flex min-w-0 items-center gap-1">
          <span className="min-w-0 flex-1">{display}</span>
          {type === 'select' && <ChevronDownGlyph aria-hidden className="size-3.5 shrink-0 text-muted-foreground" />}
        </span>
        {/* It lies over the display, which may hold controls of its own. */}
        <button
          type="button"
          data-orvek-cell-trigger=""
          aria-label={`Edit ${columnLabel(column)}`}
          title={type === 'string' ? 'Click to edit' : 'Edit value'}
          className="focus-ring absolute -inset-x-1 -inset-y-0.5 cursor-text rounded-sm hover:bg-fill"
          onClick={onOpen}
        />
      </>
    )
  }
  const pencil = (
    <Button
      variant="quiet"
      placement="cell-glyph"
      data-orvek-cell-pencil=""
      data-orvek-cell-trigger=""
      aria-label="Edit"
      title="Edit"
      icon={<PencilGlyph />}
      className="shrink-0"
      onClick={(event) => {
        event.stopPropagation()
        onOpen()
      }}
    />
  )
  const shown = href ? <CellLink href={href}>{display}</CellLink> : display
  if (slot !== undefined) {
    return (
      <>
        <span data-orvek-record-card-name="">{shown}</span>
        {slot && createPortal(pencil, slot)}
      </>
    )
  }
  return (
    <span
      data-orvek-cell-edit-shell=""
      className={cn('flex min-w-0 items-center gap-1', columnAlign(column) === 'right' && 'flex-row-reverse')}
    >
      <span className="min-w-0 flex-1">{shown}</span>
      {pencil}
    </span>
  )
}
