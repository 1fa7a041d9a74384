/*
 * Draws one fact with an optional glyph before it and a quieter line below.
 */
import { isGiven, plainTextOf } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { LineGlyph, type PeekGlyph } from './glyph'

interface PeekLineProps {
  icon?: PeekGlyph
  meta?: ReactNode
  tone?: 'content' | 'muted'
  wrap?: boolean
  children?: ReactNode
}

/** One fact. */
export function PeekLine({ icon, meta, tone = 'content', wrap = false, children }: PeekLineProps) {
  // Shared by both lines. An unwrapped line may be cut, so its full plain text becomes the
  // tooltip; a wrapped one needs none. Text direction is judged for each line separately.
  const line = (content: ReactNode, className?: string) => (
    <div dir="auto" title={wrap ? undefined : plainTextOf(content)} className={cn(!wrap && 'truncate', className)}>
      {content}
    </div>
  )
  return (
    <div className={cn('flex gap-2', tone === 'muted' && 'orvek-peek-meta')}>
      <LineGlyph glyph={icon} />
      <div className="min-w-0 flex-1">
        {line(children)}
        {isGiven(meta) && line(meta, 'orvek-peek-meta')}
      </div>
    </div>
  )
}
