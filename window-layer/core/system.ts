import type { Bounds, Display, Displays } from '../port'
import type { SystemState } from '../wire'

const SOME_SCREEN: Bounds = { x: 0, y: 0, width: 1280, height: 800 }
const SOME_DISPLAY: Display = { bounds: SOME_SCREEN, workArea: SOME_SCREEN }

/** How far two spans overlap; below zero, the gap between them. */
const overlap = (start: number, length: number, otherStart: number, otherLength: number) =>
  Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart)

/** The shared area, or the distance below zero. */
function closeness(one: Bounds, other: Bounds): number {
  const across = overlap(one.x, one.width, other.x, other.width)
  const down = overlap(one.y, one.height, other.y, other.height)
  return across > 0 && down > 0 ? across * down : -Math.hypot(Math.min(across, 0), Math.min(down, 0))
}

/** What the host last said of the computer; a plain guess until it is ready. */
export class System implements Displays {
  state: SystemState = { displays: [], dark: false, textScale: 1, online: true, notifications: false, menuBarHeight: 0 }

  primary(): Display {
    return this.state.displays[0] ?? SOME_DISPLAY
  }

  matching(bounds: Bounds): Display {
    return this.state.displays.reduce(
      (best, display) => (closeness(bounds, display.bounds) > closeness(bounds, best.bounds) ? display : best),
      this.primary(),
    )
  }
}
