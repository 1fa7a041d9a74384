import { globalSlot } from '@quendal/kit/global-slot'

/** In pixels of a page whose text has its usual size. */
const FONTS = {
  header: { font: '600 11px Inter, sans-serif', characterPx: 8 },
  cell: { font: '400 13px Inter, sans-serif', characterPx: 7.5 },
} as const
type TextPart = keyof typeof FONTS

/** The page sets its letters a little apart. */
const LETTER_SPACING = 1.05
const USUAL_TEXT_PX = 16

/** How much larger the person has set all text. Margins grow with it. */
export const textScale = (): number =>
  typeof document === 'undefined'
    ? 1
    : Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / USUAL_TEXT_PX || 1

function surfaceOf(part: TextPart): CanvasRenderingContext2D | null {
  return globalSlot(`quendal.data-table.${part}-text`, () => {
    const surface = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d')
    if (surface) surface.font = FONTS[part].font
    return surface
  })
}

/** The width that the longest of the texts needs on one line, in pixels; an estimate where nothing can be drawn. */
export function widestText(texts: Iterable<string>, part: TextPart): number {
  const surface = surfaceOf(part)
  let widest = 0
  for (const text of texts) {
    const width = surface ? surface.measureText(text).width * LETTER_SPACING : text.length * FONTS[part].characterPx
    widest = Math.max(widest, width)
  }
  return Math.ceil(widest * textScale())
}

const knownLabels = () => globalSlot('quendal.data-table.header-labels', () => new Map<string, number>())

/** The width that a header's label needs on one line. */
export function headerLabelWidth(label: string, mode: 'canvas' | 'estimate' = 'canvas'): number {
  if (mode === 'estimate') return Math.ceil(label.length * FONTS.header.characterPx)
  const key = `${textScale()} ${label}`
  const width = knownLabels().get(key) ?? widestText([label.toUpperCase()], 'header')
  knownLabels().set(key, width)
  return width
}
