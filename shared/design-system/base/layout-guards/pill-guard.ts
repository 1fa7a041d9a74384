import { cssScaleOf } from '@quendal/kit/layout-scale'
import { type LayoutGuard, startLayoutGuard } from './guard-loop'
import { findOverflow } from './pill-overflow'
import { elementsBetween, excerptOf, isDisplayed, isPositioned, textNodesIn } from './texts'

export const PILL_MAX_WIDTH_PX = 320

const PILLS =
  '[data-slot="badge"], [data-orvek-pill], a.rounded-full, button.rounded-full, span.rounded-full, div.rounded-full'
const INTERACTIVE =
  'a[href], button, [role="tab"], [role="button"], [role="radio"], [role="link"], [role="menuitem"], [role="option"]'
const INK = 'svg, img, button, [role="button"], [data-orvek-pill-ink]'
const ROOM_PX = 8
const CLAMP = 'clamp it (Badge, or truncate + max-w + title) or render a list row.'

const pixels = (length: string) => Number.parseFloat(length) || 0

function isProgress(element: HTMLElement): boolean {
  if (element.matches('[role="progressbar"], [aria-valuenow], [role="progressbar"] > *')) return true
  const cuts = element.classList.contains('overflow-hidden') || getComputedStyle(element).overflow.includes('hidden')
  return cuts && [...element.children].some((child) => child instanceof HTMLElement && child.style.width.endsWith('%'))
}

const isAside = (element: Element) => isPositioned(element) || !isDisplayed(element)

const rectsOf = (nodes: readonly Node[]): DOMRect[] =>
  nodes.flatMap((node) => {
    const range = document.createRange()
    range.selectNodeContents(node)
    return [...range.getClientRects()].filter(({ width, height }) => width > 0 && height > 0)
  })

function countLines(element: HTMLElement, texts: readonly Text[], scale: number): number {
  const lines: { middle: number }[] = []
  const rects = rectsOf(texts)
  for (const { top, height } of rects) {
    const middle = top + height / 2
    if (!lines.some((line) => Math.abs(line.middle - middle) <= height / 2)) lines.push({ middle })
  }
  if (rects.length > 0) return lines.length

  const style = getComputedStyle(element)
  const lineHeight = Math.max(pixels(style.lineHeight), 1.25 * (pixels(style.fontSize) || 12))
  const edges = [style.paddingTop, style.paddingBottom, style.borderTopWidth, style.borderBottomWidth]
  const height = element.getBoundingClientRect().height / scale - edges.reduce((sum, edge) => sum + pixels(edge), 0)
  return height > 1.5 * lineHeight ? Math.round(height / lineHeight) : 1
}

const isTransparent = (color: string) =>
  !color || color === 'transparent' || /(^\w+a\(.*,|\/)\s*0(\.0+)?%?\s*\)$/.test(color)

/** A dot or a bar that is drawn by nothing but its background. */
const isDrawnLeaf = (element: Element) =>
  element.matches('span, i, div') &&
  element.childNodes.length === 0 &&
  !isAside(element) &&
  !isTransparent(getComputedStyle(element).backgroundColor)

/** How much of the capsule is empty beside what it holds. */
function emptyRoom(element: HTMLElement, scale: number): number | undefined {
  const isInside = (part: Node) => !elementsBetween(part, element).some(isAside)
  const texts = rectsOf(textNodesIn(element).filter(isInside))
  if (texts.length === 0) return undefined
  const drawn = [...element.querySelectorAll('*')].filter(
    (part) => (part.matches(INK) ? !isAside(part) : isDrawnLeaf(part)) && isInside(part),
  )
  const boxes = [...texts, ...drawn.map((part) => part.getBoundingClientRect())]
  const extent = Math.max(...boxes.map(({ right }) => right)) - Math.min(...boxes.map(({ left }) => left))
  const style = getComputedStyle(element)
  const edges = [style.paddingLeft, style.paddingRight, style.borderLeftWidth, style.borderRightWidth]
  return (element.getBoundingClientRect().width - extent) / scale - edges.reduce((sum, edge) => sum + pixels(edge), 0)
}

/** What is wrong with a pill; nothing for a sound one, and for what is no pill. */
export function findPillViolation(element: HTMLElement, maxWidth: number = PILL_MAX_WIDTH_PX): string | undefined {
  if (typeof window === 'undefined') return undefined
  if (element.getAttribute('data-orvek-pill') === 'off' || isProgress(element)) return undefined
  const counted = textNodesIn(element).filter(
    (text) => !elementsBetween(text, element).some((part) => isAside(part) || part.matches(INTERACTIVE)),
  )
  const box = element.getBoundingClientRect()
  const { display, visibility } = getComputedStyle(element)
  const isSeen = box.width > 0 && box.height > 0 && display !== 'none' && visibility === 'visible'
  if (counted.length === 0 || !isSeen) return undefined

  const scale = cssScaleOf(element)
  const [width, height] = [box.width / scale, box.height / scale]
  const holding = `holding "${excerptOf(element.textContent ?? '')}"`
  if (width > maxWidth + 0.5) {
    return `pill is ${Math.round(width)}px wide (budget ${maxWidth}px) ${holding} — a pill holds a short label: ${CLAMP}`
  }
  const overflow = findOverflow(element, scale)
  if (overflow) {
    return `pill overflows ${overflow.past} by ${Math.round(overflow.amount)}px ${holding} — a pill never runs past its row or the page gutter: let the row wrap and give the pill max-w-full with a truncating label.`
  }
  const lines = countLines(element, counted, scale)
  if (lines > 1) return `pill wraps to ${lines} lines ${holding} — a pill is one line: ${CLAMP}`
  if (Math.abs(width - height) < 1) return undefined
  const room = emptyRoom(element, scale)
  if (room === undefined || room <= ROOM_PX) return undefined
  return `pill is stretched: ${Math.round(room)}px of empty capsule beside "${excerptOf(element.textContent ?? '')}" — a pill hugs its label; stop the parent stretching it (a grid cell: justify-self-start; drop w-full / flex-1), or render a full-width tappable item as a row, never a pill.`
}

/** A check for developers: outlines pills that wrap, stretch or run past their row. Answers what stops it. */
export function enablePillGuard(options: { root?: Document | Element; maxWidth?: number } = {}): () => void {
  const guard: LayoutGuard = {
    name: 'pill-guard',
    selector: PILLS,
    noun: 'element',
    mark: 'data-orvek-pill-violation',
    hearsResize: true,
    find: (element) => findPillViolation(element, options.maxWidth),
  }
  return startLayoutGuard(guard, options.root)
}
