// What the placement reads from the page. Each element is measured once; the searches are arithmetic on the boxes.
import { POPPER_WRAPPER } from '../layers/outside-presses'
import { type Box, boxAt, isEmptyBox, overlaps, type Size } from './boxes'

export const PRESSABLE_TARGETS =
  'a[href], button, input, select, textarea, summary, [role="button"], [role="link"], [role="menuitem"], [role="menuitemradio"], [role="menuitemcheckbox"], [role="option"], [role="tab"], [role="treeitem"], [role="switch"], [role="checkbox"], [role="radio"], [contenteditable]:not([contenteditable="false"]), [role="textbox"], [role="searchbox"], [role="combobox"], [role="spinbutton"], [role="slider"], audio[controls], video[controls], [role="code"], iframe, [tabindex]:not([tabindex="-1"])'

/** Also what answers to a pointer without being a control. */
export const HIT_TARGETS = `${PRESSABLE_TARGETS.replace('summary,', 'summary, label,').replace('[role="radio"],', '[role="radio"], [role="row"],')}, [title], [data-orvek-title]`

export type BoxOf = (element: Element) => Box

export const measure: BoxOf = (element) => element.getBoundingClientRect()

export function onceEach<Answer>(ask: (element: Element) => Answer): (element: Element) => Answer {
  const answers = new Map<Element, Answer>()
  return (element) => {
    const answer = answers.get(element) ?? ask(element)
    answers.set(element, answer)
    return answer
  }
}

export const areRelated = (a: Element, b: Element | null | undefined): boolean =>
  Boolean(b && (a.contains(b) || b.contains(a)))

/** The part of the element that neither its scrolling ancestors nor the viewport cut off. */
export function visibleBox(element: Element, viewport: Size, boxOf: BoxOf = measure): Box {
  const whole = boxOf(element)
  let { left, top, right, bottom } = whole
  const { body, documentElement } = element.ownerDocument
  for (let at = element.parentElement; at && at !== body && at !== documentElement; at = at.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(at)
    if (overflowX !== 'visible') [left, right] = [Math.max(left, boxOf(at).left), Math.min(right, boxOf(at).right)]
    if (overflowY !== 'visible') [top, bottom] = [Math.max(top, boxOf(at).top), Math.min(bottom, boxOf(at).bottom)]
  }
  const visible = {
    left: Math.max(left, 0),
    top: Math.max(top, 0),
    right: Math.min(right, viewport.width || right),
    bottom: Math.min(bottom, viewport.height || bottom),
  }
  return isEmptyBox(visible) ? whole : visible
}

/** Answers, for a selector, the search for the first such target that a box covers. */
export function targetFinder(trigger: Element, tip: Element | null | undefined, boxOf: BoxOf) {
  const page = trigger.ownerDocument
  const isTip = (element: Element) =>
    Boolean(tip && (tip.contains(element) || (element === tip.parentElement && element.matches(POPPER_WRAPPER))))

  // What lies behind a dialog, or is scrolled out of its list, cannot be pressed and so may be covered.
  const isInReach = onceEach((target) => {
    const { left, top, right, bottom } = boxOf(target)
    const x = (Math.max(left, 0) + Math.min(right, page.documentElement.clientWidth)) / 2
    const y = (Math.max(top, 0) + Math.min(bottom, window.innerHeight)) / 2
    return target.contains(page.elementsFromPoint(x, y).find((element) => !isTip(element)) ?? null)
  })

  return (selector: string) => {
    let targets: { element: Element; box: Box }[] | undefined
    return (covering: Box) => {
      targets ??= [...page.querySelectorAll(selector)]
        .filter((element) => !areRelated(element, trigger) && !areRelated(element, tip))
        .map((element) => ({ element, box: boxOf(element) }))
        .filter(({ box }) => !isEmptyBox(box))
      return targets.find(({ element, box }) => overlaps(box, covering) && isInReach(element))
    }
  }
}

export function findCoveredTarget(
  trigger: Element,
  ignore: Element | null | undefined,
  left: number,
  top: number,
  width: number,
  height: number,
  selector = PRESSABLE_TARGETS,
): Element | undefined {
  return targetFinder(trigger, ignore, onceEach(measure))(selector)(boxAt(left, top, { width, height }))?.element
}
