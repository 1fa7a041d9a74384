import { Button, type ButtonProps } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { PanelLeftGlyph } from '@quendal/icons/glyphs'
import { useSidebar } from './provider'

export function SidebarTrigger({ className, onClick, ...props }: ButtonProps) {
  const { toggleSidebar } = useSidebar()
  return (
    <Button
      data-sidebar="trigger"
      data-slot="sidebar-trigger"
      variant="ghost"
      size="icon"
      className={cn('size-7', className)}
      onClick={(event) => {
        onClick?.(event)
        toggleSidebar()
      }}
      {...props}
    >
      <PanelLeftGlyph />
      <span className="sr-only">Toggle Sidebar</span>
    </Button>
  )
}
