/*
 * Turns the source text of a chart into a standalone SVG string for print. The parsed spec is
 * drawn by the usual React component in a hidden corner of the live page, and its markup is read
 * back once it has settled. Legend and note are then written by hand as SVG text beneath it, with
 * widths reckoned from letter counts because nothing measures them. Their heights add up to that
 * of the picture, so both are laid out before the outer element is put together.
 */
import { escapeHtml } from '@quendal/kit/escape-html'
import { nap } from '@quendal/kit/nap'
import { shortened } from '@quendal/kit/whole-characters'
import type { PrintPicture } from '@quendal/print/markdown/print-form'
import { type ChartSpec, parseChartSource } from '@quendal/rich-content/figures/chart-spec'
import { chartColor } from '@quendal/rich-content/figures/chart-spec/chart-spec'
import { createRoot } from 'react-dom/client'
import { ChartDrawing } from './chart-drawing'
import { type DrawnSpec, drawnSpecOf } from './drawn-spec'
import { PAPER_INK } from './ink'

const SIZE = { width: 640, height: 340 }
const FONT = 'system-ui, sans-serif'
/** The names at the ends of an axis reach out of the drawing, the further the wider the letters of the computer's font are. */
const SIDE = 12
const LEGEND = { rowHeight: 20, charPx: 7, swatch: 10, gap: 16, mostChars: 40 }

/** The library draws after some frames. */
const LOOK_EVERY_MS = 20
const LONGEST_MS = 5000

/** A chart for paper: a document of its own, in light colours, with its legend. Nothing for a text that is no chart. */
export async function chartPicture(source: string): Promise<PrintPicture | undefined> {
  const spec = parseChartSource(source.trim())
  if ('error' in spec) return undefined
  const drawn = drawnSpecOf(spec)
  const chart = await drawnMarkup(drawn)
  const legend = legendOf(drawn)
  const lines = linesOf(drawn.note ?? '')
  const top = SIZE.height + legend.height
  // An empty note matches no line, so it adds nothing to the height.
  const height = top + lines.length * LEGEND.rowHeight
  const note = lines
    .map((line, place) => {
      const y = top + (place + 0.5) * LEGEND.rowHeight
      return `<text x="${LEGEND.gap}" y="${y}" fill="${PAPER_INK.text}">${escapeHtml(line)}</text>`
    })
    .join('')
  // The view starts at -12 and is 664 wide, so the drawing keeps its own coordinates from 0 to 640
  // and has 12 spare on either side.
  const width = SIZE.width + 2 * SIDE
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${-SIDE} 0 ${width} ${height}" font-family="${FONT}" font-size="12">${chart}${legend.markup}${note}</svg>`
  return { svg, alt: altOf(spec), caption: spec.title?.trim() }
}

/**
 * With a gap of 16 at both ends, 608 / 7 leaves 86 whole letters.
 */
const LINE_CHARS = Math.floor((SIZE.width - 2 * LEGEND.gap) / LEGEND.charPx)

/** The text in lines that the picture has room for, broken between words where there are any. */
const linesOf = (text: string): readonly string[] =>
  text.match(new RegExp(`\\S.{0,${LINE_CHARS - 1}}(?=\\s|$)|\\S{${LINE_CHARS}}`, 'g')) ?? []

const altOf = ({ title, type }: ChartSpec) => title?.trim() || `${type[0]?.toUpperCase()}${type.slice(1)} chart`

async function drawnMarkup(spec: DrawnSpec): Promise<string> {
  const place = document.createElement('div')
  place.inert = true
  place.style.cssText = 'position:fixed;left:-10000px;top:0'
  document.body.append(place)
  const root = createRoot(place)
  try {
    root.render(<ChartDrawing spec={spec} {...SIZE} name="" ink={PAPER_INK} />)
    let markup = ''
    // Two looks in a row must give the same markup, or a half-finished drawing could be taken. An
    // SVG without a path, line or text counts as empty and doesn't settle the matter.
    for (const end = performance.now() + LONGEST_MS; performance.now() < end; ) {
      await nap(LOOK_EVERY_MS)
      const svg = place.querySelector('svg.recharts-surface')
      // Set before serialising, so that axis names reaching into the side margins aren't clipped.
      svg?.setAttribute('overflow', 'visible')
      const next = svg?.querySelector('path, line, text') ? new XMLSerializer().serializeToString(svg) : ''
      if (next !== '' && next === markup) return markup
      markup = next
    }
    throw new Error('The chart could not be drawn.')
  } finally {
    // Runs after a failure too, so no hidden root stays behind in the page.
    root.unmount()
    place.remove()
  }
}

/** The library's own legend is no part of its picture. */
function legendOf({ pie, labels, series }: DrawnSpec): { readonly markup: string; readonly height: number } {
  const entries = pie ? labels.map((label, place) => ({ label, color: chartColor(place) })) : series
  if (entries.length < 2 && !pie) return { markup: '', height: 0 }
  const { rowHeight, charPx, swatch, gap, mostChars } = LEGEND
  let [x, y] = [gap, SIZE.height + rowHeight / 2]
  const parts = entries.map(({ label, color }) => {
    const text = shortened(label, mostChars)
    const width = swatch + 6 + text.length * charPx + gap
    // The first entry of a row stays there however wide it is; otherwise it would leave an empty
    // row above itself. A label of 6 letters takes 10 + 6 + 42 + 16 = 74.
    if (x > gap && x + width > SIZE.width) [x, y] = [gap, y + rowHeight]
    const square = `<rect x="${x}" y="${y - swatch / 2}" width="${swatch}" height="${swatch}" rx="2" fill="${escapeHtml(color)}"/>`
    const words = `<text x="${x + swatch + 6}" y="${y}" dominant-baseline="central" fill="${PAPER_INK.text}">${escapeHtml(text)}</text>`
    x += width
    return square + words
  })
  // One row has its middle at 350 and gives 20; a second row gives 40.
  return { markup: parts.join(''), height: y + rowHeight / 2 - SIZE.height }
}
