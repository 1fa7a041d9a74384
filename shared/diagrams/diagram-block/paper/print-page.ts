import { capitalize } from '@quendal/kit/capitalize'
import { escapeHtml } from '@quendal/kit/escape-html'
import { PRINT_ACTIONS, wholePage } from '@quendal/print/page/print-page'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import type { Size } from '../../layouts/graph'
import { wordsIn } from '../faces/words'
import type { ShownBoxes, WriteLabel } from './drawing'
import { PAPER } from './paper-colors'
import { drawSheets } from './whole'

export interface PageWriters {
  /** As HTML, with formulas typeset. */
  readonly mathTextHtml: (text: string) => string
  readonly mathTextSvg: WriteLabel
}

const styles = (orientation: Orientation) => `
@page { size: ${orientation}; margin: 15mm }
body { margin: 24px; background: ${PAPER.page}; color: ${PAPER.text}; font-family: system-ui, sans-serif }
h1 { margin: 0 0 6px; font-size: 18pt; font-weight: 700 }
.description { margin: 0 0 8px; color: ${PAPER.muted}; font-size: 11pt }
.type { display: inline-block; margin-bottom: 12px; padding: 2px 10px; border: 1px solid ${PAPER.rule}; border-radius: 999px; color: ${PAPER.muted}; font-size: 9pt }
.drawing { padding: 16px; border: 1px solid ${PAPER.rule}; border-radius: 10px; background: ${PAPER.page} }
.drawing + .drawing { margin-top: 16px; break-before: page }
.drawing svg { display: block; max-width: 100%; height: auto; margin: 0 auto }
.print-actions { display: flex; gap: 8px; margin-bottom: 16px }
@media print {
  body { margin: 0 }
  .print-actions { display: none }
  .drawing { padding: 0; border: 0; background: none }
  .drawing svg { width: 100%; max-height: 88vh }
}`

export type Orientation = 'landscape' | 'portrait'

/** What an A4 sheet leaves for a drawing between its margins and below the title, in pixels. */
export const SHEETS: Readonly<Record<Orientation, Size>> = {
  landscape: { width: 1000, height: 600 },
  portrait: { width: 680, height: 920 },
}

/** The page that prints the diagram in lines and letters, sharp at any size. */
export async function diagramPrintHtml(
  diagram: DiagramSpec,
  { mathTextHtml, mathTextSvg }: PageWriters,
  {
    orientation = 'landscape',
    shown = new Map(),
  }: { readonly orientation?: Orientation; readonly shown?: ShownBoxes } = {},
): Promise<string> {
  const drawings = await drawSheets(diagram, shown, mathTextSvg, SHEETS[orientation])
  const title = diagram.title?.trim() || 'Diagram'
  const description = wordsIn(diagram.description)
  const body = [
    PRINT_ACTIONS,
    `<h1 dir="auto">${mathTextHtml(title)}</h1>`,
    description && `<p class="description" dir="auto">${mathTextHtml(description)}</p>`,
    ...(drawings.length > 0
      ? [
          `<span class="type">${escapeHtml(capitalize(diagram.type))}</span>`,
          ...drawings.map(({ svg }) => `<div class="drawing">${svg}</div>`),
        ]
      : ['<p>This diagram is empty.</p>']),
  ]
  return wholePage({ title, css: styles(orientation), body: body.filter(Boolean).join('\n') })
}
