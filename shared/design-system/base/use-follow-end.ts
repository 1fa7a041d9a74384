import { type RefObject, useEffect, useRef } from 'react'

/** A reader who is so near to the end wants to see what comes. */
const NEAR_END_PX = 40

/** Keeps the end of the box in sight while it grows, unless the person has scrolled away from it. */
export function useFollowEnd(): RefObject<HTMLDivElement | null> {
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const element = box.current
    const content = element?.firstElementChild
    if (!element || !content) return
    let isFollowing = true
    let [lastTop, lastHeight] = [0, 0]
    const note = () => {
      lastTop = element.scrollTop
      lastHeight = element.scrollHeight
    }
    const look = () => {
      const isNearEnd = element.scrollHeight - element.scrollTop - element.clientHeight < NEAR_END_PX
      // The answer may have grown since the box was last moved, so only a way back up is the person's. One that has
      // become shorter for a moment, as when a card takes the place of its source, moves the box up by itself.
      if (isNearEnd) isFollowing = true
      else if (element.scrollTop < lastTop && element.scrollHeight === lastHeight) isFollowing = false
      note()
    }
    const grown = new ResizeObserver(() => {
      if (isFollowing) element.scrollTop = element.scrollHeight
      note()
    })
    grown.observe(content)
    element.addEventListener('scroll', look, { passive: true })
    return () => {
      grown.disconnect()
      element.removeEventListener('scroll', look)
    }
  }, [])
  return box
}
