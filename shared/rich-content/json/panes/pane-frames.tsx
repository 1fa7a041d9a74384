import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { JsonPaneBody } from '../viewer/bars'
import type { JsonViewContext } from '../viewer/context'

interface PaneProps {
  ctx: Pick<JsonViewContext, 'fill' | 'bodyHeight'>
  className?: string
  children: ReactNode
}

/** A body that scrolls, at most as high as the viewer's. */
export const PaneScroll = ({ ctx, className, children }: PaneProps) => (
  <JsonPaneBody fill={ctx.fill} maxHeight={ctx.bodyHeight} className={className}>
    {children}
  </JsonPaneBody>
)

/** A column exactly as high as the viewer's body, for a view that scrolls by itself. */
export const PaneFrame = ({ ctx, className, children }: PaneProps) => (
  <div
    style={ctx.fill ? undefined : { height: ctx.bodyHeight }}
    className={cn('flex min-h-0 flex-col bg-background', ctx.fill && 'flex-1', className)}
  >
    {children}
  </div>
)

/** A table that fills a pane needs no frame of its own. */
export const FLUSH_TABLE_CLASS = '*:data-[slot=data-table]:rounded-none *:data-[slot=data-table]:border-0'
