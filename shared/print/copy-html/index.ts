// "Copy formatted": an answer as HTML that word processors and letters keep when it is pasted, and as plain words.
import { mayLoadImage } from '@quendal/rich-content/media/shown-images'
import type { Root } from 'hast'
import { collectImageUrls } from '../document/tree/collect-images'
import type { DocumentTree } from '../document/tree/document-tree'
import { type PrepareDocumentOptions, prepareDocument } from '../document/tree/prepare-document'
import { renderBlocksHtml } from '../document/web-page/blocks-html'
import { documentToHtml } from '../document/web-page/document-html'
import type { ExportAssets, ExportNotice } from '../export/formats/export-format'
import { keepHeadings } from '../markdown/converter/for-paper'
import { sanitizePrintHtml } from '../safe-html'
import { documentText } from './document-text'
import { copiedFormulas } from './formula-copies'
import { applyInlineStyles } from './inline-styles'
import { extractKindAtoms, type HtmlProjector, type KindAtom, substituteAtoms, substituteAtomTexts } from './kind-atoms'

export { INLINE_STYLE_PROFILES } from './inline-styles'
export type { HtmlProjector } from './kind-atoms'

export interface ParseOptions extends Omit<PrepareDocumentOptions, 'onNotice'> {
  readonly onNotice?: (notice: ExportNotice) => void
  readonly assets?: ExportAssets
  readonly signal?: AbortSignal
}

export interface ParsedMarkdown {
  readonly doc: DocumentTree
  readonly atoms: readonly KindAtom[]
  /** The addresses to use for the document's pictures; null for one that can't be had. */
  readonly images: ReadonlyMap<string, string | null>
  /** As other programs take them, by their `mathKey`. */
  readonly formulas: ReadonlyMap<string, string>
  readonly notices: readonly ExportNotice[]
}

const LONGEST_ADDRESS = 90

const shortAddress = (address: string) =>
  address.length > LONGEST_ADDRESS ? `${address.slice(0, LONGEST_ADDRESS - 3)}…` : address

async function resolveImages(
  doc: DocumentTree,
  { assets, signal = new AbortController().signal }: Pick<ParseOptions, 'assets' | 'signal'>,
): Promise<ReadonlyMap<string, string | null>> {
  const addresses = collectImageUrls(doc)
  // A program into which the copy is pasted would ask for them.
  if (!assets) return new Map(addresses.filter((address) => !mayLoadImage(address)).map((address) => [address, null]))
  const resolve = async (address: string) => {
    if (!mayLoadImage(address)) return null
    try {
      return (await assets.resolve(address, signal))?.url ?? null
    } catch {
      // The copy says so, and shows the picture's description.
      return null
    }
  }
  return new Map(await Promise.all(addresses.map(async (address) => [address, await resolve(address)] as const)))
}

/** Not every browser keeps a heading on the page of what stands below it. */
function keepSectionHeadings(page: Root): void {
  for (const section of page.children) {
    const isText = section.type === 'element' && String(section.properties.className).includes('doc-section')
    if (isText) section.children = keepHeadings(section.children)
  }
}

/** The logo of a cover is none of the text's pictures, and may be of another site too. */
const sourcesOf =
  ({ images }: ParsedMarkdown) =>
  (address: string): string | null | undefined =>
    images.has(address) || !mayLoadImage(address) ? images.get(address) : address

function projectorsByKind(projectors: readonly HtmlProjector[]): ReadonlyMap<string, HtmlProjector> {
  const byKind = new Map<string, HtmlProjector>()
  for (const projector of projectors) {
    const { kindKey } = projector
    if (byKind.has(kindKey)) throw new Error(`Two HTML projectors for the kind "${kindKey}"; register one.`)
    byKind.set(kindKey, projector)
  }
  return byKind
}

/** Turns markdown into what other programs keep when it is pasted. */
export function createMarkdownHtmlEngine({ projectors = [] }: { projectors?: readonly HtmlProjector[] } = {}) {
  const byKind = projectorsByKind(projectors)
  return {
    async parse(
      markdown: string,
      { onNotice, assets, signal, ...options }: ParseOptions = {},
    ): Promise<ParsedMarkdown> {
      const notices: ExportNotice[] = []
      const notify = (notice: ExportNotice) => {
        notices.push(notice)
        onNotice?.(notice)
      }
      const { text, atoms } = extractKindAtoms(markdown, byKind)
      const doc = await prepareDocument(text, {
        ...options,
        onNotice: ({ code, message, remedy }) => notify({ code, sentence: message, remedy }),
      })
      for (const kind of new Set(atoms.filter(({ projector }) => !projector).map(({ kindKey }) => kindKey))) {
        notify({
          code: 'kind-unprojected',
          sentence: `The "${kind}" content is shown as its source here, because it has no formatted version yet.`,
          remedy: 'Copy it as Markdown to keep it exactly, or open it in Quendal to see it rendered.',
        })
      }
      const images = await resolveImages(doc, { ...(assets && { assets }), ...(signal && { signal }) })
      for (const [address, url] of images) {
        if (url !== null) continue
        notify({
          code: 'image-unavailable',
          sentence: `An image could not be included, so its description is shown instead: ${shortAddress(address)}`,
          remedy: mayLoadImage(address)
            ? 'Use an image stored in Quendal or a public link, then copy again.'
            : 'Show the image in the text first, then copy again.',
        })
      }
      return { doc, atoms, images, formulas: await copiedFormulas(doc.math), notices }
    },
    fragment(parsed: ParsedMarkdown, { skin, profile }: { skin?: string; profile?: string } = {}): string {
      const { doc, atoms, formulas } = parsed
      const context = { tree: doc, srcFor: sourcesOf(parsed), ...(skin === 'inline' && { formulas }) }
      const written = doc.sections.map(({ blocks }) => renderBlocksHtml(blocks, context)).join('\n')
      const html = sanitizePrintHtml(substituteAtoms(written, atoms))
      return skin === 'inline' ? applyInlineStyles(html, profile) : html
    },
    document(parsed: ParsedMarkdown, { title }: { title?: string } = {}): string {
      const { doc, atoms } = parsed
      const settings = { ...(title && { title }), ...doc.settings }
      return documentToHtml(
        { ...doc, settings },
        {
          srcFor: sourcesOf(parsed),
          transformBody: (html) => sanitizePrintHtml(substituteAtoms(html, atoms), [], keepSectionHeadings),
        },
      )
    },
    plainText: ({ doc, atoms }: ParsedMarkdown): string => substituteAtomTexts(documentText(doc), atoms),
  }
}
