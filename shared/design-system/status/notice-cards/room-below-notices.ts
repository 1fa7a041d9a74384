import { createListeners } from '@quendal/kit/listeners'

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

/** Of dialogs. They stand anywhere in the window. */
const footers = new Set<HTMLElement>()
const footerListeners = createListeners('[design-system] the place of the notices could not follow a dialog')

/** The `ref` of a dialog's buttons: notices that would lie over them stand above them. */
export function keepNoticesOff(footer: HTMLElement | null): (() => void) | undefined {
  if (!footer) return undefined
  footers.add(footer)
  footerListeners.tell()
  return () => {
    footers.delete(footer)
    footerListeners.tell()
  }
}

/** How finely a dialog is followed while it moves over the notices' place. */
const STEPS = Array.from({ length: 21 }, (_, step) => step / 20)

/** The `ref` of the notices: lifts them above the buttons that they would cover, wherever a dialog moves. */
export function followFooters(notices: HTMLElement | null): (() => void) | undefined {
  if (!notices) return undefined
  let covered: IntersectionObserver | undefined

  const follow = () => {
    covered?.disconnect()
    const lifts = new Map<Element, number>()
    const lift = () => notices.style.setProperty('margin-bottom', `${Math.max(0, ...lifts.values())}px`)
    if (!notices.hasChildNodes() || footers.size === 0) return lift()
    const { left, right, height } = notices.getBoundingClientRect()
    const bottom = Number.parseFloat(getComputedStyle(notices).bottom) || 0
    // Where they stand while nothing is in their way.
    const place = [innerHeight - bottom - height, innerWidth - right, bottom, left]
    covered = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting, boundingClientRect } of entries) {
          lifts.set(target, isIntersecting ? innerHeight - bottom - boundingClientRect.top : 0)
        }
        lift()
      },
      { root: document, rootMargin: place.map((px) => `${-px}px`).join(' '), threshold: STEPS },
    )
    for (const footer of footers) covered.observe(footer)
  }

  const sizes = new ResizeObserver(follow)
  sizes.observe(notices)
  const unsubscribe = footerListeners.subscribe(follow)
  window.addEventListener('resize', follow)
  return () => {
    covered?.disconnect()
    sizes.disconnect()
    unsubscribe()
    window.removeEventListener('resize', follow)
  }
}
