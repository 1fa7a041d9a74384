/*
 * Draws a one-line status chip whose colours follow from two flags, and cuts off text that is
 * wider than the room it has.
 */
import { cn } from '@quendal/design-system/cn'

const QUIET = 'border-border bg-muted text-muted-foreground'

const LOOKS = {
  checking: `${QUIET} orvek-pulse`,
  info: QUIET,
  note: 'border-amber-500/40 bg-amber-500/10 text-amber-800 dark:text-amber-300',
}

interface LayoutChipProps {
  text: string
  checking?: boolean
  info?: boolean
  className?: string
}

/** The tiny status chip of diagram views. */
export function LayoutChip({ text, checking = false, info = false, className }: LayoutChipProps) {
  // Checking wins when both flags are set, and neither gives the amber note. The word is also the
  // key into LOOKS.
  const state = checking ? 'checking' : info ? 'info' : 'note'
  return (
    <span
      role="status"
      data-layout-chip={state}
      className={cn(
        'inline-flex h-5 max-w-full items-center rounded-md border px-1.5 text-[0.6875rem] leading-none',
        LOOKS[state],
        className,
      )}
    >
      <span className="min-w-0 overflow-x-clip text-ellipsis whitespace-nowrap">{text}</span>
    </span>
  )
}
