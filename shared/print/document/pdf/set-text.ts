// Lines and reading direction of one paragraph.
import { isCjk, RTL_SCRIPT, THAI } from '../fonts/characters'
import { isRtlText, reorderBidi } from './bidi'
import { breakLines, type LineSetter } from './break-lines'
import { substituteGlyphs } from './glyphs'
import type { Marks } from './inline-runs'
import type { PdfContext } from './pdf-context'
import type { PdfNode, PdfRun } from './pdf-node'
import { textOfRuns } from './run-pieces'

/** Such a sentence has no blanks, and a line may end within it nearly anywhere. */
const hasCjk = (text: string) => Array.from(text).some((sign) => isCjk(sign.codePointAt(0) ?? 0))

interface SetText {
  readonly text: readonly PdfRun[]
  readonly alignment?: 'right'
}

/**
 * The runs as they come to stand in lines of this width. Without hyphens, the writer finds the lines by itself, but not in Thai,
 * which it breaks within words.
 */
export function setText(
  runs: readonly PdfRun[],
  { faces, setter }: Pick<PdfContext, 'faces' | 'setter'>,
  width: number,
  { isHyphenated = true } = {},
): SetText {
  const text = textOfRuns(runs)
  const hasRtl = RTL_SCRIPT.test(text)
  if (!hasRtl && !THAI.test(text)) {
    return { text: setter && isHyphenated && !hasCjk(text) ? breakLines(runs, width, setter) : runs }
  }
  const whole: LineSetter = setter ?? { measure: faces.measure, split: (word) => [word] }
  if (!hasRtl) return { text: breakLines(runs, width, whole) }
  // The order is made line by line, so the lines must be known.
  const isRtl = isRtlText(text)
  return { text: reorderBidi(breakLines(runs, width, whole), isRtl), ...(isRtl && { alignment: 'right' }) }
}

/** A text without markup, such as the title. */
const plainRuns = (text: string, { faces, onDropped }: PdfContext, marks: Marks = {}): PdfRun[] =>
  substituteGlyphs([{ ...marks, text }], faces, onDropped)

export const plainNode = (text: string, context: PdfContext, marks: Marks, more: PdfNode = {}): PdfNode => ({
  ...setText(plainRuns(text, context, marks), context, context.width, { isHyphenated: false }),
  ...more,
})
