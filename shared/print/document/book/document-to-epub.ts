/*
 * Turns a document tree into the bytes of an EPUB file. The tree is cut into chapters and each
 * anchor is mapped to its chapter's file, so that pages can be rendered with links that work
 * across files. The manifest items and the zip entries are two separate lists over the same pages
 * and images, and a new content file must be added to both. The navigation page and the package
 * document are built from the same data.
 */
import { escapeHtml } from '@quendal/kit/escape-html'
import { buildZip, type ZipEntry } from '@quendal/workbook/zip'
import type { ImageMap, ResolvedImage } from '../export/images/resolve-images'
import { isFollowed } from '../pdf/link-schemes'
import type { DocumentTree } from '../tree/document-tree'
import { renderBlocksHtml } from '../web-page/blocks-html'
import { coverHtml } from '../web-page/document-html'
import { hrefTo, type RenderContext } from '../web-page/render-context'
import { anchorFiles, type Chapter, chaptersOf } from './chapters'
import { EPUB_CSS } from './epub-css'
import { type BookItem, packageDocument } from './package-document'

const XHTML = 'application/xhtml+xml'

/**
 * Readers start here to find the package document, so the path must match the content.opf entry in
 * the zip.
 */
const CONTAINER = `<?xml version="1.0" encoding="UTF-8"?>
<container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
<rootfiles><rootfile full-path="OEBPS/content.opf" media-type="application/oebps-package+xml"/></rootfiles>
</container>`

/**
 * Title and language are escaped here, but the body goes in as it is and must already be
 * well-formed XHTML.
 */
export const xhtmlPage = (title: string, language: string, body: string): string => {
  const lang = escapeHtml(language)
  return `<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE html>
<html xmlns="http://www.w3.org/1999/xhtml" xmlns:epub="http://www.idpf.org/2007/ops" lang="${lang}" xml:lang="${lang}">
<head><meta charset="utf-8"/><title>${escapeHtml(title)}</title><link rel="stylesheet" type="text/css" href="style.css"/></head>
<body>
${body}
</body>
</html>`
}

interface BookImage {
  readonly address: string
  readonly id: string
  readonly path: string
  readonly image: ResolvedImage
}

const ENDINGS = { 'image/png': 'png', 'image/gif': 'gif', 'image/jpeg': 'jpg' } as const

/**
 * Addresses without a loaded image are dropped before the numbering, so the numbers have no gaps:
 * of three addresses with the second missing, the third becomes img2.
 */
const bookImages = (images: ImageMap): BookImage[] =>
  Array.from(images)
    .flatMap(([address, image]) => (image ? [{ address, image }] : []))
    .map(({ address, image }, index) => ({
      address,
      image,
      id: `img${index + 1}`,
      path: `images/img-${index + 1}.${ENDINGS[image.mime]}`,
    }))

function navigationHtml(
  { toc, settings }: DocumentTree,
  chapters: readonly Chapter[],
  hrefFor: (id: string) => string,
) {
  // Without a table of contents the chapters are listed instead. There is at least one, so the
  // list has an entry even for an empty text.
  const entries =
    toc.length > 0
      ? toc.map(({ id, level, text }) => ({ href: hrefFor(id), level, text }))
      : chapters.map(({ file, title }) => ({ href: file, level: 1, text: title }))
  const items = entries.map(
    ({ href, level, text }) => `<li class="toc-l${level}"><a href="${escapeHtml(href)}">${escapeHtml(text)}</a></li>`,
  )
  return `<nav epub:type="toc" id="toc"><h1>${escapeHtml(settings.toc.title)}</h1><ol>\n${items.join('\n')}\n</ol></nav>`
}

export interface EpubOptions {
  readonly images: ImageMap
  /** When the book was last changed. */
  readonly now?: Date
  readonly identifier?: string
}

