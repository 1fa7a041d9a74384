import type { jsPDF, jsPDFOptions } from 'jspdf'

export type PdfOptions = Pick<jsPDFOptions, 'orientation' | 'unit' | 'format'>

export interface Margins {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

export interface PictureForm {
  readonly imageType?: 'PNG' | 'JPEG'
  /** Of a JPEG. */
  readonly quality?: number
  readonly compression?: 'NONE' | 'FAST' | 'MEDIUM' | 'SLOW'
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
  return new jsPDF(options)
}

/** The picture as the file holds it; nothing where the browser refuses so large a one. */
async function encoded(canvas: HTMLCanvasElement, imageType: string, quality: number): Promise<Uint8Array | undefined> {
  const type = `image/${imageType.toLowerCase()}`
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality))
  return blob ? new Uint8Array(await blob.arrayBuffer()) : undefined
}

/** Draws the picture as large as it fits between the margins, in its own proportions. */
export async function placePicture(
  pdf: jsPDF,
  canvas: HTMLCanvasElement,
  { top, right, bottom, left }: Margins = NO_MARGINS,
  { imageType = 'PNG', quality = 0.92, compression = 'FAST' }: PictureForm = {},
): Promise<void> {
  const bytes = await encoded(canvas, imageType, quality)
  if (!bytes) {
    const page = pdf.getNumberOfPages()
    const size = `${canvas.width}×${canvas.height}`
    throw new Error(`Page ${page} could not be drawn (the browser refused a ${size} image).`)
  }
  const { width, height } = pdf.internal.pageSize
  const scale = Math.min((width - left - right) / canvas.width, (height - top - bottom) / canvas.height)
  // Without a name of its own, each picture would be read whole once more to find out whether it is known.
  const name = `page-${pdf.getNumberOfPages()}`
  pdf.addImage(bytes, imageType, left, top, canvas.width * scale, canvas.height * scale, name, compression)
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
