// What makes PDFs of drawn elements. Stored code knows it as `@quendal/print/pdf`.

export { type CanvasOptions, captureCanvas, captureToClipboardImage } from './canvas'
export { createDomCapturePrinter } from './dom-capture-printer'
export {
  type CaptureOptions,
  captureBlockElement,
  captureElementsToPDF,
  captureElementsToPDFBlob,
  captureToPDF,
  captureToPDFBlob,
  type SavedCaptureOptions,
} from './element-pdf'
export { type CaptureNotice, type MarkdownPdfOptions, markdownToPdfBlob } from './markdown-pdf'
export { type PdfOptions, type PlacedPage, pagesToPdf } from './pages-pdf'
export { sanitizeForCapture } from './sanitize-for-capture'
