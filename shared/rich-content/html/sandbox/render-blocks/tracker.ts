/*
 * Measures each registered hole, its visible part and what covers it, and posts a view when it
 * differs enough from the last one posted. Adding a hole, observers and window events ask for a
 * pass, and requests made before it runs are merged into one. After a pass that posted something,
 * passes repeat until the holes have been still for a while, which follows animations that raise
 * no event on the way. `refresh` measures in the same call, and after `stop` nothing is measured
 * or posted.
 */
import type { HoleBox, HoleView } from './views'

export interface HoleTracker {
  add(holeId: string, element: Element): void
  remove(holeId: string): void
  /** Measures at once. */
  refresh(): void
  stop(): void
}

/**
 * Tells where the holes of a framed page lie, whenever that changes. It runs in the framed page and travels there as text,
 * `String(renderBlockTracker)`, so it can use nothing but its arguments.
 */
export function renderBlockTracker(
  win: Window & typeof globalThis,
  post: (holeId: string, view: HoleView) => void,
): HoleTracker {
  // These constants stay inside because the function travels as text. Five by five points find at
  // most 25 covers, which is also the most that `isHoleView` accepts, so the two limits have to
  // change together.
  const pointsPerSide = 5
  const leastChange = 0.5
  const settleMs = 500
  const offscreenMs = 100
  const { document } = win
  const root = document.documentElement
  // `view` is the last one posted, not the last one measured.
  const holes = new Map<string, { readonly element: Element; view?: HoleView }>()
  let isStopped = false

  const now = () => (win.performance ?? win.Date).now()
  const rounded = (value: number) => Math.round(value * 100) / 100
  const roundedBox = ({ x, y, width, height }: HoleBox): HoleBox => ({
    x: rounded(x),
    y: rounded(y),
    width: rounded(width),
    height: rounded(height),
  })

  function boxOf(element: Element): HoleBox {
    const { left, top, width, height } = element.getBoundingClientRect()
    return { x: left, y: top, width: Math.max(0, width), height: Math.max(0, height) }
  }
  /** What two boxes share; without a size when they don't overlap. */
  function cut(one: HoleBox, other: HoleBox): HoleBox {
    const x = Math.max(one.x, other.x)
    const y = Math.max(one.y, other.y)
    const width = Math.min(one.x + one.width, other.x + other.width) - x
    const height = Math.min(one.y + one.height, other.y + other.height) - y
    // Boxes from 0 to 100 and from 60 to 160 share 60 to 100, a width of 40. Boxes that lie apart
    // would give a negative size, which `isHoleView` refuses, so both sides become 0.
    return width < 0 || height < 0 ? { x, y, width: 0, height: 0 } : { x, y, width, height }
  }

  function clipOf(element: Element, rect: HoleBox): HoleBox {
    const viewport = {
      x: 0,
      y: 0,
      width: root.clientWidth || win.innerWidth,
      height: root.clientHeight || win.innerHeight,
    }
    let clip = cut(rect, viewport)
    // Each ancestor that clips can only make the visible part smaller. Body and root are passed
    // over, as the viewport has been applied already.
    for (let box = element.parentElement; box && box !== document.body && box !== root; box = box.parentElement) {
      const { overflowX, overflowY } = win.getComputedStyle(box)
      if (overflowX === 'visible' && overflowY === 'visible') continue
      const { x, y } = boxOf(box)
      const { clientLeft, clientTop, clientWidth, clientHeight } = box
      // Content is clipped inside the border, so the box starts after it and has the client size,
      // without scrollbars.
      clip = cut(clip, { x: x + clientLeft, y: y + clientTop, width: clientWidth, height: clientHeight })
    }
    return clip
  }

  function occludersOf(element: Element, clip: HoleBox): HoleBox[] {
    const found = new Set<Element>()
    if (clip.width === 0 || clip.height === 0) return []
    for (let column = 0; column < pointsPerSide; column++) {
      for (let row = 0; row < pointsPerSide; row++) {
        // Points lie in the middle of their cells: a clip 100 wide is probed at 10, 30, 50, 70 and
        // 90, never on its edge, where a neighbour could be hit.
        const x = clip.x + ((column + 0.5) * clip.width) / pointsPerSide
        const y = clip.y + ((row + 0.5) * clip.height) / pointsPerSide
        const top = document.elementFromPoint(x, y)
        // The hole itself and what is in it do not cover it, and neither does an ancestor, which
        // holds it.
        if (top && !element.contains(top) && !top.contains(element)) found.add(top)
      }
    }
    // A cover counts once however many points hit it, and with its whole box inside the clip
    // rather than just the points.
    return [...found].map((cover) => cut(boxOf(cover), clip)).filter(({ width, height }) => width > 0 && height > 0)
  }

  function measure(element: Element): HoleView {
    const rect = boxOf(element)
    const clip = clipOf(element, rect)
    return {
      rect: roundedBox(rect),
      clip: roundedBox(clip),
      occluders: occludersOf(element, clip).map(roundedBox),
    }
  }

  function differs(one: HoleBox | undefined, other: HoleBox | undefined): boolean {
    if (!one || !other) return one !== other
    return (['x', 'y', 'width', 'height'] as const).some((side) => Math.abs(one[side] - other[side]) >= leastChange)
  }
  function hasMoved(last: HoleView | undefined, next: HoleView): boolean {
    // A hole without a posted view counts as moved, so its first measurement is posted.
    if (!last || differs(last.rect, next.rect) || differs(last.clip, next.clip)) return true
    const [before = [], after = []] = [last.occluders, next.occluders]
    // Covers are compared by position in the list, so another order can count as a change too.
    return before.length !== after.length || before.some((box, index) => differs(box, after[index]))
  }

  /** Whether any hole has moved. */
  function pass(): boolean {
    let hasPosted = false
    for (const [holeId, hole] of holes) {
      // A hole outside the page keeps its entry and last view, and is measured again once it is
      // back.
      if (!hole.element.isConnected) continue
      const view = measure(hole.element)
      if (!hasMoved(hole.view, view)) continue
      // Stored only when posted, so slow drift adds up until it passes the limit instead of being
      // lost in small steps.
      hole.view = view
      hasPosted = true
      post(holeId, view)
    }
    return hasPosted
  }

  let frame = 0
  let timer: number | undefined
  // So far in the past that measuring does not repeat before something has been posted.
  let changedAt = Number.NEGATIVE_INFINITY

  function cancelPending(): void {
    // The frame and the timer are set as a pair, and whichever fires first cancels the other.
    // Clearing `timer` also lets `measureSoon` plan the next pass.
    win.cancelAnimationFrame(frame)
    win.clearTimeout(timer)
    timer = undefined
  }
  function runPending(): void {
    cancelPending()
    if (pass()) changedAt = now()
    // With a last change at 1,000, passes go on until 1,500, and each new change moves that end.
    if (now() - changedAt < settleMs) measureSoon()
  }
  function measureSoon(): void {
    if (isStopped || timer !== undefined) return
    frame = win.requestAnimationFrame(runPending)
    // A frame off screen gets no animation frames.
    timer = win.setTimeout(runPending, offscreenMs)
  }
  function refresh(): void {
    if (!isStopped) pass()
  }

  const sizes = win.ResizeObserver ? new win.ResizeObserver(measureSoon) : undefined
  const changes = win.MutationObserver ? new win.MutationObserver(measureSoon) : undefined
  // Scroll events of inner elements do not bubble, so the window hears them only because it
  // listens in the capture phase.
  const events = ['scroll', 'resize', 'focusin', 'pointerdown', 'pointerup', 'transitionend', 'animationend']
  const options = { capture: true, passive: true }
  sizes?.observe(root)
  changes?.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true })
  for (const event of events) win.addEventListener(event, measureSoon, options)
  // Measures directly, without waiting for a frame or a timer that might come too late for the
  // print.
  win.addEventListener('beforeprint', refresh)

  function remove(holeId: string): void {
    const hole = holes.get(holeId)
    if (hole) sizes?.unobserve(hole.element)
    holes.delete(holeId)
  }

  return {
    add(holeId, element) {
      // Drops the former element and its last view, so a hole added again under the same id is
      // posted anew even if it has not moved.
      remove(holeId)
      if (isStopped) return
      holes.set(holeId, { element })
      sizes?.observe(element)
      measureSoon()
    },
    remove,
    refresh,
    stop() {
      // Set first, so that a late call of `measureSoon` or `refresh` does nothing.
      isStopped = true
      cancelPending()
      sizes?.disconnect()
      changes?.disconnect()
      for (const event of events) win.removeEventListener(event, measureSoon, options)
      win.removeEventListener('beforeprint', refresh)
      holes.clear()
    },
  }
}
