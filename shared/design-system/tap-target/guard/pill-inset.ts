/*
 * Measures how far the ink of a pill-shaped button lies from its left and right edges, and words a
 * warning when the two distances differ by more than 2px. `findPillInsetWarning` filters by role,
 * size, roundness and paint, then walks the child nodes for horizontal spans and compares the
 * outermost ones with the box. Rectangles come in screen pixels, so sizes and distances are
 * divided by the scale before they meet a limit.
 */
import { cssScaleOf } from '@quendal/kit/layout-scale'
import { hasBackground, isInFlow, pixels } from './elements'

const PRESSABLE = "button, a[href], [role='button'], [role='tab'], [role='radio'], [role='menuitem']"
const TEXT_ENTRY =
  "input, textarea, select, [contenteditable='true'], [role='textbox'], [role='searchbox'], [role='combobox']"
const NOT_JUDGED =
  "[data-orvek-control='select'], [data-orvek-control='field'], [role='switch'], [role='checkbox'], [role='slider'], [role='radio']"
const INK_BOX = "img, picture, video, canvas, [role='status'], [role='progressbar']"

const BOUNDS_PX = { minWidth: 20, maxWidth: 320, minHeight: 16, maxHeight: 48 }
const RADIUS_TOLERANCE_PX = 1
const ALLOWED_DIFFERENCE_PX = 2

interface Span {
  readonly left: number
  readonly right: number
}

/**
 * The element may be pressable itself, lie inside something pressable or hold it, but a text field
 * in it rules it out.
 */
export function isPillButton(element: Element): boolean {
  if (element.matches(TEXT_ENTRY) || element.querySelector(TEXT_ENTRY)) return false
  return Boolean(element.closest(PRESSABLE) ?? element.querySelector(PRESSABLE))
}

const isPainted = (style: CSSStyleDeclaration) => hasBackground(style) || pixels(style.borderLeftWidth) > 0

function radiusOf({ borderTopLeftRadius: radius }: CSSStyleDeclaration, width: number): number {
  // WebKit leaves the radius of `rounded-full` as the calculation that it is.
  if (radius.includes('infinity')) return Number.POSITIVE_INFINITY
  // A percentage counts against the width: 50% of a 40px wide box gives 20px.
  return radius.endsWith('%') ? (pixels(radius) * width) / 100 : pixels(radius)
}

function isJudged(element: Element, width: number, height: number): boolean {
  const style = getComputedStyle(element)
  const { minWidth, maxWidth, minHeight, maxHeight } = BOUNDS_PX
  if (width < minWidth || width > maxWidth || height < minHeight || height > maxHeight) return false
  // At a height of 32px the radius must be at least 15px, which is half the height less the
  // tolerance.
  if (radiusOf(style, width) < height / 2 - RADIUS_TOLERANCE_PX || !isPainted(style)) return false
  // Flex content that is pushed to one side or spread apart is uneven by its layout, not by its
  // padding.
  if (style.display.includes('flex') && !/center|normal/.test(style.justifyContent)) return false
  return !element.matches(NOT_JUDGED) && element.querySelectorAll(PRESSABLE).length <= 1
}

function drawingInk(drawing: SVGSVGElement): Span[] {
  const [shapes, matrix] = [drawing.getBBox(), drawing.getScreenCTM()]
  if (!matrix || shapes.width + shapes.height === 0) return []
  const { transform, rotate, stroke, strokeWidth, width } = getComputedStyle(drawing)
  // Turning a drawing widens its bounding rectangle but keeps the centre, so the span is the CSS
  // width laid around that centre.
  if (matrix.b !== 0 || matrix.c !== 0 || !new DOMMatrix(transform).isIdentity || rotate !== 'none') {
    const { left, right } = drawing.getBoundingClientRect()
    const [centre, half] = [(left + right) / 2, pixels(width) / 2]
    return [{ left: centre - half, right: centre + half }]
  }
  // A stroke is painted half outside its path, and `getBBox` leaves it out.
  const halfStroke = stroke === 'none' ? 0 : pixels(strokeWidth) / 2
  const onScreen = (x: number) => matrix.a * x + matrix.e
  return [{ left: onScreen(shapes.x - halfStroke), right: onScreen(shapes.x + shapes.width + halfStroke) }]
}

function textInk(text: Text): Span[] {
  const range = new Range()
  range.selectNodeContents(text)
  return text.data.trim() ? [...range.getClientRects()] : []
}

function inkInside(element: Element): Span[] {
  const ink = [...element.childNodes].flatMap((node): Span[] => {
    if (node instanceof Text) return textInk(node)
    if (!(node instanceof Element) || !isInFlow(node)) return []
    const style = getComputedStyle(node)
    if (style.visibility === 'hidden') return []
    if (node instanceof SVGSVGElement) return drawingInk(node)
    // A painted box counts whole, with its own padding; an unpainted one only through what is
    // inside it.
    return node.matches(INK_BOX) || isPainted(style) ? [node.getBoundingClientRect()] : inkInside(node)
  })
  if (getComputedStyle(element).overflowX === 'visible') return ink
  const clip = element.getBoundingClientRect()
  // A span wholly outside the clip ends up with its right before its left, and the caller filters
  // it out.
  return ink.map(({ left, right }) => ({ left: Math.max(left, clip.left), right: Math.min(right, clip.right) }))
}

export function findPillInsetWarning(element: Element): string | undefined {
  if (!element.isConnected || !isPillButton(element)) return undefined
  const [box, scale] = [element.getBoundingClientRect(), cssScaleOf(element)]
  const ink = isJudged(element, box.width / scale, box.height / scale)
    ? inkInside(element).filter(({ left, right }) => right > left)
    : []
  if (ink.length === 0) return undefined

  const left = (Math.min(...ink.map((span) => span.left)) - box.left) / scale
  const right = (box.right - Math.max(...ink.map((span) => span.right))) / scale
  // Distances of 10px and 8px pass, 20px and 8px don't. Ink that sticks out of the box gives a
  // negative distance and is not judged.
  if (left < 0 || right < 0 || Math.abs(left - right) <= ALLOWED_DIFFERENCE_PX) return undefined
  return `pill ink is off-centre: ${left.toFixed(1)}px left vs ${right.toFixed(1)}px right — pad both sides alike and let the glyph trim (tap-target, THE OPTICAL GLYPH TRIM) remove the glyph's air; never shave one side by hand`
}
