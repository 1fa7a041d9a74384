import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { isRecord } from '@quendal/kit/unknown-value'
import type { Printer, SettingValues } from '@quendal/print/options/printer'
import { openPrintWindow } from '@quendal/print/page/print-window'
import { type DiagramSpec, diagramIn } from '@quendal/rich-content/figures/diagram-spec'
import type { Box } from '../../layouts/graph'
import { boundsOf } from '../../layouts/measures'
import type { Orientation } from './print-page'

const CAPTURES = ['capture-landscape', 'capture-portrait']

const VARIANTS = [
  {
    id: 'capture-landscape',
    label: 'Screenshot — Landscape PDF',
    description: 'Captures the diagram exactly as displayed. Best for most diagrams.',
  },
  {
    id: 'capture-portrait',
    label: 'Screenshot — Portrait PDF',
    description: 'Same capture, rotated to portrait orientation.',
  },
  {
    id: 'svg-landscape',
    label: 'Vector — Landscape (print dialog)',
    description: 'Resolution-independent SVG. Opens browser print dialog. Best for large diagrams.',
  },
  {
    id: 'svg-portrait',
    label: 'Vector — Portrait (print dialog)',
    description: 'Same vector output, portrait layout.',
  },
] as const

const SETTINGS = [
  {
    type: 'boolean',
    id: 'highRes',
    label: 'High resolution',
    description: 'Render at 3× scale instead of 2×. Larger file, sharper output.',
    defaultValue: false,
    appliesTo: CAPTURES,
  },
  {
    type: 'boolean',
    id: 'darkMode',
    label: 'Dark background',
    description: 'Use dark theme colors in the exported PDF.',
    defaultValue: false,
    appliesTo: CAPTURES,
  },
] as const

interface PrintedCanvas {
  /** What is captured; nothing while no canvas is drawn. */
  element(): HTMLElement | null
  /** Without those of folded branches. */
  shownBoxes(): ReadonlyMap<string, Box>
}

/** The sheets of an org chart of which the canvas shows only a part, or more than one sheet can hold; else nothing. */
async function chartSheets(chart: DiagramSpec, shown: ReadonlyMap<string, Box>, orientation: Orientation) {
  const [{ drawSheets, isAllShown }, { SHEETS }, { mathTextSvg }] = await loadWithRecovery(() =>
    Promise.all([import('./whole'), import('./print-page'), import('@quendal/print/math/label-svg')]),
  )
  const sheets = await drawSheets(chart, shown, mathTextSvg, SHEETS[orientation])
  return sheets.length > 1 || !isAllShown(chart, shown) ? sheets : undefined
}

/** Prints a diagram as a picture of its canvas, or as a drawing of its own. */
export function diagramPrinter(canvas: PrintedCanvas, diagram: DiagramSpec): Printer<unknown, void> {
  return {
    label: 'Print Diagram',
    variants: VARIANTS,
    settings: SETTINGS,
    async print(data, variant = 'capture-landscape', settings: SettingValues = {}) {
      const given = diagramIn(data)
      const printed = isRecord(given) && Array.isArray(given.nodes) ? (given as unknown as DiagramSpec) : diagram
      const orientation = variant.endsWith('portrait') ? 'portrait' : 'landscape'
      const shown = canvas.shownBoxes()
      const quality = { orientation, highRes: settings.highRes === true, darkMode: settings.darkMode === true } as const
      if (variant.startsWith('capture')) {
        const element = canvas.element()
        // Whoever pressed the button is told that nothing was printed.
        if (!element) throw new Error('There is no diagram to capture yet.')
        const { captureDiagramPdf, saveDrawingsPdf } = await loadWithRecovery(() => import('./capture'))
        const sheets = printed.type === 'orgchart' ? await chartSheets(printed, shown, orientation) : undefined
        if (sheets) await saveDrawingsPdf(sheets, printed, quality)
        else await captureDiagramPdf(element, printed, boundsOf([...shown.values()]), quality)
        return
      }
      const [{ diagramPrintHtml }, { mathTextHtml }, { mathTextSvg }] = await loadWithRecovery(() =>
        Promise.all([
          import('./print-page'),
          import('@quendal/print/math/math-text'),
          import('@quendal/print/math/label-svg'),
        ]),
      )
      const page = await diagramPrintHtml(printed, { mathTextHtml, mathTextSvg }, { orientation, shown })
      openPrintWindow(page, printed.title?.trim() || 'diagram')
    },
  }
}
