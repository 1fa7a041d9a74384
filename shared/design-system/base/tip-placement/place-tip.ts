import { askedTitleSide } from './asked-side'
import type { Point, Side, Size, Spot } from './boxes'
import { chooseSpot } from './choose-spot'
import { HIT_TARGETS, measure, onceEach, PRESSABLE_TARGETS, targetFinder, visibleBox } from './page-targets'
import { alignedTargetRuns } from './target-runs'

export interface TipRequest {
  trigger: Element
  /** None when the keyboard opened the tip. */
  pointer?: Point | null
  size: Size
  gap: number
  viewport: Size
  /** The side preferred when the page asks for none. */
  fallback?: Side | null
  /** The tip itself: what it holds does not count as covered. */
  ignore?: Element | null
}

export interface PlacedTip extends Spot {
  /** No free spot was found: the tip must let presses through. */
  readonly covers: boolean
}

export function tipViewport(view: Window = window): Size {
  const { width = view.innerWidth, height = view.innerHeight } = view.visualViewport ?? {}
  return { width, height }
}

/** Where a tip goes: near the pointer, inside the viewport, and over no other control. */
export function placeTip({ trigger, pointer, size, gap, viewport, fallback, ignore }: TipRequest): PlacedTip {
  const boxOf = onceEach(measure)
  const pressable = trigger.closest(PRESSABLE_TARGETS)
  const { side, asked } = askedTitleSide(trigger, fallback)
  const finderOf = targetFinder(trigger, ignore, boxOf)
  const [findPressable, findHit] = [finderOf(PRESSABLE_TARGETS), finderOf(HIT_TARGETS)]
  return chooseSpot({
    trigger: visibleBox(trigger, viewport, boxOf),
    control: pressable && pressable !== trigger ? visibleBox(pressable, viewport, boxOf) : undefined,
    side,
    asked,
    runs: pressable && !asked ? alignedTargetRuns(pressable, boxOf) : {},
    pointer: pointer ?? undefined,
    size,
    gap,
    viewport,
    pressableUnder: (box) => findPressable(box)?.box,
    hitUnder: (box) => findHit(box)?.box,
  })
}
