// Turns a text into a finished file. Writers, and the libraries under them, are loaded when a format first needs them.
import { downloadFile } from '@quendal/kit/download'
import { messageOf } from '@quendal/kit/message-of'
import { safeFileBase } from '@quendal/kit/safe-file-base'
import type { FontLoaders } from '../fonts/font-loaders'
import { loadPart } from '../load-part'
import type { DocumentNotice, RecordNotice } from '../settings/document-notice'
import type { DocumentTree } from '../tree/document-tree'
import { allBlocks } from '../tree/parts'
import { type PrepareDocumentOptions, prepareDocument } from '../tree/prepare-document'
import { documentToHtml } from '../web-page/document-html'
import { DOCUMENT_FORMATS, type DocumentFormat } from './document-formats'
import { defaultImageLoader, type ImageLoader } from './images/load-image'
import { type ImageMap, resolveDocumentImages } from './images/resolve-images'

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
}

interface Job {
  readonly markdown: string
  readonly tree: DocumentTree
  readonly images: ImageMap
  readonly fonts: FontLoaders | undefined
  readonly onNotice: RecordNotice
}

interface Written {
  readonly bytes: Uint8Array
  readonly pageCount?: number
}

/** On which pages the headings stand. Word can find out by itself, so a failure ends nothing. */
async function headingPages({ tree, images, fonts, onNotice }: Job): Promise<ReadonlyMap<string, number> | undefined> {
  if (!allBlocks(tree).some(({ type }) => type === 'toc')) return undefined
  try {
    const { measureHeadingPages } = await loadPart(() => import('../pdf/heading-pages'))
    return await measureHeadingPages(tree, images, fonts)
  } catch (error) {
    onNotice({
      code: 'toc-pages-deferred',
      message: `The Word file's table of contents lists every heading; its page numbers fill in when the file is opened (they could not be measured here: ${messageOf(error)}).`,
      remedy: 'Open the file in Word (or update fields) to show the page numbers.',
    })
    return undefined
  }
}

const utf8 = (text: string) => new TextEncoder().encode(text)

const WRITERS: Readonly<Record<DocumentFormat, (job: Job) => Promise<Written>>> = {
  async pdf({ tree, images, fonts, onNotice }) {
    const { documentToPdf } = await loadPart(() => import('../pdf/document-to-pdf'))
    return documentToPdf(tree, images, { fonts, onNotice })
  },
  async docx(job) {
    const [pages, { documentToDocx }] = await Promise.all([
      headingPages(job),
      loadPart(() => import('../word/document-to-docx')),
    ])
    return { bytes: await documentToDocx(job.tree, { images: job.images, headingPages: pages }) }
  },
  async epub({ tree, images }) {
    const { documentToEpub } = await loadPart(() => import('../book/document-to-epub'))
    return { bytes: await documentToEpub(tree, { images }) }
  },
  html: async ({ tree, images }) => ({ bytes: utf8(documentToHtml(tree, { images })) }),
  markdown: async ({ markdown }) => ({ bytes: utf8(markdown) }),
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
  const { fileName, imageLoader, fonts } = options
  const images: ImageMap =
    format === 'markdown'
      ? new Map()
      : await resolveDocumentImages(tree, { format, onNotice, ...(imageLoader && { imageLoader }) })
  const written = await WRITERS[format]({ markdown, tree, images, fonts, onNotice })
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
