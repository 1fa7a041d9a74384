import { useIsMobile } from '@quendal/kit/media-query'
import type { ReactNode } from 'react'

interface OverlayState {
  open: boolean
  onOpenChange: (open: boolean) => void
}

interface AdaptiveOverlayProps extends OverlayState {
  desktop(state: OverlayState): ReactNode
  phone(state: OverlayState): ReactNode
}

/** One open state for an overlay that has another form on phones. Both stay mounted, and at most one is open. */
export function AdaptiveOverlay({ open, onOpenChange, desktop, phone }: AdaptiveOverlayProps) {
  const isPhone = useIsMobile()
  return (
    <>
      {desktop({ open: open && !isPhone, onOpenChange })}
      {phone({ open: open && isPhone, onOpenChange })}
    </>
  )
}
