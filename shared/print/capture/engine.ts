// What the views of the application ask for. Each library behind it is loaded by what first needs it.
import type { CanvasOptions } from './canvas'
import { canvasToBlob } from './canvas-blob'
import type { CaptureOptions } from './element-pdf'
import type { PdfOptions, PlacedPage } from './pages-pdf'

export { canvasToBlob } from './canvas-blob'
export { isolateForCapture } from './capture-frame'
export { renderElement, renderElementToDataUrl } from './render-element'

export const loadPdfEngine = () => import('./pdf')

export async function captureElement(element: HTMLElement, options?: CanvasOptions): Promise<HTMLCanvasElement> {
  const { captureCanvas } = await loadPdfEngine()
  return captureCanvas(element, options)
}

export interface ImageOptions extends CanvasOptions {
  readonly type?: string
  readonly quality?: number
}

export async function elementToImage(
  element: HTMLElement,
  { type, quality, ...options }: ImageOptions = {},
): Promise<Blob> {
  return canvasToBlob(await captureElement(element, options), type, quality)
}

export async function pagesToPdf(pages: readonly PlacedPage[], options?: PdfOptions): Promise<Blob> {
  const pdf = await loadPdfEngine()
  return pdf.pagesToPdf(pages, options)
}

/** One element is cut into pages; of several, each has a page of its own. */
export async function captureDocumentPdf(
  elements: HTMLElement | readonly HTMLElement[],
  options?: CaptureOptions,
): Promise<Blob> {
  const { captureElementsToPDFBlob, captureToPDFBlob } = await loadPdfEngine()
  // Forms have a length as well.
  return 'nodeType' in elements ? captureToPDFBlob(elements, options) : captureElementsToPDFBlob([...elements], options)
}

export interface ElementsPdfOptions extends PdfOptions {
  /** What all pages share. */
  readonly page?: Omit<PlacedPage, 'image'>
  readonly capture?: CanvasOptions
}

export async function elementsToPdf(
  elements: readonly HTMLElement[],
  { page, capture, ...options }: ElementsPdfOptions = {},
): Promise<Blob> {
  const pages: PlacedPage[] = []
  for (const element of elements) pages.push({ ...page, image: await captureElement(element, capture) })
  return pagesToPdf(pages, options)
}
