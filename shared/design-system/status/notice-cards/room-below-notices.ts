import { useLayoutEffect } from 'react'

const ROOM = '--orvek-notices-bottom'

/** How many bars stand at the bottom of the window. */
let bars = 0

/** Keeps notices above a bar at the bottom of the window while it stands there, so that they never cover its buttons. */
export function useRoomBelowNotices(isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown) return
    const { style } = document.documentElement
    bars += 1
    style.setProperty(ROOM, 'calc(4.5rem + var(--covered-bottom, 0px))')
    return () => {
      bars -= 1
      if (bars === 0) style.removeProperty(ROOM)
    }
  }, [isShown])
}
