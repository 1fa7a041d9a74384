import { cn } from '@quendal/design-system/cn'
import { type ComponentProps, createContext, use } from 'react'
import { createPortal } from 'react-dom'
import { useSidebar } from './provider'

/** What surrounds the column. The rail stands there, since a column that has left the page is out of reach. */
export const RailPlaceContext = createContext<HTMLElement | null>(null)

/** A strip along the column's inner edge that opens and closes it. The keyboard has the trigger. */
export function SidebarRail({ className, onClick, ...props }: ComponentProps<'button'>) {
  const { toggleSidebar, isMobile } = useSidebar()
  const place = use(RailPlaceContext)
  if (isMobile) return null
  const rail = (
    <button
      type="button"
      data-sidebar="rail"
      data-slot="sidebar-rail"
      tabIndex={-1}
      aria-label="Toggle Sidebar"
      title="Toggle Sidebar"
      className={cn(
        'absolute inset-y-0 z-20 hidden w-4 after:absolute after:inset-y-0 after:left-1/2 after:w-0.5 after:transition-colors after:duration-100 hover:after:bg-border sm:flex',
        'group-data-[side=left]:-end-2 group-data-[side=left]:cursor-w-resize group-data-[side=left]:group-data-[collapsible=offcanvas]:-end-4',
        'group-data-[side=right]:-start-2 group-data-[side=right]:cursor-e-resize group-data-[side=right]:group-data-[collapsible=offcanvas]:-start-4',
        'group-data-[side=left]:group-data-[state=collapsed]:cursor-e-resize group-data-[side=right]:group-data-[state=collapsed]:cursor-w-resize',
        className,
      )}
      onClick={(event) => {
        onClick?.(event)
        toggleSidebar()
      }}
      {...props}
    />
  )
  return place ? createPortal(rail, place) : rail
}
