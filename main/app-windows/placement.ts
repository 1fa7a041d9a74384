import type { Bounds, CancelTimer, Clock, DesktopWindow, Displays } from '@quendal/window-layer/port'

const CASCADE_PX = 28
const SAME_ORIGIN_PX = 4
const MOST_STEPS = 64
/** What a new window leaves free of the work area, along each axis. */
const MARGIN_PX = 112

const SETTLED_AFTER_MS = 400

export interface Surroundings {
  /** Where the app's window was last. */
  readonly last: Bounds | undefined
  /** The window that a new one is set off from. */
  readonly front: Bounds | undefined
  readonly others: readonly Bounds[]
}

export function boundsFor(displays: Displays, { last, front, others }: Surroundings): Bounds {
  if (last && onAScreen(displays, last)) return atFreeOrigin(last, displays.matching(last).workArea, others)
  const area = (front ? displays.matching(front) : displays.primary()).workArea
  const width = Math.max(800, Math.min(1280, area.width - MARGIN_PX))
  const height = Math.max(600, Math.min(860, area.height - MARGIN_PX))
  const x = front ? front.x + CASCADE_PX : area.x + Math.max(0, Math.round((area.width - width) / 2))
  const y = front ? front.y + CASCADE_PX : area.y + Math.max(0, Math.round((area.height - height) / 2))
  return atFreeOrigin({ x, y, width, height }, area, others)
}

/** Steps down and to the right until it hides no other window's corner. */
function atFreeOrigin({ x, y, width, height }: Bounds, area: Bounds, others: readonly Bounds[]): Bounds {
  const near = (one: number, other: number) => Math.abs(one - other) <= SAME_ORIGIN_PX
  const taken = () => others.some((other) => near(other.x, x) && near(other.y, y))
  for (let step = 0; step < MOST_STEPS && taken(); step++) {
    x += CASCADE_PX
    y += CASCADE_PX
    if (y + height > area.y + area.height) y = area.y
    if (x + width > area.x + area.width) x = area.x
  }
  return { x, y, width, height }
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
