/*
 * Lays out the middle of a card and decides what scrolls. A landscape card with an aside gets two
 * columns that scroll apart from each other; otherwise the aside follows the children in one
 * column. The skeleton shares the column's spacing, so it can stand in while the card loads.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import type { ReactNode } from 'react'
import { densitySpacing, type PeekState, usePeekContext } from './contexts'
import { markAsPart } from './part-marks'
import { PeekRule } from './rule'
import { ScrollBox } from './scroll-box'

/**
 * The widths double as React keys below, so each must be different.
 */
const SKELETON_WIDTHS = ['1/3', 'full', '3/4', '1/2']

function columnClass(card: PeekState): string {
  const { side, body } = densitySpacing(card)
  return cn('orvek-peek-column', side, body)
}

interface PeekBodyProps {
  children?: ReactNode
  /** Beside the rest in a landscape card, else after it. */
  aside?: ReactNode
}

/**
 * The mark is how PeekCard recognises the body among its children and swaps it for the skeleton
 * while loading.
 */
export const PeekBody = /* @__PURE__ */ markAsPart('body', function PeekBody({ children, aside }: PeekBodyProps) {
  const card = usePeekContext()
  const column = columnClass(card)
  if (card.orientation === 'landscape' && isGiven(aside)) {
    return (
      <div
        data-orvek-peek-body=""
        className="grid grid-cols-[minmax(0,3fr)_auto_minmax(0,2fr)] grid-rows-[minmax(0,1fr)]"
      >
        <ScrollBox className={column}>{children}</ScrollBox>
        <PeekRule vertical />
        <ScrollBox className={cn(column, card.inline && 'ps-3')}>{aside}</ScrollBox>
      </div>
    )
  }
  // A sheet already scrolls as a whole in SheetLayout, and an inline card flows with its page, so
  // neither gets a scroller of its own here.
  const Column = card.sheet || card.inline ? 'div' : ScrollBox
  return (
    <Column data-orvek-peek-body="" className={column}>
      {children}
      {aside}
    </Column>
  )
})

export function PeekBodySkeleton() {
  return (
    <div className={cn(columnClass(usePeekContext()), 'min-h-0 flex-auto overflow-hidden')}>
      {SKELETON_WIDTHS.map((width) => (
        <Skeleton key={width} shape="line" motion="shimmer" width={width} />
      ))}
    </div>
  )
}
