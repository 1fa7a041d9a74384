import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

/** Stands where the page around cannot draw something, and says what. An empty place would look like a fault. */
export const StandIn = ({ what, className, children }: { what: string; className?: string; children: ReactNode }) => (
  <div
    data-applet-stand-in={what}
    className={cn(
      'wrap-anywhere rounded-control border border-border border-dashed px-3 py-2 text-muted-foreground text-sm',
      className,
    )}
  >
    {children}
  </div>
)