export async function documentToEpub(
  tree: DocumentTree,
  { images: loaded, now = new Date(), identifier = `urn:uuid:${crypto.randomUUID()}` }: EpubOptions,
): Promise<Uint8Array> {
  const { settings } = tree
  const chapters = chaptersOf(tree)
  const files = anchorFiles(chapters, tree)
  const images = bookImages(loaded)
  const paths = new Map(images.map(({ address, path }) => [address, path]))
  // Seen from chapter-1.xhtml, an id in chapter-3.xhtml gives the file name and the fragment,
  // while one on the same page gives the fragment alone. An unknown id counts as being on the
  // page.
  const hrefIn = (file: string) => (id: string) => {
    const target = files.get(id) ?? file
    return (target === file ? '' : target) + hrefTo(id, {})
  }

  /** A book refers to nothing outside itself but web pages, which open elsewhere. */
  function contextOf(file: string): RenderContext {
    const hrefFor = hrefIn(file)
    return {
      tree,
      xhtml: true,
      hrefFor,
      srcFor: (address) => paths.get(address),
      linkFor(written) {
        const address = written.trim()
        if (isFollowed(address)) return URL.parse(address)?.href
        const id = address.startsWith('#') ? decoded(address.slice(1)) : ''
        return files.has(id) ? hrefFor(id) : undefined
      },
    }
  }

  const page = (file: string, title: string, html: string): ZipEntry => ({
    path: `OEBPS/${file}`,
    data: xhtmlPage(title, settings.lang, html),
  })
  const cover = settings.cover
    ? [page('cover.xhtml', settings.title ?? 'Cover', coverHtml(settings, contextOf('cover.xhtml')))]
    : []
  // The pages are rendered before the manifest is made, because their HTML shows which of them
  // must be declared as holding MathML.
  const pages = chapters.map(({ file, title, blocks }) => ({
    file,
    title,
    html: renderBlocksHtml(blocks, contextOf(file)),
  }))
  // The order matters: the spine takes the items marked as read in this order, so the cover has to
  // stand before the chapters.
  const items: BookItem[] = [
    { id: 'nav', href: 'nav.xhtml', type: XHTML, properties: 'nav' },
    { id: 'css', href: 'style.css', type: 'text/css' },
    ...(settings.cover ? [{ id: 'cover', href: 'cover.xhtml', type: XHTML, isRead: true }] : []),
    ...pages.map(({ file, html }, index) => ({
      id: `ch${index + 1}`,
      href: file,
      type: XHTML,
      isRead: true,
      ...(/<math[\s>]/.test(html) && { properties: 'mathml' }),
    })),
    ...images.map(({ id, path, image, address }) => ({
      id,
      href: path,
      type: image.mime,
      ...(settings.cover && address === settings.logo && { properties: 'cover-image' }),
    })),
  ]
  // Readers look for the first entry as it is, without unpacking anything.
  const entries: ZipEntry[] = [
    { path: 'mimetype', data: 'application/epub+zip', compression: 'STORE' },
    { path: 'META-INF/container.xml', data: CONTAINER },
    { path: 'OEBPS/style.css', data: EPUB_CSS },
    ...images.map(({ path, image }) => ({ path: `OEBPS/${path}`, data: image.bytes })),
    ...cover,
    ...pages.map(({ file, title, html }) => page(file, title, html)),
    page('nav.xhtml', settings.toc.title, navigationHtml(tree, chapters, hrefIn('nav.xhtml'))),
    { path: 'OEBPS/content.opf', data: packageDocument(settings, items, { identifier, now }) },
  ]
  const book = await buildZip(
    entries.map((entry) => ({ ...entry, date: now })),
    { compression: 'DEFLATE' },
  )
  return new Uint8Array(await book.arrayBuffer())
}

/** An id as a link wrote it, which may be escaped. */
function decoded(id: string): string {
  // Decoding throws on a broken escape, such as the lone percent sign in "100%". The id is then
  // looked up as written.
  try {
    return decodeURIComponent(id)
  } catch {
    return id
  }
}
