/*
 * Runs a document's single title tip through waiting, shown and closed. A request takes over the
 * anchor's title and shows the tip at once or after a delay; showing fills one reused element,
 * places it and starts two observers that renew the text or close the tip. Named timers carry
 * every delay, and closing clears them along with the observers and the anchor. Placing and
 * following read the last pointer sample, so the pointer has to be noted before they are asked
 * for.
 */
import { MAX_WIDTH_EXTENTS } from '@quendal/design-system/extents'
import { isTouchHost } from '@quendal/design-system/input-mode/touch-host'
import { MOTION_POPPER } from '@quendal/design-system/layers/motion'
import { getTopLayerHost } from '@quendal/design-system/layers/top-layer-host'
import { type Point, placeTip, tipCoversTargets, tipViewport } from '@quendal/design-system/tip-placement'
import { boxAt, distanceFrom, offsetFrom } from '@quendal/design-system/tip-placement/boxes'
import { TITLE_TOOLTIP_Z } from '@quendal/design-system/tooltip/attributes'
import { isOpenPopupTrigger, tipTextOf, wantsTip } from './anchors'
import { AwayTitles } from './away-titles'

const TITLE_TIP_OPEN_MS = 350
/** So soon after one tip, the next shows at once. */
const TITLE_TIP_WARM_MS = 500
/**
 * A tip asked for by pointer waits until the pointer has rested this long.
 */
const TITLE_TIP_SETTLE_MS = 80
const TITLE_TIP_CLOSE_MS = 300
const TITLE_TIP_REPLACE_GAP_MS = 60
const TITLE_TIP_GAP_PX = 6
const DRIFT_PX = 12
/**
 * While the tip covers something, a pointer move this small is enough to place it anew.
 */
const COVERS_MOVEMENT_PX = 2

type Timer = 'open' | 'close' | 'replace'

/** The one title tip of a document: idle, waiting for its anchor's delay, or shown. */
export class TitleTip {
  /** The titled element whose tip is waiting or shown. */
  anchor: HTMLElement | undefined
  /** Whether the pointer is down inside the tip, selecting its text. */
  pressed = false

