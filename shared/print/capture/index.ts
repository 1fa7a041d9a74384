export interface CaptureOptions {
  readonly orientation?: 'portrait' | 'landscape'
}

/** Makes pictures and PDFs of what the page shows. */
export interface CaptureEngine {
  captureDocumentPdf(elements: HTMLElement | readonly HTMLElement[], options?: CaptureOptions): Promise<Blob>
}

/** There is no engine yet, so whoever asks hears that it failed. */
export async function loadCaptureEngine(): Promise<CaptureEngine> {
  throw new Error('This application can’t make PDFs yet.')
}
