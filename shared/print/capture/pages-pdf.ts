// Documents have a writer of their own. This one stays beside it since stored code names units and papers in its words.
import type { jsPDF, jsPDFOptions } from 'jspdf'
import { canvasToBlob } from './canvas-blob'
import { installPixels, PIXELS, packedPixels } from './lossless-picture'

export type PdfOptions = Pick<jsPDFOptions, 'orientation' | 'unit' | 'format'>

export interface Margins {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

interface PictureForm {
  /** Without a loss unless it says JPEG. */
  readonly imageType?: 'PNG' | 'JPEG'
  /** Of a JPEG. */
  readonly quality?: number
}

/** A picture on a page of its own. */
export interface PlacedPage extends PictureForm {
  readonly image: HTMLCanvasElement
  /** Where the picture may lie: on the whole page, or within these margins. */
  readonly placement?: 'fill' | Margins
  readonly header?: { readonly text: string; readonly x: number; readonly y: number; readonly fontSize?: number }
}

const NO_MARGINS: Margins = { top: 0, right: 0, bottom: 0, left: 0 }

export async function newPdf(options: PdfOptions): Promise<jsPDF> {
  const { jsPDF } = await import('jspdf')
  installPixels(jsPDF)
  return new jsPDF(options)
}

async function encoded(canvas: HTMLCanvasElement, { imageType, quality = 0.92 }: PictureForm): Promise<Uint8Array> {
  if (imageType !== 'JPEG') return packedPixels(canvas)
  return new Uint8Array(await (await canvasToBlob(canvas, 'image/jpeg', quality)).arrayBuffer())
}

/** Draws the picture as large as it fits between the margins, in its own proportions. */
export async function placePicture(
  pdf: jsPDF,
  canvas: HTMLCanvasElement,
  { top, right, bottom, left }: Margins = NO_MARGINS,
  form: PictureForm = {},
): Promise<void> {
  const page = pdf.getNumberOfPages()
  const bytes = await encoded(canvas, form).catch((cause: unknown) => {
    const size = `${canvas.width}×${canvas.height}`
    throw new Error(`Page ${page} could not be drawn (the browser refused a ${size} image).`, { cause })
  })
  const { width, height } = pdf.internal.pageSize
  const scale = Math.min((width - left - right) / canvas.width, (height - top - bottom) / canvas.height)
  const format = form.imageType === 'JPEG' ? 'JPEG' : PIXELS
  // Without a name of its own, the picture would be read whole once more to find out whether it is known.
  pdf.addImage(bytes, format, left, top, canvas.width * scale, canvas.height * scale, `page-${page}`)
}

/** Lays each picture on a page of its own. */
export async function pagesToPdf(
  pages: readonly PlacedPage[],
  { orientation = 'portrait', unit = 'pt', format = 'a4' }: PdfOptions = {},
): Promise<Blob> {
  const pdf = await newPdf({ orientation, unit, format })
  for (const [index, { image, placement = 'fill', header, ...form }] of pages.entries()) {
    if (index > 0) pdf.addPage()
    if (header) pdf.setFontSize(header.fontSize ?? 12).text(header.text, header.x, header.y)
    await placePicture(pdf, image, placement === 'fill' ? NO_MARGINS : placement, form)
  }
  return pdf.output('blob')
}
