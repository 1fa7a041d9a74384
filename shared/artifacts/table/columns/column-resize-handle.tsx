import type { KeyboardEvent } from 'react'
import type { ColumnWidths } from './use-column-widths'

const UNMEASURED_PX = 120
const KEY_STEP_PX = 16

interface ColumnResizeHandleProps {
  column: number
  label: string
  columnWidths: ColumnWidths
}

const widthOf = (handle: Element) => handle.closest('th')?.getBoundingClientRect().width || UNMEASURED_PX
const forwardOf = (handle: Element) => (getComputedStyle(handle).direction === 'rtl' ? -1 : 1)

/** The edge of a column, which the pointer drags and the arrow keys move. */
export function ColumnResizeHandle({ column, label, columnWidths }: ColumnResizeHandleProps) {
  const { widths, setWidth, startResize, resetWidth } = columnWidths
  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const step = { ArrowLeft: -KEY_STEP_PX, ArrowRight: KEY_STEP_PX }[event.key]
    if (step === undefined) return
    event.preventDefault()
    setWidth(column, widthOf(event.currentTarget) + forwardOf(event.currentTarget) * step)
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be dragged.
    <span
      role="separator"
      aria-orientation="vertical"
      aria-label={`Resize ${label}`}
      aria-valuenow={widths.get(column) ?? UNMEASURED_PX}
      title="Drag to resize · double-click to fit"
      data-column-resize={column}
      tabIndex={0}
      className="focus-ring absolute inset-y-0 end-0 w-1.5 cursor-col-resize touch-none hover:bg-primary/40 focus-visible:bg-primary/40"
      onPointerDown={(event) => {
        event.preventDefault()
        event.stopPropagation()
        startResize(column, event, widthOf(event.currentTarget), forwardOf(event.currentTarget))
      }}
      onClick={(event) => event.stopPropagation()}
      onDoubleClick={(event) => {
        event.stopPropagation()
        resetWidth(column)
      }}
      onKeyDown={onKeyDown}
    />
  )
}
