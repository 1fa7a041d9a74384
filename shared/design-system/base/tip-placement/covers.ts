// Asks the page itself what lies under a tip that is already drawn.
import { POPPER_WRAPPER } from '../layers/outside-presses'
import { type Box, heightOf, isEmptyBox, type Point, widthOf } from './boxes'
import { areRelated, HIT_TARGETS } from './page-targets'

const GRID_PX = 12
/**
 * Finer than the grid, so a thin target crossing a middle line is less likely to slip between
 * samples.
 */
const MIDDLE_LINE_STEP_PX = 4

/**
 * Points are yielded one at a time, so the caller stops asking the page at the first covered
 * target.
 */
function* samplePoints(box: Box): Generator<Point> {
  const spread = (start: number, length: number) => {
    const count = Math.max(2, Math.ceil(length / GRID_PX) + 1)
    // The samples start and end 1 px inside the box. A length of 24 gives three, at 1, 12 and 23.
    return Array.from({ length: count }, (_, index) => start + 1 + ((length - 2) * index) / (count - 1))
  }
  for (const y of spread(box.top, heightOf(box))) for (const x of spread(box.left, widthOf(box))) yield { x, y }
  for (let x = box.left + 1; x < box.right; x += MIDDLE_LINE_STEP_PX) yield { x, y: (box.top + box.bottom) / 2 }
  for (let y = box.top + 1; y < box.bottom; y += MIDDLE_LINE_STEP_PX) yield { x: (box.left + box.right) / 2, y }
}

/**
 * The body is left out, or a hand cursor set on it would turn the whole page into one target.
 */
const showsHand = (element: Element | null): element is Element =>
  element !== null && element !== element.ownerDocument.body && getComputedStyle(element).cursor === 'pointer'

function targetAround(element: Element): Element | undefined {
  const target = element.closest(HIT_TARGETS)
  if (target || !showsHand(element)) return target ?? undefined
  // The cursor is inherited, so a child shows the hand of its clickable parent; climbing finds the
  // outermost element that shows it.
  let outermost = element
  while (showsHand(outermost.parentElement)) outermost = outermost.parentElement
  return outermost
}

export function coversOtherTarget(tip: Element, trigger: Element | null | undefined, box: Box): boolean {
  const page = tip.ownerDocument
  if (!page.elementsFromPoint || isEmptyBox(box)) return false
  return samplePoints(box).some(({ x, y }) => {
    // Skips the tip, what it holds and its ancestors, the page's root among them, so bare page
    // yields no target.
    const topmost = page.elementsFromPoint(x, y).find((element) => !areRelated(element, tip))
    const target = topmost && targetAround(topmost)
    // A target that contains the trigger is the tip's own. Without a trigger, contains(null) is
    // false and every target counts.
    return target !== undefined && !target.contains(trigger ?? null)
  })
}

/** "standing" tests where the tip comes to rest; "anywhere" also where its motion has it just now. */
export function tipCoversTargets(
  tip: Element,
  trigger: Element | null | undefined,
  mode: 'anywhere' | 'standing' = 'anywhere',
): boolean {
  const own = tip.getBoundingClientRect()
  const wrapper = tip.parentElement?.matches(POPPER_WRAPPER) ? tip.parentElement.getBoundingClientRect() : undefined
  // Without a wrapper that has a size, the tip's own box is all there is to test, in either mode.
  if (!wrapper || isEmptyBox(wrapper)) return coversOtherTarget(tip, trigger, own)
  return coversOtherTarget(tip, trigger, wrapper) || (mode === 'anywhere' && coversOtherTarget(tip, trigger, own))
}
