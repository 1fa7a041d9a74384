/*
 * Finds the classes that would change more than the glyph's colour, and names them in one message.
 */
import { isTapTargetGuardOn } from './slots'

const STEMS =
  'scale|translate|h|w|size|min-h|min-w|max-h|max-w|[pm][xysetblr]?|gap|space-[xy]|bg|rounded|border|ring|shadow|' +
  'absolute|relative|fixed|sticky|inset|top|left|right|bottom|flex|grid|block|inline|hidden|z|shrink|grow|basis|self|order'
/**
 * A stem must follow the start or a colon, and end there or go on with `-` or `[`. So
 * `md:hover:!-mt-1` matches through `mt`, but `placeholder-red` does not match through `p`.
 */
const LAYOUT_CLASS = new RegExp(`(?:^|:)!?-?(?:\\[&|(?:${STEMS})(?:[-[]|$))`)

export function classNameMisuse(className: string): string | undefined {
  if (!isTapTargetGuardOn()) return undefined
  const misused = className.split(/\s+/).filter((name) => LAYOUT_CLASS.test(name))
  return misused.length > 0 ? `className is the glyph color only — remove "${misused.join(' ')}"` : undefined
}
