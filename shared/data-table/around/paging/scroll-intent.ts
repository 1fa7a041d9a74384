import { isEditableElement } from '@quendal/kit/editable'
import { endsNear, roomBelow, type ScrollOwner, scrollOwner, scrolls } from './scroll-owner'

interface ScrollIntentOptions {
  /** What holds the rows now; nothing while none are drawn. */
  container(): HTMLElement | null
  /** How near its end a container must be scrolled. */
  readonly thresholdPx: number
  /** How long a gesture waits for the scroll that it means. */
  readonly intentTimeoutMs: number
  mayLoad(): boolean
  load(): unknown
}

/** Somebody wants to see what comes below. */
interface Intent {
  readonly owner: ScrollOwner
  /** How far the owner was scrolled. */
  readonly from: number
  readonly until: number
}

const DOWN_KEYS = ['ArrowDown', 'PageDown', 'End', ' ']

/** WebKit draws its scroll bars over the content, where they take no width. */
const SCROLL_BAR_PX = 16

function isOnScrollBar({ target, clientX }: PointerEvent, { element, document: isPage }: ScrollOwner): boolean {
  // A box gets the press on its bar itself. The page's bar leaves it to whatever lies beneath.
  if (!isPage && target !== element) return false
  const { left, right } = isPage ? { left: 0, right: window.innerWidth } : element.getBoundingClientRect()
  return clientX > right - SCROLL_BAR_PX || clientX < left + SCROLL_BAR_PX
}

/** Space presses these. */
const PRESSED_BY_SPACE = 'button, summary, input, [role]:not([role=list], [role=table], [role=grid])'

/** Keys are for the rows where those, or what is around them, have the keyboard: not for a menu over the page. */
function scrollsDown({ key, shiftKey, target }: KeyboardEvent, container: Element): boolean {
  if (!DOWN_KEYS.includes(key) || !(target instanceof Element) || isEditableElement(target)) return false
  if (key === ' ' && (shiftKey || target.matches(PRESSED_BY_SPACE))) return false
  return container.contains(target) || target.contains(container)
}

/**
 * Loads more once a person scrolls near the end of the container. A scroll that no hand began, such as when rows arrive
 * or the window changes, loads nothing. It listens on the whole page, since the keyboard, a finger or the pointer may
 * scroll it from beside the table.
 */
export function watchScrollIntent(options: ScrollIntentOptions): () => void {
  const { thresholdPx, intentTimeoutMs, mayLoad, load } = options
  const stop = new AbortController()
  let intent: Intent | undefined
  let touchedAt: number | undefined
  let holdsScrollBar = false

  /** Nothing where no rows are drawn, as in a closed tab. */
  function shownContainer() {
    const container = options.container()
    return container && container.getClientRects().length > 0 ? container : null
  }

  function intend(target: EventTarget | null) {
    const container = mayLoad() ? shownContainer() : null
    const owner = container && scrollOwner(container)
    if (!owner || !scrolls(target, owner)) return
    if (roomBelow(owner) <= 1) {
      // Nothing can be scrolled, so the gesture alone says it.
      if (endsNear(container, owner, thresholdPx)) load()
      return
    }
    const isSame = intent?.owner.element === owner.element && performance.now() < intent.until
    intent = {
      owner,
      // Several turns of a wheel are one way down.
      from: Math.min(owner.element.scrollTop, isSame ? (intent?.from ?? 0) : Number.POSITIVE_INFINITY),
      until: holdsScrollBar ? Number.POSITIVE_INFINITY : performance.now() + intentTimeoutMs,
    }
  }

  function follow() {
    const container = intent && shownContainer()
    if (!intent || !container) return
    const { owner, from, until } = intent
    if (performance.now() > until || scrollOwner(container).element !== owner.element) {
      intent = undefined
      return
    }
    if (owner.element.scrollTop <= from || !endsNear(container, owner, thresholdPx) || !mayLoad()) return
    // One gesture loads one page.
    intent = undefined
    load()
  }

  const listen = <Name extends keyof DocumentEventMap>(name: Name, hear: (event: DocumentEventMap[Name]) => void) =>
    document.addEventListener(name, hear, { passive: true, capture: true, signal: stop.signal })

  listen('wheel', ({ deltaX, deltaY, target }) => deltaY > Math.abs(deltaX) && intend(target))
  listen('touchstart', ({ touches }) => {
    touchedAt = touches[0]?.clientY
  })
  listen('touchmove', ({ touches, target }) => {
    const at = touches[0]?.clientY
    if (at !== undefined && touchedAt !== undefined && at < touchedAt) intend(target)
    touchedAt = at
  })
  listen('keydown', (event) => {
    const container = shownContainer()
    if (container && scrollsDown(event, container)) intend(event.target)
  })
  listen('pointerdown', (event) => {
    const container = shownContainer()
    if (!container || !isOnScrollBar(event, scrollOwner(container))) return
    holdsScrollBar = true
    intend(event.target)
  })
  listen('pointerup', () => {
    if (holdsScrollBar && intent) intent = { ...intent, until: performance.now() + intentTimeoutMs }
    holdsScrollBar = false
  })
  listen('scroll', follow)
  return () => stop.abort()
}
