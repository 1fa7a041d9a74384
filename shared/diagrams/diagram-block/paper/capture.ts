// Pictures of the canvas as it stands in the page.
import { downloadFile, downloadUrl } from '@quendal/kit/download'
import { loadCaptureEngine } from '@quendal/print/capture'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { readColorScheme } from '@quendal/rich-content/html/sandbox/html-frame/color-scheme'
import type { Box } from '../../layouts/graph'
import { rasterizeSvg } from '../../mermaid/files'
import type { DiagramDrawing } from './drawing'
import { fileName, pictureName } from './file-names'
import { PAPER } from './paper-colors'
import { wholePicture } from './whole-picture'

type Theme = 'light' | 'dark'

/** What floats over a canvas is no part of the diagram, and an open branch needs no button on paper. */
const TOOLS =
  '.react-flow__panel, .react-flow__controls, .react-flow__minimap, .react-flow__attribution, [data-graph-node-for] [aria-expanded="true"]'

interface Picture {
  readonly theme: Theme
  readonly pixelRatio: number
  /** Changes the copy that is drawn. */
  change?(copy: HTMLElement): void
}

function showTheme({ documentElement: root }: Document, theme: Theme): void {
  root.classList.remove('light', 'dark')
  root.classList.add(theme)
  root.dataset.theme = theme
  root.style.colorScheme = theme
}

/** Within a picture WebKit draws shadows as hard bars beside the boxes. A transition would keep them for a moment. */
function leaveOutShadows(page: Document): void {
  const sheet = page.createElement('style')
  sheet.textContent = '*, ::before, ::after { box-shadow: none !important; transition: none !important }'
  page.head.append(sheet)
}

const PAINT = ['fill', 'stroke', 'stroke-width', 'stroke-dasharray', 'opacity']

/** The drawing library copies what is in an SVG without its style sheets, and so without the colours of lines. */
function keepPaint(copy: HTMLElement): void {
  const parts = [...copy.querySelectorAll<SVGElement>('svg *')]
  const looks = parts.map((part) => {
    const look = getComputedStyle(part)
    return PAINT.map((name) => [name, look.getPropertyValue(name)] as const)
  })
  // Only now, or each reading would have to wait for the styles of the whole page.
  for (const [index, part] of parts.entries()) {
    for (const [name, value] of looks[index] ?? []) part.style.setProperty(name, value)
  }
}

/** A copy is drawn, in a page of its own, so that it can have other colours than the page has. */
export async function pictureOf(
  element: HTMLElement,
  { theme, pixelRatio, change }: Picture,
): Promise<HTMLCanvasElement> {
  const { isolateForCapture, renderElement } = await loadCaptureEngine()
  const { width, height } = element.getBoundingClientRect()
  const frame = await isolateForCapture(element)
  try {
    const { element: copy } = frame
    const { ownerDocument: page } = copy
    showTheme(page, theme)
    for (const tool of copy.querySelectorAll(TOOLS)) tool.remove()
    Object.assign(copy.style, { width: `${width}px`, height: `${height}px` })
    change?.(copy)
    leaveOutShadows(page)
    keepPaint(copy)
    const background = page.defaultView?.getComputedStyle(page.documentElement).getPropertyValue('--background')
    return await renderElement(copy, {
      pixelRatio,
      backgroundColor: background ? `hsl(${background})` : theme === 'dark' ? '#212226' : '#ffffff',
    })
  } finally {
    frame.dispose()
  }
}

export interface PdfOptions {
  readonly orientation?: 'landscape' | 'portrait'
  readonly paperSize?: string
  readonly highRes?: boolean
  readonly darkMode?: boolean
}

/** All of the diagram between these bounds, whatever part of it the canvas shows. */
function pictureOfWhole(element: HTMLElement, bounds: Box, look: Pick<Picture, 'theme' | 'pixelRatio'>) {
  const { x, y, zoom, width, height } = wholePicture(bounds)
  return pictureOf(element, {
    ...look,
    change(copy) {
      Object.assign(copy.style, { width: `${width}px`, height: `${height}px`, overflow: 'hidden' })
      const viewport = copy.querySelector<HTMLElement>('.react-flow__viewport')
      if (viewport) viewport.style.transform = `translate(${x}px, ${y}px) scale(${zoom})`
    },
  })
}

const PAPER_MARGIN = 24

const savePdf = async (pictures: readonly HTMLCanvasElement[], title: string | undefined, options: PdfOptions) => {
  const { pagesToPdf } = await loadCaptureEngine()
  const margins = { top: PAPER_MARGIN, right: PAPER_MARGIN, bottom: PAPER_MARGIN, left: PAPER_MARGIN }
  const pages = pictures.map((image) => ({ image, imageType: 'JPEG', quality: 0.92, placement: margins }) as const)
  const { orientation = 'landscape', paperSize = 'a4' } = options
  const pdf = await pagesToPdf(pages, { orientation, unit: 'pt', format: paperSize })
  downloadFile(fileName(title, 'pdf'), pdf, 'application/pdf')
}

/** Saves a PDF with a picture of the diagram, as it is arranged on the canvas. */
export async function captureDiagramPdf(
  element: HTMLElement,
  { title }: Pick<DiagramSpec, 'title'>,
  bounds: Box,
  options: PdfOptions = {},
): Promise<void> {
  const { highRes = false, darkMode = false } = options
  const look = { theme: darkMode ? 'dark' : 'light', pixelRatio: highRes ? 3 : 2 } as const
  await savePdf([await pictureOfWhole(element, bounds, look)], title, options)
}

/** The same from drawings, each on a page of its own. */
export async function saveDrawingsPdf(
  drawings: readonly DiagramDrawing[],
  { title }: Pick<DiagramSpec, 'title'>,
  options: PdfOptions,
): Promise<void> {
  const scale = options.highRes ? 3 : 2
  const pictures = await Promise.all(drawings.map(({ svg }) => rasterizeSvg(svg, scale, PAPER.page)))
  await savePdf(pictures, title, options)
}

/** Saves a drawing that the canvas doesn't show. */
export async function saveDrawingPng({ svg }: DiagramDrawing, { title }: Pick<DiagramSpec, 'title'>): Promise<void> {
  savePicture(await rasterizeSvg(svg, 2, PAPER.page), pictureName(title, 'light'))
}

const savePicture = (picture: HTMLCanvasElement, name: string) => downloadUrl(picture.toDataURL('image/png'), name)

/** Saves what the canvas shows now. */
export async function exportCurrentView(element: HTMLElement, { title }: Pick<DiagramSpec, 'title'>): Promise<void> {
  const theme = readColorScheme(document, element)
  savePicture(await pictureOf(element, { theme, pixelRatio: 2 }), pictureName(title))
}

/** Saves all of the diagram, whatever part of it the canvas shows. */
export async function exportFullDiagramPng(
  element: HTMLElement,
  { title }: Pick<DiagramSpec, 'title'>,
  bounds: Box,
): Promise<void> {
  const theme = readColorScheme(document, element)
  const picture = await pictureOfWhole(element, bounds, { theme, pixelRatio: 2 })
  savePicture(picture, pictureName(title, theme))
}

export const exportDiagramJson = (diagram: DiagramSpec): void =>
  downloadFile(fileName(diagram.title, 'json'), JSON.stringify({ diagram }, null, 2), 'application/json')
