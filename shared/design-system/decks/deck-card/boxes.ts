/**
 * Rectangle arithmetic in window coordinates, and on top of it the tests of whether an element can
 * be seen. The visible frame starts as the window and is narrowed by each clipping ancestor; full
 * visibility is then measured against that frame. The on-screen test is looser: it looks at the
 * window alone and is content with a part of the element.
 */
export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const boxOf = ({ left, top, right, bottom }: Box): Box => ({ left, top, right, bottom })

/**
 * Spans of 0 to 10 and 6 to 20 share 4. Both sides are tested before multiplying, because boxes
 * apart in both directions would give two negative numbers and a positive area.
 */
export function overlapArea(one: Box, other: Box): number {
  const width = Math.min(one.right, other.right) - Math.max(one.left, other.left)
  const height = Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top)
  return width > 0 && height > 0 ? width * height : 0
}

/**
 * Boxes that merely touch have no common part, so they give undefined too.
 */
export function intersection(one: Box, other: Box): Box | undefined {
  const cut = {
    left: Math.max(one.left, other.left),
    top: Math.max(one.top, other.top),
    right: Math.min(one.right, other.right),
    bottom: Math.min(one.bottom, other.bottom),
  }
  return cut.right > cut.left && cut.bottom > cut.top ? cut : undefined
}

const CLIPS = /hidden|clip|auto|scroll/

export function clips(element: Element): boolean {
  const { overflowX, overflowY } = getComputedStyle(element)
  return CLIPS.test(overflowX) || CLIPS.test(overflowY)
}

/** The part of the window in which the element can be seen, as nothing around it cuts it off there. */
export function visibleFrame(element: Element): Box {
  let frame: Box = { left: 0, top: 0, right: window.innerWidth, bottom: window.innerHeight }
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (!clips(around)) continue
    const box = around.getBoundingClientRect()
    // An ancestor without a size is skipped, and one that shares nothing with the frame leaves it
    // as it was, so the frame does not become empty through an ancestor.
    if (box.width > 0 && box.height > 0) frame = intersection(frame, box) ?? frame
  }
  return frame
}

/** Whether no more than a pixel of it is cut off. */
export function isFullyVisible(element: Element): boolean {
  const box = element.getBoundingClientRect()
  // Nothing is drawn, so nothing can be cut off.
  if (box.width === 0 && box.height === 0) return true
  const { left, top, right, bottom } = visibleFrame(element)
  return box.left >= left - 1 && box.top >= top - 1 && box.right <= right + 1 && box.bottom <= bottom + 1
}

function isShown(element: Element | null | undefined): boolean {
  if (!element?.isConnected || element.getClientRects().length === 0) return false
  const { visibility, display, opacity } = getComputedStyle(element)
  if (visibility === 'hidden' || display === 'none' || opacity === '0') return false
  const { left, top, right, bottom } = element.getBoundingClientRect()
  return right > left && bottom > top && right > 0 && bottom > 0 && left < innerWidth && top < innerHeight
}

/** Whether the person sees what answers in this direction: the edge's button, or the choice on the card. */
export function isShownOnScreen(layer: HTMLElement, edge: Element | null | undefined, direction: string): boolean {
  // A layer without a width has no layout to judge by, so the answer counts as shown.
  if (layer.offsetWidth === 0) return true
  return isShown(edge) || isShown(layer.querySelector(`.orvek-sd-choice[data-dir="${direction}"]`))
}
