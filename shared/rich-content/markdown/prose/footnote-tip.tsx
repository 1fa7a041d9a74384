import { usePortalContainer } from '@quendal/design-system/layers'
import { useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'

const GAP = 6
const EDGE = 8
/** Its width of 20 rem at the usual text size, with an edge on both sides. */
const ROOM_NEEDED = 336

interface FootnoteTipProps {
  text: string
  link: Element
}

/** What a note says, beside the number that refers to it. */
export function FootnoteTip({ text, link }: FootnoteTipProps) {
  const ref = useRef<HTMLSpanElement>(null)
  const container = usePortalContainer()
  useLayoutEffect(() => {
    const tip = ref.current
    if (!tip) return
    const { top, bottom, left } = link.getBoundingClientRect()
    const above = top - GAP - EDGE
    const below = innerHeight - bottom - GAP - EDGE
    const isBelow = tip.offsetHeight <= below || below >= above
    Object.assign(tip.style, {
      left: `${Math.max(EDGE, Math.min(left, innerWidth - ROOM_NEEDED))}px`,
      maxHeight: `${isBelow ? below : above}px`,
      ...(isBelow ? { top: `${bottom + GAP}px` } : { bottom: `${innerHeight - top + GAP}px` }),
    })
  }, [link])
  return createPortal(
    <span
      ref={ref}
      role="tooltip"
      className="wrap-anywhere pointer-events-none fixed z-100 w-80 max-w-[calc(100vw-16px)] overflow-hidden rounded-md bg-popover px-3 py-2 text-popover-foreground text-xs shadow-popover"
    >
      {text}
    </span>,
    container ?? document.body,
  )
}
