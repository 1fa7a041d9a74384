// Radix draws the bubble; the placement engine says where. This translates between the two, frame by frame.
import { type Point, placeTip, type Side, tipCoversTargets, tipViewport } from '@quendal/design-system/tip-placement'
import { boxAt, isVertical, offsetFrom, type Size, type Spot } from '@quendal/design-system/tip-placement/boxes'
import { tooltips } from './state'

/** A pointer whose last move is younger than this is still on its way. */
const POINTER_SETTLE_MS = 80
const POINTER_EVENTS_RECHECK_MS = 250
const PARKED_WAIT_FRAMES = 30
const SETTLE_WAIT_FRAMES = 90
const SIDE_APPLY_FRAMES = 6
const TOOLTIP_DRIFT_PX = 12
const TOOLTIP_REPLACE_MS = 80
/**
 * Differences up to this count as the same place.
 */
const SAME_PLACE_PX = 2

/** A spot in the terms of Radix. */
export interface BubblePosition {
  readonly side: Side
  readonly sideOffset: number
  /** From the trigger's start; none for the caller's own alignment. */
  readonly alignOffset?: number
}

interface BubbleRequest {
  /** A side that the caller insists on, unless the bubble would be cut off or cover another target there. */
  readonly side?: Side
  readonly fallbackSide?: Side
  readonly sideOffset: number
  readonly centred: boolean
}

interface BubbleOwner {
  request(): BubbleRequest
  move(position: BubblePosition): void
  reveal(): void
}

/**
 * Turns the engine's spot into offsets from the trigger, keeping the requested gap and centring
 * when the spot is close to them. With a gap of 4 asked, a measured 5.5 stays 4, while 10 becomes
 * 10. For a trigger 40 wide at left 100 and a bubble 100 wide, centred means an offset of -30, so
 * a box at left 90 gives an alignOffset of -10.
 */
function positionOf(spot: Spot, size: Size, trigger: DOMRect, { sideOffset, centred }: BubbleRequest): BubblePosition {
  const box = boxAt(spot.left, spot.top, size)
  const [offset, centredOffset] = isVertical(spot.side)
    ? [box.left - trigger.left, (trigger.width - size.width) / 2]
    : [box.top - trigger.top, (trigger.height - size.height) / 2]
  const gap = {
    top: trigger.top - box.bottom,
    bottom: box.top - trigger.bottom,
    left: trigger.left - box.right,
    right: box.left - trigger.right,
  }[spot.side]
  return {
    side: spot.side,
    sideOffset: Math.abs(gap - sideOffset) > SAME_PLACE_PX ? Math.round(gap) : sideOffset,
    alignOffset: centred && Math.abs(offset - centredOffset) > SAME_PLACE_PX ? Math.round(offset) : undefined,
  }
}

