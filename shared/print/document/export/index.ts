export type DocumentFormat = 'pdf' | 'docx' | 'epub' | 'html' | 'markdown'

export interface DocumentNotice {
  readonly code: string
  readonly message: string
  readonly remedy: string
}

export interface DocumentExport {
  readonly format: DocumentFormat
  readonly bytes: Uint8Array
  readonly mime: string
  readonly fileName: string
  readonly notices: readonly DocumentNotice[]
}

export interface DocumentExportOptions {
  /** Without its ending. */
  readonly fileName?: string
  readonly onNotice?: (notice: DocumentNotice) => void
}

/** No writer stands yet, so whoever asks hears that it failed. */
export async function exportDocument(
  _markdown: string,
  _format: DocumentFormat,
  _options: DocumentExportOptions = {},
): Promise<DocumentExport> {
  throw new Error('This application can’t make documents yet.')
}
