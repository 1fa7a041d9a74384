import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ReactNode } from 'react'
import { KitNotices } from './notices/stack'

/** The remaining attributes and the reference go to the scrolling page. */
export interface PageFrameProps extends ComponentProps<'div'> {
  /** What kind of page it is. Each takes the full width. */
  width?: 'form' | 'wide' | 'full'
  header?: ReactNode
  /** Banners for the floating stack. */
  notices?: ReactNode
  sidebar?: ReactNode
  scopeBar?: ReactNode
  footer?: ReactNode
  /** Without padding and gaps, and at least as high as the page. */
  flush?: boolean
}

export function PageFrame({
  width = 'wide',
  header,
  notices,
  sidebar,
  scopeBar,
  footer,
  flush,
  className,
  children,
  ...props
}: PageFrameProps) {
  const frame = (
    <div data-slot="page-frame" className="relative flex h-full min-w-0 flex-1 flex-col bg-content">
      {scopeBar && (
        <div data-slot="page-scope-bar" className="flex h-control-lg shrink-0 items-center gap-2 border-b px-3">
          {scopeBar}
        </div>
      )}
      <div
        data-slot="page"
        data-width={width}
        data-flush={flush ? '' : undefined}
        className={cn('min-h-0 flex-1 overflow-y-auto bg-content', className)}
        {...props}
      >
        <div className={cn('flex w-full flex-col', flush ? 'min-h-full' : 'gap-5 px-5 pt-3 pb-5')}>
          {header}
          {children}
        </div>
      </div>
      {footer && (
        <div data-slot="page-footer" className="flex shrink-0 flex-col border-t bg-content">
          {footer}
        </div>
      )}
      <KitNotices data-page-notices="">{notices}</KitNotices>
    </div>
  )
  if (!sidebar) return frame
  return (
    <div data-slot="page-split" className="flex h-full bg-content">
      <div data-slot="page-sidebar" className="flex w-44 shrink-0 flex-col overflow-y-auto border-r py-2">
        {sidebar}
      </div>
      {frame}
    </div>
  )
}
