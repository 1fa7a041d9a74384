import { Sheet, SheetContent, SheetDescription, SheetHeader, SheetTitle } from '@quendal/design-system/sheet'
import type { CSSProperties, ReactNode } from 'react'

interface SidebarPhoneSheetProps {
  open: boolean
  onOpenChange(open: boolean): void
  side: 'left' | 'right'
  className: string
  children: ReactNode
}

export function SidebarPhoneSheet({ open, onOpenChange, side, className, children }: SidebarPhoneSheetProps) {
  return (
    <Sheet open={open} onOpenChange={onOpenChange}>
      <SheetContent
        data-sidebar="sidebar"
        data-slot="sidebar"
        data-mobile="true"
        side={side}
        padding="none"
        hideCloseButton
        className={`${className} w-(--sidebar-width) p-0`}
        style={{ '--sidebar-width': '18rem' } as CSSProperties}
      >
        <SheetHeader className="sr-only">
          <SheetTitle>Sidebar</SheetTitle>
          <SheetDescription>Displays the mobile sidebar.</SheetDescription>
        </SheetHeader>
        <div className="flex h-full w-full flex-col">{children}</div>
      </SheetContent>
    </Sheet>
  )
}
