/*
 * Draws the small picture or icon that stands beside a text, and nothing without a mark. An image
 * source wins over a node, and assistive technology hears neither.
 */
import { cn } from '@quendal/design-system/cn'
import type { SummaryCardMark } from './body'

export function Mark({ mark }: { mark: SummaryCardMark | undefined }) {
  if (!mark) return null
  return (
    <span
      aria-hidden
      data-summary-card-mark=""
      className={cn(
        'inline-grid size-5 shrink-0 place-items-center overflow-hidden bg-muted align-middle [&>svg]:size-4',
        mark.round ? 'rounded-full' : 'rounded-sm',
      )}
    >
      {mark.src ? <img src={mark.src} alt="" loading="lazy" className="size-full object-cover" /> : mark.node}
    </span>
  )
}
