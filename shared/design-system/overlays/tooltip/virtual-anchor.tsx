import { cn } from '@quendal/design-system/cn'
import { MAX_WIDTH_EXTENTS } from '@quendal/design-system/extents'
import { clamp, type Rect } from '@quendal/design-system/window-drag/rects'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { TITLE_TOOLTIP_Z } from './attributes'

export interface VirtualAnchorTooltipProps {
  virtualAnchor: Rect
  side?: 'top' | 'bottom'
  sideOffset?: number
  collisionPadding?: number
  /** Replaces the tooltip's look. */
  className?: string
  children?: ReactNode
}

/** A tip at a rectangle that is no element, such as a point of a chart. It is open while mounted. */
export function VirtualAnchorTooltip(props: VirtualAnchorTooltipProps) {
  const { virtualAnchor: anchor, sideOffset = 4, collisionPadding = 8, className, children } = props
  const below = props.side === 'bottom'
  const box = useRef<HTMLDivElement>(null)

  // After every draw: the content decides the width.
  useLayoutEffect(() => {
    if (!box.current) return
    const { offsetWidth: width, style } = box.current
    const centred = anchor.x + (anchor.width - width) / 2
    style.left = `${clamp(centred, collisionPadding, window.innerWidth - width - collisionPadding)}px`
    style.visibility = 'visible'
  })

  return (
    <div
      ref={box}
      role="tooltip"
      data-side={below ? 'bottom' : 'top'}
      className={className ?? cn('orvek-tooltip', MAX_WIDTH_EXTENTS.xs)}
      style={{
        position: 'fixed',
        width: 'max-content',
        visibility: 'hidden',
        zIndex: TITLE_TOOLTIP_Z,
        top: below ? anchor.y + anchor.height + sideOffset : anchor.y - sideOffset,
        transform: below ? undefined : 'translateY(-100%)',
      }}
    >
      {children}
    </div>
  )
}
