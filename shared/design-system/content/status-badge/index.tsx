/*
 * Draws a short status in a rounded badge. The tone goes out as data attributes and its colours
 * come from CSS variables, while the size picks a set of classes. The accessible name is built
 * from the label's text and the title.
 */
import type { Word, WordOf } from '@quendal/design-system/attributes'
import { isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType, ReactNode } from 'react'

export const STATUS_TONES = ['neutral', 'info', 'success', 'warning', 'danger'] as const

export type StatusTone = Word<(typeof STATUS_TONES)[number]>

/**
 * The keys are also the type of the size prop. Without a known size the badge takes md, so that
 * key has to stay.
 */
const SIZES = {
  sm: 'h-5 gap-1 px-1.5 text-[0.6875rem] [&_svg]:size-3',
  md: 'h-6 gap-1.5 px-2 text-footnote [&_svg]:size-3.5',
  lg: 'h-7 gap-1.5 px-2.5 text-callout [&_svg]:size-4',
}

export interface StatusBadgeProps {
  label: ReactNode
  tone?: StatusTone
  icon?: ComponentType<{ className?: string; 'aria-hidden'?: boolean }>
  size?: WordOf<typeof SIZES>
  /** Says more, as the tip and in the name. */
  title?: string
  /**
   * Stands outside the truncated label, so a long label is shortened and this is not.
   */
  trailing?: ReactNode
  className?: string
}

export function StatusBadge({
  label,
  tone = 'neutral',
  icon: Icon,
  size,
  title,
  trailing,
  className,
}: StatusBadgeProps) {
  // A label may be an element, whose text has to be found another way. With the title "Card
  // expired", the label "Failed" gives the name "Failed: Card expired".
  const text = isText(label) ? String(label) : agentHintText(label)
  return (
    <span
      role="status"
      aria-label={title ? `${text ?? ''}: ${title}` : text}
      title={title}
      data-status-tone={tone}
      data-tone={tone}
      className={cn(
        'orvek-glyph-trim inline-flex max-w-full shrink-0 items-center whitespace-nowrap rounded-full border border-[hsl(var(--orvek-tone)/0.3)] bg-[hsl(var(--orvek-tone)/0.08)] font-semibold text-[hsl(var(--orvek-tone-ink))]',
        ownValue(SIZES, size) ?? SIZES.md,
        className,
      )}
    >
      {Icon && <Icon aria-hidden />}
      <span className="truncate">{label}</span>
      {trailing}
    </span>
  )
}
