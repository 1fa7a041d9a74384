import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { XGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { type ReactNode, useRef, useState } from 'react'
import { ActionGroup } from './action-group'
import type { RowSelection } from './use-row-selection'

const NARROW_PX = 640

type ReadSelection = Pick<
  RowSelection,
  'rows' | 'toggleAll' | 'clear' | 'allSelected' | 'someSelected' | 'selecting' | 'start'
>

export interface SelectionBarProps {
  selection: ReadSelection
  /** What one row is, such as "file". */
  noun: string
  plural: string
  /** The actions for all ticked rows. */
  children?: ReactNode
  disabled?: boolean
  /** On two lines, for a tight place. */
  compact?: boolean
  /** Why the actions can't be used. */
  reasons?: readonly (string | null | undefined)[]
  /** The first press on the label only shows the tick boxes. */
  selectMode?: boolean
}

/** The bar above a list whose rows can be ticked. */
export function SelectionBar({
  selection,
  noun,
  plural,
  children,
  disabled = false,
  compact = false,
  reasons = [],
  selectMode = false,
}: SelectionBarProps) {
  const [isSlim, setSlim] = useState(false)
  const bar = useSizeRef<HTMLDivElement>(({ clientWidth }) => setSlim(clientWidth > 0 && clientWidth <= NARROW_PX))
  const tickAll = useRef<HTMLButtonElement>(null)
  const form = compact ? 'compact' : isSlim ? 'narrow' : 'roomy'
  const count = selection.rows.length
  const isIdle = count === 0
  const isNarrow = form === 'narrow'
  const why = [...new Set(reasons.flatMap((reason) => reason?.trim() || []))].join(' · ')

  function pressLabel(): void {
    if (selectMode && !selection.selecting) selection.start()
    else if (!selection.allSelected) selection.toggleAll()
  }

  const idleWords = `Select ${plural}`
  const words = isIdle ? idleWords : `${count} selected`
  const clear = (
    <Button
      variant="quiet"
      icon={<XGlyph />}
      aria-label="Clear selection"
      title="Clear selection"
      reserve={isIdle}
      onClick={() => {
        selection.clear()
        // The button goes with the last tick, and would take the keyboard along.
        tickAll.current?.focus()
      }}
    >
      {form === 'roomy' && 'Clear'}
    </Button>
  )
  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label={`Bulk ${noun} actions`}
      data-row-selection-bar=""
      data-form={form}
      className="orvek-selection-bar"
    >
      <Checkbox
        ref={tickAll}
        checked={selection.allSelected || (selection.someSelected && 'indeterminate')}
        disabled={disabled}
        aria-label={selection.allSelected ? `Clear selected ${plural}` : `Select all ${plural}`}
        onCheckedChange={() => selection.toggleAll()}
      />
      <button
        type="button"
        data-selection-bar-label=""
        data-label-idle={idleWords}
        data-label-ticked="999 selected"
        // Without it the texts that only hold the room would be read too.
        aria-label={words}
        disabled={disabled}
        onClick={pressLabel}
      >
        <span data-selection-bar-label-text="">{words}</span>
      </button>
      <div className="orvek-selection-bar-place">
        <ActionGroup noun={noun} disabled={isIdle} isNarrow={isNarrow}>
          {children}
        </ActionGroup>
        {isIdle && !isNarrow && (
          <span
            aria-hidden
            data-selection-bar-idle-press=""
            className="absolute inset-0 cursor-not-allowed"
            onClick={() => toast.info(why || `Choose ${plural} first`)}
          />
        )}
      </div>
      {why && !(isNarrow && isIdle) && (
        <span data-selection-bar-reasons="" className="wrap-anywhere text-footnote text-muted-foreground">
          {why}
        </span>
      )}
      {!(isNarrow && isIdle) && clear}
    </div>
  )
}
