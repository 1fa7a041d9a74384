import type { Bounds, CancelTimer, Clock, DesktopWindow, Displays, Size } from '@quendal/window-layer/port'

const CASCADE_PX = 28
const SAME_ORIGIN_PX = 4
const MOST_STEPS = 64
/** What a new window leaves free of the work area, along each axis. */
const MARGIN_PX = 112
/**
 * Room for title bar and borders. Nobody knows their size before there is a window, but window managers push a window
 * back until they too are on the screen, and would push several to the same place.
 */
const FRAME_PX: Size = { width: 16, height: 48 }

const SETTLED_AFTER_MS = 400

export interface Surroundings {
  /** Where the app's window was last. */
  readonly last: Bounds | undefined
  /** The window that a new one is set off from. */
  readonly front: Bounds | undefined
  readonly others: readonly Bounds[]
}

export function boundsFor(displays: Displays, { last, front, others }: Surroundings): Bounds {
  if (last && onAScreen(displays, last)) {
    const { workArea } = displays.matching(last)
    const inside = fitted(last, workArea)
    // The window manager may move a window that reaches past the screen, to anywhere between `last` and `inside`.
    return isTaken(last, others, inside) ? atFreeOrigin(inside, workArea, others) : last
  }
  const area = (front ? displays.matching(front) : displays.primary()).workArea
  const width = Math.max(800, Math.min(1280, area.width - MARGIN_PX))
  const height = Math.max(600, Math.min(860, area.height - MARGIN_PX))
  const x = front ? front.x + CASCADE_PX : area.x + Math.max(0, Math.round((area.width - width) / 2))
  const y = front ? front.y + CASCADE_PX : area.y + Math.max(0, Math.round((area.height - height) / 2))
  return atFreeOrigin(fitted({ x, y, width, height }, area), area, others)
}

/** The furthest that a window can stand to the right and down, and still be on the screen as a whole. */
function lastOrigin({ width, height }: Size, area: Bounds): Pick<Bounds, 'x' | 'y'> {
  return {
    x: Math.max(area.x, area.x + area.width - width - FRAME_PX.width),
    y: Math.max(area.y, area.y + area.height - height - FRAME_PX.height),
  }
}

function fitted(bounds: Bounds, area: Bounds): Bounds {
  const { x, y } = lastOrigin(bounds, area)
  return { ...bounds, x: Math.max(area.x, Math.min(bounds.x, x)), y: Math.max(area.y, Math.min(bounds.y, y)) }
}

/** Whether another window has its corner there, or anywhere between there and `other`. */
function isTaken(place: Bounds, windows: readonly Bounds[], other = place): boolean {
  const isBetween = (at: number, one: number, two: number) =>
    at >= Math.min(one, two) - SAME_ORIGIN_PX && at <= Math.max(one, two) + SAME_ORIGIN_PX
  return windows.some(({ x, y }) => isBetween(x, place.x, other.x) && isBetween(y, place.y, other.y))
}

/** Steps down and to the right until it hides no other window's corner. */
function atFreeOrigin(wanted: Bounds, area: Bounds, others: readonly Bounds[]): Bounds {
  const last = lastOrigin(wanted, area)
  let place = wanted
  for (let step = 0; step < MOST_STEPS && isTaken(place, others); step++) {
    const [x, y] = [place.x + CASCADE_PX, place.y + CASCADE_PX]
    place = { ...place, x: x > last.x ? area.x : x, y: y > last.y ? area.y : y }
  }
  return place
}

/** Whether enough of it shows to be grabbed, since its display may have been unplugged. */
function onAScreen(displays: Displays, bounds: Bounds): boolean {
  const area = displays.matching(bounds).workArea
  const across = Math.min(bounds.x + bounds.width, area.x + area.width) - Math.max(bounds.x, area.x)
  const down = Math.min(bounds.y + bounds.height, area.y + area.height) - Math.max(bounds.y, area.y)
  return across > 120 && down > 80
}

/** Tells where the window stands once a move or resize has settled, and when the person closes it. */
export function keepBounds(clock: Clock, window: DesktopWindow, save: (bounds: Bounds) => void): void {
  let cancelTimer: CancelTimer | undefined
  const saveNow = () => {
    cancelTimer?.()
    if (!window.isMinimized() && !window.isFullScreen()) save(window.normalBounds())
  }
  const saveSoon = () => {
    cancelTimer?.()
    cancelTimer = clock.after(SETTLED_AFTER_MS, saveNow)
  }
  window.on('moved', saveSoon)
  window.on('resized', saveSoon)
  window.on('closing', saveNow)
  window.once('closed', () => cancelTimer?.())
}
