import { type RefObject, useLayoutEffect, useState } from 'react'

/**
 * Whether the box hides a part of what it holds. Such a box has to be a tab stop, since WebKit gives the keyboard no
 * other way to scroll it; so it is known before the first paint. The slack is for boxes whose fractional sizes are rounded apart.
 */
export function useHidesSomething(box: RefObject<HTMLElement | null>, slackPx = 0): boolean {
  const [hides, setHides] = useState(false)
  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    const read = () =>
      setHides(
        element.scrollWidth > element.clientWidth + slackPx || element.scrollHeight > element.clientHeight + slackPx,
      )
    read()
    const sizes = new ResizeObserver(read)
    for (const observed of [element, ...element.children]) sizes.observe(observed)
    return () => sizes.disconnect()
  }, [box, slackPx])
  return hides
}
