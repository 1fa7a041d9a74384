// Writes a document that is ready for it. Writers, and the libraries under them, are loaded when a format first needs them.
import { messageOf } from '@quendal/kit/message-of'
import type { FontLoaders } from '../fonts/font-loaders'
import { loadPart } from '../load-part'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentTree } from '../tree/document-tree'
import { allBlocks } from '../tree/parts'
import { documentToHtml } from '../web-page/document-html'
import type { DocumentFormat } from './document-formats'
import type { ImageMap } from './images/resolve-images'

/** All that a writer reads. It can be handed to a worker. */
export interface DocumentParts {
  readonly markdown: string
  readonly tree: DocumentTree
  readonly images: ImageMap
}

export interface WritingOptions {
  readonly fonts?: FontLoaders | undefined
  readonly onNotice: RecordNotice
  /** Hears how many pages there are so far. */
  readonly onPage?: ((page: number) => void) | undefined
}

type Job = DocumentParts & WritingOptions

export interface WrittenDocument {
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

const WRITERS: Readonly<Record<DocumentFormat, (job: Job) => Promise<WrittenDocument>>> = {
  async pdf({ tree, images, fonts, onNotice, onPage }) {
    const { documentToPdf } = await loadPart(() => import('../pdf/document-to-pdf'))
    return documentToPdf(tree, images, { fonts, onNotice, onPage })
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

export const writeDocument = (
  format: DocumentFormat,
  parts: DocumentParts,
  options: WritingOptions,
): Promise<WrittenDocument> => WRITERS[format]({ ...parts, ...options })
