// Whether a pill runs past what holds it.
import { isPositioned } from './texts'

const SLACK_PX = 0.5

interface Overflow {
  readonly past: 'its container' | 'its clipping container' | 'the viewport'
  readonly amount: number
}

type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

function ancestorsOf(element: Element): Element[] {
  const ancestors: Element[] = []
  for (let parent = element.parentElement; parent; parent = parent.parentElement) ancestors.push(parent)
  return ancestors
}

const overrun = (pill: Edges, holder: Edges) => Math.max(pill.right - holder.right, holder.left - pill.left)

/** In a row of chips that scrolls sideways, the last ones in sight are cut on purpose. */
function liesInSidewaysScroller(pill: DOMRect, ancestors: readonly Element[]): boolean {
  return ancestors.some((element) => {
    const { clientWidth, clientHeight, scrollWidth, scrollHeight, scrollLeft } = element
    if (!/auto|scroll/.test(getComputedStyle(element).overflowX) || scrollWidth <= clientWidth + 1) return false
    const rightInContent = pill.right - element.getBoundingClientRect().left + scrollLeft
    return scrollHeight <= clientHeight + 1 || scrollWidth - rightInContent > 4
  })
}

const isTransformed = (element: Element) => {
  const { transform, translate, scale, rotate } = getComputedStyle(element)
  return [transform, translate, scale, rotate].some((value) => value && value !== 'none')
}

const clips = (overflow: string) => overflow !== 'visible' && overflow !== ''

function visiblePart(pill: DOMRect, ancestors: readonly Element[]): Edges {
  let { left, right, top, bottom } = pill
  for (const element of ancestors) {
    const { overflowX, overflowY } = getComputedStyle(element)
    const box = element.getBoundingClientRect()
    if (box.width === 0 && box.height === 0) continue
    if (clips(overflowX)) [left, right] = [Math.max(left, box.left), Math.min(right, box.right)]
    if (clips(overflowY)) [top, bottom] = [Math.max(top, box.top), Math.min(bottom, box.bottom)]
  }
  return { left, right, top, bottom }
}

export function findOverflow(element: Element, scale: number): Overflow | undefined {
  const pill = element.getBoundingClientRect()
  const ancestors = ancestorsOf(element)
  const positioned = isPositioned(element)
  if (liesInSidewaysScroller(pill, ancestors)) return undefined

  const [parent] = ancestors
  const parentBox = parent?.getBoundingClientRect()
  if (!positioned && parentBox && parentBox.width > 0) {
    const amount = overrun(pill, parentBox) / scale
    if (amount > SLACK_PX) return { past: 'its container', amount }
  }

  const inside = ancestors.filter((ancestor) => ancestor !== document.documentElement)
  const clipperPlace = inside.findIndex((ancestor) => clips(getComputedStyle(ancestor).overflowX))
  const clipper = inside[clipperPlace]
  const clipperBox = clipper?.getBoundingClientRect()
  if (!positioned && clipper !== parent && clipperBox && clipperBox.width > 0) {
    const movesInside = inside.slice(0, clipperPlace).some(isTransformed)
    const amount = (movesInside ? pill.width - clipperBox.width : overrun(pill, clipperBox)) / scale
    if (amount > SLACK_PX) return { past: 'its clipping container', amount }
  }

  const root = document.documentElement
  const [width, height] = [root.clientWidth || innerWidth, root.clientHeight || innerHeight]
  const { left, right, top, bottom } = visiblePart(pill, inside)
  const isOutOfSight = right <= left || bottom <= top || left >= width || right <= 0 || top >= height || bottom <= 0
  if (ancestors.some(isTransformed) || isOutOfSight) return undefined
  const amount = Math.max(right - width, -left)
  return amount > SLACK_PX ? { past: 'the viewport', amount } : undefined
}
