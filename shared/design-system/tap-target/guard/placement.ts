/*
 * Looks at what surrounds a tap button and words the first thing that is wrong with its placement:
 * glass that doesn't float, glass beside something that isn't glass, or a neighbour that sits too
 * near. `findTapPlacementWarning` judges the whole group when the box is in one, and takes the
 * glass check first, then the next sibling, then the previous one. Distances run from the pill to
 * the neighbour's ink, not to its box.
 */
import { cssScaleOf } from '@quendal/kit/layout-scale'
import { sizeOf, TOKENS, tokenOf } from './canon'
import {
  describe,
  hasBackground,
  hasOwnText,
  isVisible,
  pillOf,
  pixels,
  soleTapElement,
  TAP_GROUP,
  TOLERANCE_PX,
} from './elements'

const FALLBACK_GAP_PX = 6
const INK_EDGE = "button, a[href], input, select, textarea, [role='button'], svg, img"
const GLASS_PART =
  ':scope > :is(.orvek-tap-pill, .orvek-tap-group-capsule):is(.orvek-glass-thin-border, .orvek-glass-interactive)'

/** The side of a neighbour that faces the button. */
type Facing = 'Left' | 'Right'

function isGlass(element: Element): boolean {
  const tap = soleTapElement(element)
  return (
    element.hasAttribute('data-orvek-glass') ||
    Boolean(tap?.hasAttribute('data-orvek-glass') || tap?.querySelector(GLASS_PART))
  )
}

function floats(start: Element): boolean {
  for (let element: Element | null = start; element && element !== document.body; element = element.parentElement) {
    const { position, overflowX, overflowY } = getComputedStyle(element)
    // This comes before the scroll test, so an ancestor that is both fixed and scrolling counts as
    // floating.
    if (element.hasAttribute('data-orvek-glass-plane') || position === 'fixed' || position === 'sticky') return true
    // A scrolling ancestor ends the climb: glass inside it moves with the content, even when
    // something fixed lies further out. The element's own overflow doesn't count.
    if (element !== start && /auto|scroll|overlay/.test(overflowX + overflowY)) return false
  }
  return false
}

function glassWarning(element: Element): string | undefined {
  if (!isGlass(element)) return undefined
  if (!floats(element)) {
    return 'glass on a solid surface — glass only floats over moving content; use variant="transparent" (or a solid group)'
  }
  // The element itself is glass here, so it can't be found as its own neighbour.
  const other = [...(element.parentElement?.children ?? [])].find((sibling) => isVisible(sibling) && !isGlass(sibling))
  return other && `glass beside non-glass ${describe(other)} — make the row all glass or none`
}

/** The element whose ink is nearest to the button; nothing when that is a tap button, which spaces itself. */
function inkEdgeOf(element: Element, facing: Facing): Element | undefined {
  if (soleTapElement(element)) return undefined
  const style = getComputedStyle(element)
  if (
    element.matches(INK_EDGE) ||
    hasBackground(style) ||
    pixels(style[`border${facing}Width`]) > 0 ||
    hasOwnText(element)
  )
    return element
  // A neighbour on the right faces the button with its left side, so its first visible child is
  // the nearest; on the left it is the last.
  const child = [...element.children].filter(isVisible).at(facing === 'Left' ? 0 : -1)
  return child && inkEdgeOf(child, facing)
}

/** In pixels, whether the token is given in those or in rem. */
function gapOf(box: Element): number {
  const [, amount, unit] = /^([\d.]+)(px|rem)$/.exec(tokenOf(box, TOKENS.gap)) ?? []
  if (!amount) return FALLBACK_GAP_PX
  // With a root font size of 16px, 0.375rem gives 6px.
  return Number(amount) * (unit === 'rem' ? pixels(tokenOf(document.documentElement, 'font-size')) : 1)
}

function roomWarning(box: Element, element: Element, sibling: Element | null, facing: Facing): string | undefined {
  const pill = element === box ? pillOf(box) : element.querySelector('.orvek-tap-group-capsule')
  if (!pill || !sibling || !isVisible(sibling) || isGlass(sibling)) return undefined
  const [own, beside] = [pill.getBoundingClientRect(), sibling.getBoundingClientRect()]
  // The centres may lie at most one pill height apart, otherwise the sibling has wrapped to
  // another line.
  const inSameRow = Math.abs(beside.top + beside.height / 2 - (own.top + own.height / 2)) <= own.height
  const edge = inSameRow && inkEdgeOf(sibling, facing)
  if (!edge) return undefined

  const ink = edge.getBoundingClientRect()
  const space = facing === 'Left' ? ink.left - own.right : own.left - ink.right
  // The padding is in CSS pixels already, so it is added after the division. Padding counts as
  // room, since the ink starts behind it.
  const distance = space / cssScaleOf(element) + pixels(getComputedStyle(edge)[`padding${facing}`])
  const gap = gapOf(box)
  // They overlap by half the pill, so they aren't side by side.
  if (distance >= gap - TOLERANCE_PX || space <= -sizeOf(pill, 'width') / 2) return undefined
  // With a gap of 6px the box carries 3px. A neighbour pulled 1px closer sits 2px away and is told
  // to add 3px.
  return `${describe(edge)} sits ${Math.round(distance)}px from the pill — anything beside a tap button adds its own ${gap / 2}px (the box only carries ${gap / 2}px)`
}

export function findTapPlacementWarning(box: Element): string | undefined {
  const element = box.closest(TAP_GROUP) ?? box
  return (
    glassWarning(element) ??
    roomWarning(box, element, element.nextElementSibling, 'Left') ??
    roomWarning(box, element, element.previousElementSibling, 'Right')
  )
}
