/** In pixels. */
const GAP = 6
const LEAST_CLEARANCE = 12
const LABEL_ROOM = 16

interface HeadBox {
  readonly left: number
  readonly right: number
  readonly isRightAligned: boolean
}

interface ControlBox {
  readonly left: number
  readonly right: number
}

/** How the content of a head keeps clear of a control that lies over it. */
interface Clearance {
  /** "shift" moves the content of a head whose text stands at its right. */
  readonly side: 'start' | 'end' | 'shift'
  readonly px: number
}

/**
 * What the heads under a control that scrolls the table do about it. The box is the part of the table that can be seen,
 * and the controls are given with the one at the right first.
 */
export function headClearance(head: HeadBox, view: ControlBox, controls: readonly ControlBox[]): Clearance | undefined {
  const control = controls.find(({ left, right }) => head.right > left && head.left < right)
  if (!control) return undefined
  const before = control.left - Math.max(head.left, view.left)
  const after = Math.min(head.right, view.right) - control.right
  const side = before >= after ? 'end' : 'start'
  const covered = side === 'end' ? head.right - control.left : control.right - head.left
  const most = Math.max(LEAST_CLEARANCE, Math.round(head.right - head.left) - LABEL_ROOM)
  const px = Math.max(LEAST_CLEARANCE, Math.min(Math.round(covered + GAP), most))
  return { side: side === 'end' && head.isRightAligned && head.right <= view.right + 1 ? 'shift' : side, px }
}

interface SideScroll {
  readonly scrollLeft: number
  readonly clientWidth: number
  readonly scrollWidth: number
}

/** Which way there is more to see. From right to left, positions are counted below zero. */
export function hiddenSides({ scrollLeft, clientWidth, scrollWidth }: SideScroll, isRightToLeft: boolean) {
  const passed = Math.abs(scrollLeft)
  const [start, end] = [passed > 2, passed + clientWidth < scrollWidth - 2]
  return isRightToLeft ? { left: end, right: start } : { left: start, right: end }
}

interface Extent {
  readonly top: number
  readonly bottom: number
}

/** How far the head moves down to stay in view while the page scrolls. It never passes the last row. */
export const headOffset = (edge: number, table: Extent, headHeight: number): number =>
  Math.max(0, Math.min(edge - table.top, table.bottom - headHeight - table.top))
