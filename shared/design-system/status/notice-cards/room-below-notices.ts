/** How much of the window's bottom notices leave free. */
const ROOM = '--orvek-notices-bottom'

/** The bars that stand at the bottom of the window, each with its height. */
const bars = new Map<HTMLElement, number>()

function keepRoom(): void {
  const { style } = document.documentElement
  if (bars.size === 0) style.removeProperty(ROOM)
  else style.setProperty(ROOM, `${Math.max(...bars.values())}px`)
}

/**
 * The `ref` of a bar at the bottom of the window: notices stand above it, however high it grows, so that they never cover
 * its buttons.
 */
export function keepNoticesAbove(bar: HTMLElement | null): (() => void) | undefined {
  if (!bar) return undefined
  const sizes = new ResizeObserver(() => {
    bars.set(bar, bar.offsetHeight)
    keepRoom()
  })
  sizes.observe(bar)
  return () => {
    sizes.disconnect()
    bars.delete(bar)
    keepRoom()
  }
}
