import { useLayoutEffect, useState } from 'react'

type Side = 'top' | 'right' | 'bottom' | 'left'

/**
 * The side asked for, or the bottom when a panel that opens sideways was placed partly outside the window: Radix only
 * tries the opposite side, and then gives up. Mount the caller for one opening.
 */
export function useSideWithRoom(side: Side | undefined, panel: HTMLElement | null): Side | undefined {
  const [cramped, setCramped] = useState(false)
  const isSideways = side === 'left' || side === 'right'
  useLayoutEffect(() => {
    const wrapper = isSideways && !cramped ? panel?.parentElement : null
    if (!wrapper) return
    const placings = new MutationObserver(() => {
      const { left, right } = wrapper.getBoundingClientRect()
      if (left < 0 || right > window.innerWidth) setCramped(true)
    })
    placings.observe(wrapper, { attributeFilter: ['style'] })
    return () => placings.disconnect()
  }, [panel, isSideways, cramped])
  return isSideways && cramped ? 'bottom' : side
}
