import { type ReactNode, useEffect, useRef, useState } from 'react'
import { scrollAreaOf } from './scroll-area'

export const ROWS_OF_GROUP = 20
const NEAR = '400px 0px'

interface NearbyRowsProps {
  /** There is no other group. */
  isOnly: boolean
  isFirst: boolean
  /** One of them is to have the keyboard. */
  isWanted: boolean
  /** Of all rows together, in pixels, while nothing is known of them. */
  height: number
  className: string
  children(): ReactNode
}

/**
 * Draws a group of rows while it is near what is seen. Each row has a dozen controls, and a table may have thousands of rows.
 * No list of a library does it, since this one scrolls together with the fields above and below.
 */
export function NearbyRows({ isOnly, isFirst, isWanted, height, className, children }: NearbyRowsProps) {
  const group = useRef<HTMLDivElement>(null)
  const [isNear, setNear] = useState(isFirst)
  const [lastHeight, setLastHeight] = useState(height)
  if (isWanted && !isNear) setNear(true)
  useEffect(() => {
    const element = group.current
    if (isOnly || !element) return
    const observer = new IntersectionObserver(
      (entries) => {
        const isSeen = entries.at(-1)?.isIntersecting ?? false
        if (!isSeen && element.contains(document.activeElement)) return
        if (!isSeen) setLastHeight(element.offsetHeight)
        setNear(isSeen)
      },
      { root: scrollAreaOf(element), rootMargin: NEAR },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [isOnly])
  const isDrawn = isOnly || isNear
  return (
    <div ref={group} className={className} style={isDrawn ? undefined : { height: lastHeight }}>
      {isDrawn && children()}
    </div>
  )
}
