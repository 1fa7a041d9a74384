import { HIGHLIGHT_COLOR } from '../colors'
import { isWinAnsi } from '../fonts/characters'
import { CODE_FONT } from '../fonts/pdf-writer'
import type { DocumentInline } from '../tree/document-tree'
import { withWholeAmounts } from './column-widths'
import { mathTextRuns } from './formula-runs'
import { substituteGlyphs } from './glyphs'
import { isFollowed } from './link-schemes'
import { INLINE_CODE_COLOR, PDF_COLORS } from './look'
import { destination, type PdfContext } from './pdf-context'
import type { PdfRun } from './pdf-node'

/** The looks and links that runs take over from the elements around them. */
export type Marks = Omit<PdfRun, 'text'>

function runsOf(inline: DocumentInline, marks: Marks, context: PdfContext): PdfRun[] {
  const { tree } = context
  const size = marks.fontSize ?? tree.settings.fontSize
  const inner = (inlines: readonly DocumentInline[], more: Marks) =>
    inlines.flatMap((one) => runsOf(one, { ...marks, ...more }, context))
  const run = (text: string, more: Marks = {}): PdfRun[] => (text === '' ? [] : [{ ...marks, ...more, text }])
  const missing = { bold: true, color: PDF_COLORS.danger }
  switch (inline.type) {
    case 'text':
      // A line's end in the source is a blank; the writer would end the line.
      return run(withWholeAmounts(inline.value.replaceAll('\n', ' ')))
    case 'strong':
      return inner(inline.children, { bold: true })
    case 'emphasis':
      return inner(inline.children, { italics: true })
    case 'delete':
      return inner(inline.children, { decoration: 'lineThrough' })
    case 'highlight':
      return inner(inline.children, { background: HIGHLIGHT_COLOR })
    case 'superscript':
      return inner(inline.children, { sup: true })
    case 'subscript':
      return inner(inline.children, { sub: true })
    case 'code':
      return run(inline.value, {
        fontSize: 0.92 * size,
        background: INLINE_CODE_COLOR,
        ...(isWinAnsi(inline.value) && { font: CODE_FONT }),
      })
    case 'break':
      return run('\n')
    case 'link':
      return inner(inline.children, isFollowed(inline.url) ? { link: inline.url.trim(), color: PDF_COLORS.link } : {})
    case 'image':
      return run(inline.alt)
    case 'xref':
      if (!inline.resolved) return run(inline.label, missing)
      return run(inline.label, {
        color: PDF_COLORS.link,
        linkToDestination: destination(inline.target.replace(/^sec:/, '')),
      })
    case 'cite':
      if (!inline.resolved) return run(inline.label, missing)
      return run(inline.label, { linkToDestination: destination(`ref-${inline.keys[0]}`) })
    case 'noteRef':
      return run(String(inline.n), {
        sup: true,
        color: PDF_COLORS.link,
        linkToDestination: destination(`note-${inline.n}`),
      })
    case 'math':
      return mathTextRuns(inline.tex, inline.display, tree).map((piece) => ({ ...marks, ...piece }))
  }
}

/** The words as runs that the writer's fonts can draw. */
export const inlineRuns = (inlines: readonly DocumentInline[], context: PdfContext, marks: Marks = {}): PdfRun[] =>
  substituteGlyphs(
    inlines.flatMap((inline) => runsOf(inline, marks, context)),
    context.faces,
    context.onDropped,
  )