/** Places an open bubble and keeps it near the pointer, until the answered function is called. */
export function keepBubblePlaced(bubble: HTMLElement, trigger: HTMLElement | null, owner: BubbleOwner): () => void {
  const wrapper = bubble.parentElement
  // With a side insisted on, the position from Radix stands unless placeFirst finds it unfit.
  let placesItself = owner.request().side === undefined
  let position: BubblePosition | undefined
  let pointerOffset: Point | undefined
  let frame = 0
  let recheckTimer: number | undefined
  let replaceTimer: number | undefined

  // Calls then on the first frame where stillWaiting is false, or on frame number most at the
  // latest. All waits share one frame handle, so a new one replaces the one before.
  function afterFrames(most: number, stillWaiting: (framesPassed: number) => boolean, then: () => void, passed = 1) {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() =>
      passed < most && stillWaiting(passed) ? afterFrames(most, stillWaiting, then, passed + 1) : then(),
    )
  }

  function letPressesThrough(): boolean {
    const through = bubble.hasAttribute('data-covers') || tipCoversTargets(bubble, trigger)
    bubble.toggleAttribute('data-passes-presses', through)
    if (wrapper) wrapper.style.pointerEvents = through ? 'none' : ''
    return through
  }

  function reveal(covers?: boolean) {
    if (covers !== undefined) bubble.toggleAttribute('data-covers', covers)
    // The entrance motion may be what carries it over a neighbour.
    window.clearTimeout(recheckTimer)
    // Only a bubble that was not placed as covering, yet lies over targets now, is measured again
    // once the motion has had time to end.
    if (letPressesThrough() && !bubble.hasAttribute('data-covers')) {
      recheckTimer = window.setTimeout(letPressesThrough, POINTER_EVENTS_RECHECK_MS)
    }
    owner.reveal()
    if (trigger && placesItself) tooltips.replacers.set(trigger, followPointer)
  }

  function place() {
    // Without a trigger in the page there is nothing to place by, but the bubble must still be
    // revealed or it would stay hidden.
    if (!trigger?.isConnected) return reveal()
    const request = owner.request()
    const pointer = tooltips.samples.get(trigger)
    const size = { width: bubble.offsetWidth, height: bubble.offsetHeight }
    const { sideOffset: gap, fallbackSide: fallback } = request
    const spot = placeTip({ trigger, pointer, size, gap, viewport: tipViewport(), fallback, ignore: bubble })
    pointerOffset = pointer && offsetFrom(pointer, boxAt(spot.left, spot.top, size))

    const next = positionOf(spot, size, trigger.getBoundingClientRect(), request)
    const showsSide = () => bubble.dataset.side === next.side
    // Compared before position is overwritten. On the first placing, the requested gap and no
    // alignOffset stand for what Radix already has.
    const isThere = next.sideOffset === (position?.sideOffset ?? gap) && next.alignOffset === position?.alignOffset
    position = next
    owner.move(next)
    if (isThere && showsSide()) return reveal(spot.covers)
    // The move takes effect only after a render, so this waits at least two frames, and at most
    // six, for data-side to match before showing the bubble.
    afterFrames(
      SIDE_APPLY_FRAMES,
      (passed) => passed < 2 || !showsSide(),
      () => reveal(spot.covers),
    )
  }

  // Asks for a new placing when the pointer is on the bubble, the bubble covers something, or the
  // pointer is 12 px farther off on one axis, such as from 5 to 17. One pending timer serves all
  // moves until it fires, and place() then reads the latest sample.
  function followPointer() {
    const pointer = trigger && tooltips.samples.get(trigger)
    if (!pointer || replaceTimer !== undefined) return
    const { x, y } = offsetFrom(pointer, bubble.getBoundingClientRect())
    const drifted = !pointerOffset || Math.max(x - pointerOffset.x, y - pointerOffset.y) >= TOOLTIP_DRIFT_PX
    if (!drifted && x + y > 0 && !bubble.hasAttribute('data-covers')) return
    replaceTimer = window.setTimeout(() => {
      replaceTimer = undefined
      place()
    }, TOOLTIP_REPLACE_MS)
  }

  function isCutOff(): boolean {
    const { left, right } = bubble.getBoundingClientRect()
    return left < 0 || right > window.innerWidth
  }

  function placeFirst() {
    // Once the caller's side fails here, the engine places the bubble for the rest of this
    // opening.
    placesItself ||= isCutOff() || tipCoversTargets(bubble, trigger, 'standing')
    if (placesItself) place()
    else reveal()
  }

  // Radix keeps the wrapper shifted out of view like this until it has a position, so rectangles
  // measured earlier would mislead.
  const isParked = () => wrapper?.style.transform.includes('-200%') === true
  const pointerMoves = () =>
    placesItself && trigger !== null && Date.now() - (tooltips.samples.get(trigger)?.t ?? 0) < POINTER_SETTLE_MS
  afterFrames(PARKED_WAIT_FRAMES, isParked, () =>
    pointerMoves() ? afterFrames(SETTLE_WAIT_FRAMES, pointerMoves, placeFirst) : placeFirst(),
  )

  // Stops the frame and both timers, so that nothing reveals or moves a bubble that is gone.
  return () => {
    cancelAnimationFrame(frame)
    window.clearTimeout(recheckTimer)
    window.clearTimeout(replaceTimer)
    if (trigger) tooltips.replacers.delete(trigger)
  }
}
