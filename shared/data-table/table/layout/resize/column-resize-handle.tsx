/*
 * Draws the separator at the end edge of a column's head and turns pointer drags, keys and double
 * clicks into width changes. The drag object, made once per handle, measures and writes widths on
 * the table; this component keeps only the width that it announces to screen readers. A key press
 * goes through the whole cycle at once: start, write, commit. A double click forgets the width and
 * asks the caller to reset it.
 */
import { widthLimits } from '@quendal/data-table/table/layout/widths/column-widths'
import { cn } from '@quendal/design-system/cn'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type KeyboardEvent, type MouseEvent, type RefObject, useEffect, useState } from 'react'
import { widthAfterKey } from './resize-rules'
import { createWidthDrag, isRightToLeft } from './width-drag'

interface ColumnResizeHandleProps {
  columnId: string
  label: string
  /** Its style holds the widths. */
  tableRef: RefObject<HTMLTableElement | null>
  minWidth?: number
  maxWidth?: number
  disabled?: boolean
  onResizeStart?(): void
  onResizeCancel?(): void
  onResizeCommit(columnId: string, width: number): void
  /** Gives the column its own width again. */
  onResizeReset?(columnId: string): void
}

/** The edge of a column's head, by which the column is made wider or narrower. */
export function ColumnResizeHandle(props: ColumnResizeHandleProps) {
  const { columnId, label, tableRef, minWidth, maxWidth, disabled = false, onResizeReset } = props
  const limits = widthLimits({ minWidth, maxWidth })
  // Undefined until the handle is focused or a width is committed; until then, and after a reset,
  // the smallest width is announced.
  const [shown, setShown] = useState<number>()
  // The drag object outlives many renders, so it gets a ref to the newest props and callbacks
  // instead of those of the first render.
  const latest = useLatestRef({
    columnId,
    tableRef,
    limits,
    onStart: props.onResizeStart,
    onCancel: props.onResizeCancel,
    onCommit(width: number) {
      setShown(width)
      props.onResizeCommit(columnId, width)
    },
  })
  const [drag] = useState(() => createWidthDrag(latest))
  // Stops the drag when the handle goes away, so that none outlives it.
  useEffect(() => () => void drag.stop(), [drag])

  const pressKey = (event: KeyboardEvent<HTMLElement>) => {
    // Leaves shortcuts with Alt, Ctrl or Meta to the browser; Shift passes, as it makes the step
    // larger.
    if (event.altKey || event.ctrlKey || event.metaKey) return
    const element = event.currentTarget
    // Starts from the width as it is now: at 100 px, with limits of 40 and 200, ArrowRight gives
    // 108 and End gives 200.
    const width = widthAfterKey(event, drag.presentWidth(element), limits, isRightToLeft(element))
    // Keys without a meaning here, such as Tab, keep their usual effect, since nothing has been
    // prevented yet.
    if (width === undefined) return
    event.preventDefault()
    event.stopPropagation()
    props.onResizeStart?.()
    drag.write(width)
    latest.current.onCommit(width)
  }
  const reset = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    // The event is stopped first, so that a double click does not reach the head even where no
    // reset is offered.
    if (disabled || !onResizeReset) return
    drag.forget()
    setShown(undefined)
    onResizeReset(columnId)
  }

  const value = Math.round(shown ?? limits.min)
  return (
    // biome-ignore lint/a11y/useSemanticElements: no <hr> can be moved.
    <button
      type="button"
      role="separator"
      aria-orientation="vertical"
      aria-label={`Resize ${label}`}
      aria-valuemin={limits.min}
      aria-valuemax={limits.max}
      aria-valuenow={value}
      aria-valuetext={`${value} pixels`}
      title={onResizeReset && !disabled ? 'Drag to resize · double-click to reset' : undefined}
      disabled={disabled}
      data-orvek-column-resize=""
      className={cn(
        'absolute inset-y-0 end-0 z-10 w-3 cursor-col-resize touch-none max-sm:hidden',
        'after:absolute after:inset-y-1.5 after:end-0 after:w-px after:bg-border hover:after:bg-primary',
        'outline-none focus-visible:after:w-0.5 focus-visible:after:bg-primary disabled:cursor-default',
      )}
      onFocus={(event) => setShown(drag.presentWidth(event.currentTarget))}
      // The head around would sort.
      onClick={(event) => event.stopPropagation()}
      onDoubleClick={reset}
      {...(!disabled && { ...drag.handlers, onKeyDown: pressKey })}
    />
  )
}
