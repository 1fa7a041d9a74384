// Turns a text into a finished file.
import { downloadFile } from '@quendal/kit/download'
import { safeFileBase } from '@quendal/kit/safe-file-base'
import type { FontLoaders } from '../fonts/font-loaders'
import type { DocumentNotice, RecordNotice } from '../settings/document-notice'
import type { DocumentTree } from '../tree/document-tree'
import { type PrepareDocumentOptions, prepareDocument } from '../tree/prepare-document'
import { DOCUMENT_FORMATS, type DocumentFormat } from './document-formats'
import { defaultImageLoader, type ImageLoader } from './images/load-image'
import { type ImageMap, resolveDocumentImages } from './images/resolve-images'
import { writeDocument } from './write-document'
import { writeInWorker } from './write-in-worker'

export { defaultImageLoader }

export interface DocumentExport {
  readonly format: DocumentFormat
  readonly bytes: Uint8Array
  readonly mime: string
  readonly fileName: string
  /** Of a PDF. */
  readonly pageCount?: number
  readonly tree: DocumentTree
  /** All that the person should know, in the order in which it was found. */
  readonly notices: readonly DocumentNotice[]
}

export interface ExportDocumentOptions extends PrepareDocumentOptions {
  /** Without its ending. */
  readonly fileName?: string
  readonly imageLoader?: ImageLoader
  /** Where the PDF gets the characters that its own font lacks. */
  readonly fonts?: FontLoaders
  /** Hears how many pages a PDF has so far. */
  readonly onPage?: (page: number) => void
  readonly signal?: AbortSignal
}

export async function exportDocument(
  markdown: string,
  format: DocumentFormat,
  options: ExportDocumentOptions = {},
): Promise<DocumentExport> {
  const tree = await prepareDocument(markdown, options)
  const row = DOCUMENT_FORMATS.find((known) => known.format === format)
  if (!row) {
    const known = DOCUMENT_FORMATS.map((one) => one.format).join(', ')
    throw new Error(`Unknown document format "${format}". Use one of: ${known}.`)
  }
  const notices = [...tree.notices]
  const onNotice: RecordNotice = (notice) => {
    notices.push(notice)
    options.onNotice?.(notice)
  }
  const { fileName, imageLoader, fonts, onPage, signal } = options
  signal?.throwIfAborted()
  const images: ImageMap =
    format === 'markdown'
      ? new Map()
      : await resolveDocumentImages(tree, { format, onNotice, ...(imageLoader && { imageLoader }) })
  signal?.throwIfAborted()
  const parts = { markdown, tree, images }
  // No worker can be handed loaders, and the short formats take less time than a worker does to start.
  const mayBeLong = format !== 'html' && format !== 'markdown'
  const written =
    (mayBeLong && !fonts && typeof Worker !== 'undefined'
      ? await writeInWorker(format, parts, { onNotice, onPage, signal })
      : undefined) ?? (await writeDocument(format, parts, { fonts, onNotice, onPage }))
  const base = safeFileBase(fileName, '') || safeFileBase(tree.settings.title, 'document')
  return {
    format,
    ...written,
    mime: row.mime,
    fileName: `${base}.${row.extension}`,
    tree,
    notices,
  }
}

export const downloadDocumentExport = ({ bytes, fileName, mime }: DocumentExport): void =>
  downloadFile(fileName, bytes as BufferSource, mime)
