import type { Sides } from './pdf-node'

export const PDF_COLORS = {
  paper: '#ffffff',
  text: '#1f2937',
  heading: '#111827',
  muted: '#6b7280',
  link: '#1d4ed8',
  rule: '#d1d5db',
  codeBg: '#f6f8fa',
  danger: '#b91c1c',
} as const

export const INLINE_CODE_COLOR = '#f3f4f6'
export const THIN_LINE_COLOR = '#e5e7eb'
export const COVER_TEXT_COLOR = '#4b5563'

export const LINE_HEIGHT = 1.3
/** Between the columns of a section. */
export const COLUMN_GAP = 18

interface Style {
  readonly fontSize?: number
  readonly bold?: boolean
  readonly italics?: boolean
  readonly color?: string
  readonly lineHeight?: number
  readonly margin?: Sides
}

/** The styles of a document whose text has this size. */
export function pdfStyles(size: number): Readonly<Record<string, Style>> {
  const heading = (times: number, before: number, after: number, italics = false): Style => ({
    fontSize: times * size,
    bold: true,
    italics,
    color: PDF_COLORS.heading,
    margin: [0, before, 0, after],
  })
  return {
    p: { margin: [0, 0, 0, 7] },
    h1: heading(1.8, 14, 6),
    h2: heading(1.45, 12, 5),
    h3: heading(1.2, 10, 4),
    h4: heading(1.05, 8, 3),
    h5: heading(1, 8, 3),
    h6: heading(1, 8, 3, true),
    caption: { fontSize: 0.9 * size, color: PDF_COLORS.muted },
    tocTitle: heading(1.45, 0, 10),
    toc: { fontSize: size },
    tocL1: { fontSize: size, bold: true },
    coverTitle: { fontSize: 30, bold: true, color: PDF_COLORS.heading, lineHeight: 1.1 },
    coverSubtitle: { fontSize: 16, color: COVER_TEXT_COLOR, margin: [0, 10, 0, 0] },
    coverMeta: { fontSize: 12, color: COVER_TEXT_COLOR, margin: [0, 4, 0, 0] },
  }
}
