/*
 * Draws one row of a pick list as a button in the role of an option. The row decides nothing
 * itself: its caller says whether it is highlighted, and hears through onPoint that the pointer
 * moved on it and through onPick that it was pressed. The search field keeps the focus, so the row
 * is out of the tab order and cancels its mouse down.
 */
import type { DataAttributes } from '@quendal/design-system/attributes'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { CheckGlyph, PlusGlyph } from '@quendal/icons/glyphs'
import { isPointerStill } from '@quendal/kit/presses/still-pointer'
import { useEffect, useRef } from 'react'
import { PersonAvatar } from './chips'

export interface PickItem {
  /** Unique in the list. */
  readonly id: string
  readonly label: string
  /** Tells items of the same label apart. */
  readonly detail?: string
  /** Shown on hover, in place of the label. */
  readonly title?: string
  /** Classes that draw the label as a coloured chip. */
  readonly chip?: string
  readonly picked?: boolean
  readonly disabled?: boolean
  readonly attrs?: DataAttributes
  readonly person?: boolean
}

interface OptionRowProps {
  item: PickItem
  /** What `aria-activedescendant` names. */
  rowId: string
  highlighted: boolean
  adds?: boolean
  onPick(): void
  /**
   * Called on a pointer move only while the row isn't highlighted and isPointerStill() is false. A
   * list that scrolls under a resting pointer so keeps the highlight that the keys have set.
   */
  onPoint(): void
}

export function OptionRow({ item, rowId, highlighted, adds = false, onPick, onPoint }: OptionRowProps) {
  // Without a title of its own, the row shows its label on hover, which helps when the label is
  // truncated.
  const { label, detail, title = label, chip, picked = false, disabled, attrs, person } = item
  const row = useRef<HTMLButtonElement>(null)
  // With 'nearest' the list scrolls just as far as is needed, and not at all for a row that is
  // already in view.
  useEffect(() => {
    if (highlighted) row.current?.scrollIntoView({ block: 'nearest' })
  }, [highlighted])
  return (
    <button
      ref={row}
      id={rowId}
      type="button"
      role="option"
      aria-selected={picked}
      // The search field keeps the keyboard.
      tabIndex={-1}
      disabled={disabled}
      title={title}
      data-pick-highlighted={flag(highlighted)}
      data-pick-add={flag(adds)}
      {...attrs}
      onMouseDown={(event) => event.preventDefault()}
      onPointerMove={() => highlighted || isPointerStill() || onPoint()}
      onClick={onPick}
      className={cn(
        'flex w-full cursor-default select-none items-center gap-2 px-2 py-1 text-start outline-none',
        'data-pick-highlighted:bg-fill disabled:text-disabled-foreground',
      )}
    >
      {picked && <CheckGlyph data-pick-tick="" />}
      {adds && <PlusGlyph />}
      {person && <PersonAvatar name={label} size="md" />}
      <span className="flex min-w-0 flex-1 flex-col">
        <span
          dir="auto"
          data-records-choice-chip={flag(chip !== undefined)}
          className={cn('min-w-0 truncate', chip && ['max-w-full self-start rounded-md px-1.5', chip])}
        >
          {label}
        </span>
        {detail && (
          <span data-tell-apart="" dir="auto" className="min-w-0 truncate text-caption-2 text-muted-foreground">
            {detail}
          </span>
        )}
      </span>
    </button>
  )
}
