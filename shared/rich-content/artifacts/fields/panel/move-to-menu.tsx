/*
 * Draws a button whose menu offers the places a row can go to, with the full ones disabled. A
 * choice calls `onMove` at once, while `onMoved` waits until the menu closes and is about to
 * return the focus. A ref carries the news of the move from the first event to the second.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { CornerDownRightGlyph } from '@quendal/icons/glyphs'
import { useRef } from 'react'

/** A list or a parent that a row can be moved to. */
export interface MoveTarget {
  readonly key: string | number
  readonly label: string
  /** It takes no further rows. */
  readonly full: boolean
}

interface MoveToMenuProps {
  targets: readonly MoveTarget[]
  disabled: boolean
  onMove(target: MoveTarget): void
  /** The menu has closed after a move, and the keyboard needs a place. */
  onMoved(): void
}

export function MoveToMenu({ targets, disabled, onMove, onMoved }: MoveToMenuProps) {
  // A ref, since it changes nothing that is drawn and the close handler must read its newest
  // value.
  const hasMoved = useRef(false)
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button
          variant="quiet"
          icon={<CornerDownRightGlyph />}
          aria-label="Move to…"
          title="Move to…"
          data-control-move=""
          disabled={disabled}
        />
      </DropdownMenuTrigger>
      <DropdownMenuContent
        align="end"
        data-control-move-menu=""
        onCloseAutoFocus={(event) => {
          // Closed without a choice, as with Escape: the menu may give the focus back to its
          // button.
          if (!hasMoved.current) return
          // Reset, or the next close without a choice would count as a move.
          hasMoved.current = false
          // Keeps the menu from focusing its button, which would compete with the place that
          // `onMoved` chooses.
          event.preventDefault()
          onMoved()
        }}
      >
        <DropdownMenuLabel>Move to</DropdownMenuLabel>
        {targets.map((target) => (
          <DropdownMenuItem
            key={target.key}
            data-control-move-target={target.key}
            disabled={target.full}
            onSelect={() => {
              hasMoved.current = true
              onMove(target)
            }}
          >
            <span className="truncate">{target.label}</span>
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
