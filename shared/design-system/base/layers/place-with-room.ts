import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'

type Side = 'top' | 'right' | 'bottom' | 'left'

/** With less room, a panel of any height would be read line by line. */
const LOW_PX = 320

/** Whether the panel is cut beside its anchor, and would be whole over it, or at least much higher. */
function isCutBesideAnchor(panel: HTMLElement, wrapper: HTMLElement): boolean {
  const room = Number.parseFloat(wrapper.style.getPropertyValue('--radix-popper-available-height'))
  const whole = panel.offsetHeight + panel.scrollHeight - panel.clientHeight
  // A panel that is lower than the room has a limit of its own.
  return panel.offsetHeight > room - 1 && whole > room + 1 && (whole <= window.innerHeight || room < LOW_PX)
}

/**
 * Where a panel goes for which Radix finds no room: it only tries the opposite side, and then gives up. One that opens
 * sideways and was placed partly outside the window goes to the bottom. One that would be cut above and below its anchor
 * lies over it, if it has the keyboard: people still need to see a field in which they type, or what they point at. Mount
 * the caller for one opening.
 */
export function usePlaceWithRoom(side: Side | undefined, panel: HTMLElement | null) {
  const [isBelow, setIsBelow] = useState(false)
  const [overFrom, setOverFrom] = useState<Side>()
  const isSideways = !isBelow && (side === 'left' || side === 'right')
  useLayoutEffect(() => {
    const wrapper = panel?.parentElement
    if (!wrapper || overFrom) return
    function findRoom(): void {
      if (!panel || !wrapper) return
      const { left, right, bottom } = wrapper.getBoundingClientRect()
      // While it is measured it stands above the window.
      if (bottom <= 0) return
      if (isSideways) {
        if (left < 0 || right > window.innerWidth) setIsBelow(true)
      } else if (panel.contains(document.activeElement) && isCutBesideAnchor(panel, wrapper)) {
        outdatePresses()
        // At once, and from the side where it is: it would else be seen to jump there.
        flushSync(() => setOverFrom(panel.dataset.side as Side))
      }
    }
    const placings = new MutationObserver(findRoom)
    placings.observe(wrapper, { attributeFilter: ['style'] })
    return () => placings.disconnect()
  }, [panel, isSideways, overFrom])
  return { side: overFrom ?? (isBelow ? 'bottom' : side), collisionStrategy: overFrom && 'shift' } as const
}
