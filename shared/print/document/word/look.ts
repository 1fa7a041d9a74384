import type { IParagraphStyleOptions } from 'docx'
import { HIGHLIGHT_COLOR } from '../colors'
import { COVER_TEXT_COLOR, INLINE_CODE_COLOR, PDF_COLORS, THIN_LINE_COLOR } from '../pdf/look'

/** Word writes colours without their sign. */
export const hex = (color: string) => color.slice(1).toUpperCase()

export const DOCX_COLORS = {
  text: hex(PDF_COLORS.text),
  heading: hex(PDF_COLORS.heading),
  muted: hex(PDF_COLORS.muted),
  link: hex(PDF_COLORS.link),
  rule: hex(PDF_COLORS.rule),
  codeBg: hex(PDF_COLORS.codeBg),
  danger: hex(PDF_COLORS.danger),
  shade: hex(INLINE_CODE_COLOR),
  highlight: hex(HIGHLIGHT_COLOR),
  thinLine: hex(THIN_LINE_COLOR),
  cover: hex(COVER_TEXT_COLOR),
} as const

export const CODE_FONT = 'Consolas'
const HEADING_FONT = 'Calibri'

export const TWIPS_PER_POINT = 20
export const twips = (points: number): number => Math.round(points * TWIPS_PER_POINT)
export const halfPoints = (points: number): number => Math.round(points * 2)

/** Below each paragraph. */
export const PARAGRAPH_GAP = 140

/** Each list level is this much further in. */
export const LIST_INDENT = 360
export const MARKER_INDENT = 60
/** The marker stands so far before its text. */
export const MARKER_WIDTH = 300

/** Times the size of the text. */
const HEADING_SIZES = [1.8, 1.45, 1.2, 1.05, 1, 1] as const

const BASE = { basedOn: 'Normal' } as const

export function paragraphStyles(fontSize: number): IParagraphStyleOptions[] {
  const { heading, muted, cover, codeBg } = DOCX_COLORS
  const titled = (points: number) => ({ font: HEADING_FONT, size: halfPoints(points), bold: true, color: heading })
  return [
    ...HEADING_SIZES.map((times, index) => {
      const points = times * fontSize
      return {
        ...BASE,
        id: `Heading${index + 1}`,
        name: `Heading ${index + 1}`,
        next: 'Normal',
        quickFormat: true,
        run: titled(points),
        paragraph: {
          spacing: { before: Math.round(14 * points), after: Math.round(5 * points) },
          keepNext: true,
          keepLines: true,
          outlineLevel: index,
        },
      }
    }),
    { ...BASE, id: 'Title', name: 'Title', run: titled(30), paragraph: { spacing: { after: 200 } } },
    { ...BASE, id: 'Subtitle', name: 'Subtitle', run: { font: HEADING_FONT, size: halfPoints(16), color: cover } },
    {
      ...BASE,
      id: 'Caption',
      name: 'Caption',
      next: 'Normal',
      run: { font: HEADING_FONT, size: halfPoints(0.9 * fontSize), color: muted },
      paragraph: { spacing: { before: 60, after: 160 } },
    },
    {
      ...BASE,
      id: 'TOCHeading',
      name: 'TOC Heading',
      next: 'Normal',
      run: titled(1.45 * fontSize),
      paragraph: { spacing: { after: 200 } },
    },
    ...HEADING_SIZES.map((_, index) => ({
      ...BASE,
      id: `TOC${index + 1}`,
      name: `toc ${index + 1}`,
      next: 'Normal',
      paragraph: { spacing: { after: 80 }, indent: { left: index * 240 } },
    })),
    {
      ...BASE,
      id: 'SourceCode',
      name: 'Source Code',
      run: { font: CODE_FONT, size: halfPoints(0.8 * fontSize) },
      paragraph: { spacing: { after: 0, line: 260 }, shading: { type: 'clear', fill: codeBg } },
    },
  ]
}
