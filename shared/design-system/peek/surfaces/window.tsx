import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useState } from 'react'
import { FloatingPeekWindow, type PeekWindowPosition } from './floating-window'
import { type PeekSurfaceProps, useShowsAsSheet } from './presentation'
import { PeekSheetBody } from './sheet'

const InlineContext = sharedContext('@quendal/design-system/peek-inline', false)

/** Every `PeekWindow` inside draws its card in place, for a host that has a pane of its own for it. */
export function PeekInlineProvider({ children }: { children?: ReactNode }) {
  return <InlineContext value>{children}</InlineContext>
}

export interface PeekWindowProps extends PeekSurfaceProps {
  open: boolean
  onClose(): void
  /** In viewport pixels. */
  initialPosition?: PeekWindowPosition
}

/** A card in a window that can be dragged by its header, and opens again where it was left. */
export function PeekWindow({ open, onClose, initialPosition, presentation, children, ...sheet }: PeekWindowProps) {
  const [position, setPosition] = useState(initialPosition)
  const asSheet = useShowsAsSheet(open, presentation)
  if (use(InlineContext)) {
    return open ? (
      <div
        data-peek-inline=""
        className="flex h-full min-h-0 flex-col overflow-y-auto *:data-orvek-peek-card:w-full! *:data-orvek-peek-card:max-w-full!"
      >
        {children}
      </div>
    ) : null
  }
  if (asSheet) {
    return (
      <PeekSheetBody {...sheet} open={open} onOpenChange={(next) => next || onClose()}>
        {children}
      </PeekSheetBody>
    )
  }
  return open ? (
    <FloatingPeekWindow position={position} onMove={setPosition} onClose={onClose}>
      {children}
    </FloatingPeekWindow>
  ) : null
}
