interface MeasuredBox {
  /** In pixels, inside its frame. */
  readonly height: number
  /** Where the content ends, from the box's top. */
  readonly contentBottom: number
  readonly contentHeight: number
  readonly shownCount: number
}

/** Fractions of a pixel are no room. */
const SLACK_PX = 1

/** How many more rows would fill the box; none where it is full, or not shown. */
export function rowsThatFill({ height, contentBottom, contentHeight, shownCount }: MeasuredBox): number {
  const unused = height - contentBottom
  if (contentBottom <= 0 || unused <= SLACK_PX) return 0
  const rowHeight = Math.max(1, contentHeight / Math.max(1, shownCount))
  return Math.max(1, Math.ceil(unused / rowHeight))
}
