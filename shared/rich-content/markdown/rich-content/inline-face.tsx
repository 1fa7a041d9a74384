/*
 * Frames inline content with spans alone, which keeps it valid inside a paragraph or a button.
 */
import { cn } from '@quendal/design-system/cn'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import type { ReactNode } from 'react'

/**
 * A block that is an only child stays in its line. Among siblings it gets a line of its own,
 * except a table, which keeps its table display.
 */
const LOOK =
  'rich-content-inline min-w-0 wrap-anywhere [&>[data-rc-block]:not(:only-child):not([role=table])]:block [&>[data-rc-block]+[data-rc-block]]:mt-1'

/** Around all that stands in a line. */
export const InlineFace = ({ className, children }: { className?: string; children: ReactNode }) => (
  <span data-rich-content="inline" className={cn(LOOK, className)}>
    {children}
  </span>
)

export const PlainParagraph = ({ text, isWaiting }: { text: string; isWaiting?: boolean }) => (
  <span data-rc-block="" data-rich-content-host-loading={isWaiting ? '' : undefined} className="rc-inline-p">
    {withNumbersInOrder(text)}
  </span>
)