  readonly #page: Document
  readonly #titles = new AwayTitles()
  readonly #timers = new Map<Timer, number>()
  readonly #titleWatch = new MutationObserver(() => this.#takeNewTitle())
  /** The next screen may take the anchor away while the pointer rests, or a key may have opened something at it. */
  readonly #leaveWatch = new MutationObserver(() => {
    // With no anchor left the optional call gives undefined, so that case closes too.
    if (!this.anchor?.checkVisibility() || isOpenPopupTrigger(this.anchor)) this.close()
  })
  /** What the pointer has not left since its tip closed. */
  #resting: HTMLElement | undefined
  #element: HTMLElement | undefined
  #byPointer = false
  /**
   * Makes the time since the last tip infinite at first, so the first tip always waits its full
   * delay.
   */
  #hiddenAt = Number.NEGATIVE_INFINITY
  #pointer: (Point & { at: number }) | undefined
  /**
   * Stays undefined for a tip opened by focus, which is why such a tip never follows the pointer.
   */
  #placement: { pointer: Point; offset: Point; at: number } | undefined

  constructor(page: Document) {
    this.#page = page
  }

  contains(target: EventTarget | null | undefined): boolean {
    return holds(this.#element, target)
  }

  anchorContains(target: EventTarget | null): boolean {
    return holds(this.anchor, target)
  }

  /** Whether the person is pressing in the tip or has selected some of it. */
  get isInUse(): boolean {
    const selection = this.#page.getSelection()
    return this.pressed || (this.#isShown && selection?.isCollapsed === false && this.contains(selection.anchorNode))
  }

  get isClosing(): boolean {
    return this.#timers.has('close')
  }

  get #isShown(): boolean {
    return this.#element?.hasAttribute('data-state') === true
  }

  notePointer({ clientX: x, clientY: y }: PointerEvent): void {
    // An event at the same coordinates keeps the old time, so only real movement delays the
    // settling.
    if (x !== this.#pointer?.x || y !== this.#pointer.y) this.#pointer = { x, y, at: Date.now() }
  }

  /**
   * Asking again for the current anchor only calls off a pending close. For another anchor,
   * close() runs first and stamps the hiding time, so going straight from a shown tip to the next
   * counts as warm: hidden at 1000, a request at 1400 shows at once, one at 1500 waits 350 ms.
   */
  request(anchor: HTMLElement, by: 'pointer' | 'focus'): void {
    this.cancelClose()
    if (anchor === this.anchor) return
    this.close()
    this.anchor = anchor
    this.#byPointer = by === 'pointer'
    this.#titles.take(anchor)
    if (Date.now() - this.#hiddenAt < TITLE_TIP_WARM_MS) this.#show(anchor, 'instant-open')
    else this.#after('open', TITLE_TIP_OPEN_MS, () => this.#show(anchor, 'delayed-open'))
  }

  /** Places the tip anew when the pointer has run into it or away from it. */
  followPointer(target: EventTarget | null): void {
    const [anchor, tip, pointer, placed] = [this.anchor, this.#element, this.#pointer, this.#placement]
    if (!anchor || !tip || !pointer || !placed || this.#timers.has('replace')) return
    const { x, y } = offsetFrom(pointer, tip.getBoundingClientRect())
    const isOnTip = x + y === 0
    const moved = Math.hypot(pointer.x - placed.pointer.x, pointer.y - placed.pointer.y)
    const { offset: before } = placed
    // Takes the largest growth in distance, by axis or in a straight line. From an offset of 10
    // across and 0 down to 10 and 12, the line grows by under 6 but the vertical by 12, which
    // reaches the limit.
    const drift = Math.max(x - before.x, y - before.y, Math.hypot(x, y) - Math.hypot(before.x, before.y))
    if (!isOnTip && drift < DRIFT_PX && !(tip.hasAttribute('data-covers') && moved >= COVERS_MOVEMENT_PX)) return

    // Where the tip lies over its anchor, events reach the tip instead, so the anchor's box
    // decides.
    const isOverAnchor =
      this.anchorContains(target) ||
      (isOnTip && this.contains(target) && distanceFrom(pointer, anchor.getBoundingClientRect()) === 0)
    if (!isOverAnchor) return
    // Placed 20 ms ago, the tip waits 40 ms more. Moves in between need no queue, as #place reads
    // the newest pointer when it runs.
    const wait = TITLE_TIP_REPLACE_GAP_MS - (Date.now() - placed.at)
    if (wait > 0) this.#after('replace', wait, () => this.#place(anchor, tip))
    else this.#place(anchor, tip)
  }

  scheduleClose(): void {
    // A tip still waiting is dropped at once, its delay with it. A shown one gets time for the
    // pointer to return, and stays if it is in use when the timer fires; no new timer starts then.
    if (!this.#isShown) this.close()
    else this.#after('close', TITLE_TIP_CLOSE_MS, () => this.isInUse || this.close())
  }

  cancelClose(): void {
    this.#cancel('close')
  }

  /** While the pointer stays on the anchor its title stays away, or the engine would show a tip of its own. */
  close(): void {
    // Deleting the current entry does not disturb the iteration of a Map.
    for (const timer of this.#timers.keys()) this.#cancel(timer)
    this.#titleWatch.disconnect()
    this.#leaveWatch.disconnect()
    // Must come before data-state goes, since #isShown reads it. A wait that never showed a tip
    // does not warm the next one.
    if (this.#isShown) this.#hiddenAt = Date.now()
    this.#element?.removeAttribute('data-state')
    this.#element?.toggleAttribute('hidden', true)
    if (this.anchor?.matches(':hover')) this.#resting = this.anchor
    else this.#titles.giveBack()
    this.pressed = false
    this.anchor = undefined
    this.#placement = undefined
  }

  pointerWentTo(target: EventTarget | null): void {
    if (!this.#resting || holds(this.#resting, target)) return
    this.#resting = undefined
    // With another anchor active, its titles stay away until that one closes.
    if (!this.anchor) this.#titles.giveBack()
  }

  remove(): void {
    this.close()
    // close() keeps the title away while the anchor is hovered, so it is given back here in any
    // case.
    this.#titles.giveBack()
    this.#element?.remove()
  }

  #after(timer: Timer, ms: number, run: () => void): void {
    this.#cancel(timer)
    const id = window.setTimeout(() => {
      // Deleted before the run, so that the callback may start a timer of the same name, as #show
      // does.
      this.#timers.delete(timer)
      run()
    }, ms)
    this.#timers.set(timer, id)
  }

  #cancel(timer: Timer): void {
    window.clearTimeout(this.#timers.get(timer))
    this.#timers.delete(timer)
  }

  #show(anchor: HTMLElement, state: 'instant-open' | 'delayed-open'): void {
    // A pointer that moved 30 ms ago sends this round again in 80 ms, and so on until it rests.
    // Without any sample the time counts from zero, which passes as settled.
    if (this.#byPointer && Date.now() - (this.#pointer?.at ?? 0) < TITLE_TIP_SETTLE_MS) {
      this.#after('open', TITLE_TIP_SETTLE_MS, () => this.#show(anchor, state))
      return
    }
    this.#titles.take(anchor)
    if (isTouchHost() || !wantsTip(anchor)) return

    this.#element ??= createTipElement(this.#page)
    const tip = this.#element
    const host = getTopLayerHost()
    const parent = host?.ownerDocument === this.#page ? host : this.#page.body
    if (tip.parentElement !== parent) parent.append(tip)
    tip.textContent = tipTextOf(anchor)
    // Has to be unhidden, with its text in, before #place measures it: a hidden element has no
    // width or height.
    tip.hidden = false
    this.#place(anchor, tip)
    tip.dataset.state = state
    if (anchor.id) tip.id = `${anchor.id}-title-tooltip`
    else tip.removeAttribute('id')
    this.#titleWatch.observe(anchor, { attributeFilter: ['title'] })
    this.#leaveWatch.observe(this.#page, { childList: true, subtree: true })
  }

  #takeNewTitle(): void {
    const [anchor, tip] = [this.anchor, this.#element]
    // The observer also fires when the title is removed, and that brings no new text.
    if (!anchor?.hasAttribute('title') || !tip) return
    this.#titles.take(anchor)
    if (tip.textContent === tipTextOf(anchor)) return
    tip.textContent = tipTextOf(anchor)
    this.#place(anchor, tip)
  }

  #place(anchor: HTMLElement, tip: HTMLElement): void {
    const size = { width: tip.offsetWidth, height: tip.offsetHeight }
    const pointer = this.#byPointer ? this.#pointer : undefined
    const viewport = tipViewport(this.#page.defaultView ?? window)
    const { side, left, top, covers } = placeTip({
      trigger: anchor,
      pointer,
      size,
      gap: TITLE_TIP_GAP_PX,
      viewport,
      ignore: tip,
    })
    Object.assign(tip.style, { left: `${left}px`, top: `${top}px` })
    tip.dataset.side = side
    tip.toggleAttribute('data-covers', covers)
    tip.toggleAttribute('data-passes-presses', covers || tipCoversTargets(tip, anchor))
    this.#placement = pointer && { pointer, offset: offsetFrom(pointer, boxAt(left, top, size)), at: Date.now() }
  }
}

/** The window is an event's target too, and no node. */
const holds = (element: Element | undefined, target: EventTarget | null | undefined): boolean =>
  Boolean(target && 'nodeType' in target && element?.contains(target as Node))

function createTipElement(page: Document): HTMLElement {
  const tip = page.createElement('div')
  tip.setAttribute('role', 'tooltip')
  tip.dataset.slot = 'title-tooltip'
  tip.className = `orvek-tooltip orvek-title-tooltip ${MOTION_POPPER} ${MAX_WIDTH_EXTENTS.xs}`
  Object.assign(tip.style, { left: '0', top: '0', zIndex: TITLE_TOOLTIP_Z })
  // To a dialog or menu, selecting the tip's text would be a press outside.
  tip.addEventListener('pointerdown', (event) => event.stopPropagation())
  return tip
}
