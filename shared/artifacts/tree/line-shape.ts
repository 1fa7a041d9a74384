import { columnGap } from './label'
import { continuedRails } from './prefix'
import { isRailGlyph, type TreeLine } from './tree-lines'

/** The text keeps at least so many columns. Where that isn't possible, indents and second columns give way. */
const LEAST_TEXT = 24
const BRANCH = 4

export interface LineShape {
  /** The column at which the label is drawn. */
  readonly start: number
  readonly wrappedLabel: string
  /** The column at which a wrapped line goes on. */
  readonly hang: number
  /** The rails that stand beside the wrapped lines, as wide as `hang`. */
  readonly gutter: string
}

function drawnStart({ text, connector, start }: TreeLine, columns: number): number {
  if (connector || start === 0 || columns - start >= LEAST_TEXT) return start
  for (let column = start - 1; column >= 0; column--) {
    if (isRailGlyph(text[column])) return Math.min(start, column + BRANCH)
  }
  return start
}

/**
 * Where the label and its wrapped lines begin, in a view that is `columns` wide. `next` is the next visible line that
 * isn't blank.
 */
export function lineShape(line: TreeLine, next: TreeLine | undefined, columns: number): LineShape {
  const start = drawnStart(line, columns)
  let { label } = line
  let hang = start
  const gap = columnGap(label)
  if (gap) {
    const end = gap.at + gap.length
    if (columns - (start + end) >= LEAST_TEXT) hang += end
    else label = `${label.slice(0, gap.at)}  ${label.slice(end)}`
  }
  let gutter = continuedRails(line.text.slice(0, start))
  const below = next && start < next.start ? next.text[start] : undefined
  if (below !== undefined && isRailGlyph(below) && columns - (start + BRANCH) >= LEAST_TEXT) {
    hang = Math.max(hang, start + BRANCH)
    gutter = gutter.padEnd(start) + (/[|+`]/.test(below) ? '|' : '│')
  }
  return { start, wrappedLabel: label, hang, gutter: gutter.padEnd(hang).slice(0, hang) }
}
