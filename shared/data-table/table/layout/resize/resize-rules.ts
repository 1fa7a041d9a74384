import { type WidthLimits, withinLimits } from '@quendal/data-table/table/layout/widths/column-widths'

const STEP_PX = 8
const LONG_STEP_PX = 32

interface ResizeKey {
  readonly key: string
  readonly shiftKey: boolean
}

/** The width that a key gives the column; nothing for any other key. From right to left, handles stand at the left. */
export function widthAfterKey(
  { key, shiftKey }: ResizeKey,
  width: number,
  limits: WidthLimits,
  isRightToLeft: boolean,
): number | undefined {
  const step = (shiftKey ? LONG_STEP_PX : STEP_PX) * (isRightToLeft ? -1 : 1)
  switch (key) {
    case 'ArrowLeft':
      return withinLimits(width - step, limits)
    case 'ArrowRight':
      return withinLimits(width + step, limits)
    case 'Home':
      return limits.min
    case 'End':
      return limits.max
    default:
      return undefined
  }
}
