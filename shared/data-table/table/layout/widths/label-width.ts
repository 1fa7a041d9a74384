import { globalSlot } from '@quendal/kit/global-slot'

const HEADER_FONT = '600 11px Inter, sans-serif'
const CHARACTER_PX = 7.5

interface Measurer {
  readonly widths: Map<string, number>
  /** Null where the page has no drawing surface. */
  readonly surface: CanvasRenderingContext2D | null
}

function measurer(): Measurer {
  return globalSlot('quendal.data-table.header-labels', () => {
    const surface = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d')
    if (surface) surface.font = HEADER_FONT
    return { widths: new Map(), surface }
  })
}

/** The width that a header's label needs on one line, in pixels. */
export function headerLabelWidth(label: string, mode: 'canvas' | 'estimate' = 'canvas'): number {
  const { widths, surface } = measurer()
  if (mode === 'estimate' || !surface) return Math.ceil(label.length * CHARACTER_PX)
  const known = widths.get(label)
  if (known !== undefined) return known
  const width = Math.ceil(surface.measureText(label.toUpperCase()).width)
  widths.set(label, width)
  return width
}
