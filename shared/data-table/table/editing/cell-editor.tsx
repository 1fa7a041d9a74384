import { fieldKeyOf } from '@quendal/data-table/model/editing/field-key'
import { useStored } from '@quendal/data-table/model/live/stores'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { cellEditOptions, typedCell } from '@quendal/data-table/rules/paste/typed-cell'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { useEffect, useLayoutEffect, useRef } from 'react'
import { EditTrigger } from './edit-trigger'
import type { CellEditorProps, EditorProps } from './editor-props'
import { InlineTextEditor } from './inline-text-editor'
import { PopoverEditor } from './popover-editor'

/**
 * Whoever has typed something and closes the window means to keep it. The page then stays until that is saved, or for as
 * long as the cell doesn't take it.
 */
function finishOnLeaving(finishRef: EditorProps['finishRef'], isOpen: () => boolean): () => void {
  function leave(event: BeforeUnloadEvent) {
    if (!finishRef.current) return
    finishRef.current('stay', 'pointer')
    if (isOpen()) event.preventDefault()
  }
  // Before those who look whether all is saved.
  window.addEventListener('beforeunload', leave, true)
  return () => window.removeEventListener('beforeunload', leave, true)
}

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
  const finishRef: EditorProps['finishRef'] = useRef(undefined)
  useEffect(
    () => (request ? finishOnLeaving(finishRef, () => editRequest.get() === request) : undefined),
    [request, editRequest],
  )
  // A press that leads to another page takes the table away before the editor hears that somebody pressed outside.
  useLayoutEffect(
    () => () => {
      if (request && editRequest.get() === request) finishRef.current?.('stay', 'pointer')
    },
    [request, editRequest],
  )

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
    finishRef,
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses of its editor from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row.
    <div
      ref={root}
      data-orvek-cell-editor={isOpen ? 'open' : 'closed'}
      data-orvek-cell-dirty={flag(isDirty)}
      className={cn('min-w-0', !isSpreadsheet && 'relative')}
      onClick={isOpen || !isSpreadsheet ? stopPropagation : undefined}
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
