// What the drag's word must not cover, measured once for each drag and then moved along with the card.
import { cardTilt } from '@quendal/design-system/deck-hand'
import { type Box, boxOf, clips, intersection } from './boxes'

/**
 * Boxes as they stand with the layer's inline transform taken off, in viewport pixels. `avoid` and
 * `moving` belong together by index, so they must be built and changed in step.
 */
export interface StampGeometry {
  readonly card: Box
  readonly avoid: readonly Box[]
  /** For each of them, whether it travels with the card. */
  readonly moving: readonly boolean[]
  /** The point that the card turns around. */
  readonly origin: { readonly x: number; readonly y: number }
}

const CONTROLS =
  'button, a[href], input, select, textarea, [role="button"], .orvek-sd-tag, .orvek-sd-degree, .orvek-sd-choices, .orvek-sd-turnrow, .orvek-sd-reveal'
const DRAWN = 'img, svg, canvas, video, picture, iframe, [role="img"], [role="progressbar"], [role="meter"]'
const NOT_READ = '.orvek-sd-wash, .orvek-sd-sr'

/** A box cut to all that clips its element within the layer. Each clipping element is measured once. */
function clipperOf(layer: Element) {
  // Null stands for an element that was measured and cuts nothing; undefined means that it has not
  // been asked yet.
  const clipBoxes = new Map<Element, Box | null>()
  const clipBox = (element: Element) => {
    let box = clipBoxes.get(element)
    if (box === undefined) {
      const rect = clips(element) ? element.getBoundingClientRect() : undefined
      box = rect && rect.width > 0 && rect.height > 0 ? boxOf(rect) : null
      clipBoxes.set(element, box)
    }
    return box
  }
  return (rect: Box, element: Element | null): Box | undefined => {
    let cut: Box | undefined = boxOf(rect)
    for (let around = element; cut && around; around = around.parentElement) {
      const box = clipBox(around)
      if (box) cut = intersection(cut, box)
      // Comes after the cut, so the layer's own clipping still counts.
      if (around === layer) break
    }
    return cut && cut.right > cut.left && cut.bottom > cut.top ? cut : undefined
  }
}

function textBoxes(layer: Element, clip: ReturnType<typeof clipperOf>): Box[] {
  const boxes: Box[] = []
  const texts = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const { parentElement } = node
    if (!node.nodeValue?.trim() || parentElement?.closest(NOT_READ)) continue
    range.selectNodeContents(node)
    // One box for each rendered line, so the blank rest of a short last line stays open to the
    // stamp.
    for (const line of range.getClientRects()) {
      const box = clip(line, parentElement)
      if (box) boxes.push(box)
    }
  }
  return boxes
}

export function measureStampGeometry(layer: HTMLElement): StampGeometry {
  const { transform } = layer.style
  // The drag's own transform would shift and turn every measured box. It is put back in `finally`,
  // so the card keeps its place even when measuring throws.
  layer.style.transform = ''
  try {
    const rect = layer.getBoundingClientRect()
    const clip = clipperOf(layer)
    const halfArea = (rect.width * rect.height) / 2
    const moving = textBoxes(layer, clip)
    for (const element of layer.querySelectorAll(`${CONTROLS}, ${DRAWN}`)) {
      // The shapes inside an svg are skipped, as the svg itself is already measured.
      if (element.closest(NOT_READ) || element.parentElement?.closest('svg')) continue
      const box = clip(element.getBoundingClientRect(), element.parentElement)
      const isControl = element.matches(CONTROLS)
      // A drawing of half the layer or more is no obstacle, or a large picture would leave the
      // stamp hardly any room on the card. On a layer of 400 by 500 the limit is 100000: an image
      // of 300 by 300 counts, one of 400 by 300 does not. Controls count at any size.
      if (box && (isControl || (box.right - box.left) * (box.bottom - box.top) < halfArea)) moving.push(box)
    }
    const root = layer.closest('.orvek-sd')
    // Buttons and counters around the card stay where they are during a drag, so they are marked
    // as not moving.
    const still = [...(root?.querySelectorAll('button, .orvek-sd-counter, [role="progressbar"]') ?? [])]
      .filter((element) => !layer.contains(element) && !element.closest(NOT_READ))
      .map((element) => element.getBoundingClientRect())
      .filter(({ width, height }) => width > 0 && height > 0)
      .map(boxOf)
    return {
      card: boxOf(rect),
      avoid: [...moving, ...still],
      moving: [...moving.map(() => true), ...still.map(() => false)],
      origin: { x: rect.left + rect.width / 2, y: rect.top + rect.height / 2 },
    }
  } finally {
    layer.style.transform = transform
  }
}

/** The geometry as it stands when the card is dragged so far. */
export function moveObstacles({ card, avoid, moving, origin }: StampGeometry, dx: number, dy: number) {
  if (dx === 0 && dy === 0) return { card, avoid }
  const angle = (cardTilt(dx) * Math.PI) / 180
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  // Turns the four corners around the origin, shifts them, and takes the upright box around them.
  // That box is larger than the turned one: 100 by 40 at 10 degrees becomes about 105 by 57, so
  // the stamp keeps off a little more than needed.
  const moved = ({ left, top, right, bottom }: Box): Box => {
    const corners = [
      [left, top],
      [right, top],
      [left, bottom],
      [right, bottom],
    ].map(([x = 0, y = 0]) => ({
      x: origin.x + (x - origin.x) * cos - (y - origin.y) * sin + dx,
      y: origin.y + (x - origin.x) * sin + (y - origin.y) * cos + dy,
    }))
    const xs = corners.map(({ x }) => x)
    const ys = corners.map(({ y }) => y)
    return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) }
  }
  return { card: moved(card), avoid: avoid.map((box, at) => (moving[at] ? moved(box) : box)) }
}
