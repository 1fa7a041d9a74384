import { Button } from '@quendal/design-system/control-button'
import { ChevronDownGlyph, ChevronLeftGlyph, ChevronRightGlyph, ChevronUpGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { type FocusEvent, useId } from 'react'

/** Where the branch lies, seen from its box. */
export type FoldSide = 'right' | 'bottom'

interface FoldButtonProps {
  readonly folded: boolean
  /** How many boxes lie below. */
  readonly count: number
  readonly side?: FoldSide
  /** The name of the box, which tells this button from the others. */
  readonly ofBox?: string
  onToggle(): void
  onFocus?(event: FocusEvent<HTMLElement>): void
  readonly className?: string
  readonly size?: string
}

/** An arrow points to where the branch comes out, or back to where it goes. */
const ICONS = {
  right: { folded: ChevronRightGlyph, open: ChevronLeftGlyph },
  bottom: { folded: ChevronDownGlyph, open: ChevronUpGlyph },
}

export function FoldButton({
  folded,
  count,
  side = 'bottom',
  ofBox,
  onToggle,
  onFocus,
  className = '',
  size,
}: FoldButtonProps) {
  const text = folded ? `Show ${formatCount(count)} below` : 'Collapse'
  const Icon = ICONS[side][folded ? 'folded' : 'open']
  const boxId = useId()
  return (
    <>
      <Button
        size={size}
        className={`nodrag nopan pointer-events-auto ${className}`}
        icon={<Icon size={12} />}
        aria-expanded={!folded}
        aria-label={text}
        aria-describedby={ofBox ? boxId : undefined}
        title={text}
        takesEveryPress
        onFocus={onFocus}
        onClick={(event) => {
          event.stopPropagation()
          onToggle()
        }}
      >
        {folded && formatCount(count)}
      </Button>
      {/* The engine tells screen readers of no `aria-description`. */}
      {ofBox && (
        <span id={boxId} hidden>
          {ofBox}
        </span>
      )}
    </>
  )
}
