import { messageOf } from '@quendal/kit/message-of'
import type { MarkdownNotice } from '../markdown/converter/markdown-notice'
import type { SkinName } from '../markdown/converter/skins'
import { holdBackImages } from '../page/shown-images'
import { offscreenFrame } from './capture-frame'
import { slicedPdf } from './element-pdf'
import { imageEnd } from './image-end'
import { sanitizeForCapture } from './sanitize-for-capture'
import { splitPages } from './split-pages'

export type CaptureNotice =
  | MarkdownNotice
  | {
      readonly code: 'image-unreachable' | 'image-timeout'
      readonly message: string
      readonly remedy: string
    }

type OnNotice = (notice: CaptureNotice) => void

export interface MarkdownPdfOptions {
  readonly skin?: SkinName
  /** Other values of the `--orvek-print-` properties, as a rule for `:root`. */
  readonly tokens?: string
  /** In place of the printed markdown's own conversion and sheet. */
  readonly convertToHtml?: (markdown: string) => string | Promise<string>
  readonly loadCss?: () => string | Promise<string>
  readonly onNotice?: OnNotice
  readonly imageTimeoutMs?: number
}

const PAGE_WIDTH = 800
const INK = '#111827'

const tellConsole: OnNotice = ({ message, remedy }) => console.warn(`[@quendal/print] ${message} → ${remedy}`)

/** The markdown as a PDF, drawn as its print page shows it. */
export async function markdownToPdfBlob(markdown: string, options: MarkdownPdfOptions = {}): Promise<Blob> {
  const { skin = 'document', onNotice = tellConsole, imageTimeoutMs = 8000 } = options
  if (!markdown.trim()) throw new Error('Nothing to convert — the content is empty.')
  const { html, css } = await convert(markdown, skin, { ...options, onNotice })
  if (!html.trim()) {
    throw new Error(
      'The markdown converted to an empty document — nothing would be printed. Check the content is more than whitespace or reasoning blocks.',
    )
  }
  // In the application's own page the sheet would style everything around too.
  const frame = offscreenFrame(PAGE_WIDTH)
  try {
    const pages = splitPages(layOut(frame.page, html, css, skin))
    frame.page.body.append(...pages)
    for (const page of pages) await awaitImages(page, imageTimeoutMs, onNotice)
    await frame.page.fonts.ready
    return await slicedPdf(pages, { background: '#fff', theme: 'light' })
  } catch (error) {
    throw new Error(
      `The PDF could not be rendered from this content: ${messageOf(error)}. Try again; if it repeats, the content likely contains an element the renderer cannot rasterize (a cross-origin image without CORS headers, or an embedded iframe/canvas).`,
      { cause: error },
    )
  } finally {
    frame.dispose()
  }
}

async function convert(
  markdown: string,
  skin: SkinName,
  { convertToHtml, loadCss, tokens, onNotice }: MarkdownPdfOptions,
): Promise<{ html: string; css: string }> {
  if (convertToHtml && loadCss) return { html: await convertToHtml(markdown), css: await loadCss() }
  const { markdownToHtmlForSkin, getMarkdownStylesheet } = await import('../markdown')
  return {
    html: await (convertToHtml?.(markdown) ?? markdownToHtmlForSkin(markdown, skin, { onNotice })),
    css: await (loadCss?.() ?? getMarkdownStylesheet({ skin, tokens })),
  }
}

/** The whole text as one page, with its sheet. */
function layOut(page: Document, html: string, css: string, skin: SkinName): HTMLElement {
  const host = page.createElement('div')
  host.style.cssText = `width:${PAGE_WIDTH}px;background:#ffffff;color:${INK}`
  const sheet = page.createElement('style')
  sheet.textContent = css
  const content = page.createElement('div')
  content.className = skin === 'article' ? 'content' : 'orvek-content-container'
  content.style.cssText = 'padding:32px;background:#ffffff'
  const drawn = sanitizeForCapture(html)
  holdBackImages(drawn)
  content.append(drawn)
  host.append(sheet, content)
  return host
}

async function awaitImages(page: HTMLElement, longestMs: number, onNotice: OnNotice): Promise<void> {
  const late: string[] = []
  const tellUnreachable = (image: HTMLImageElement) =>
    onNotice({
      code: 'image-unreachable',
      message: `An image could not be loaded and will be blank in the PDF: ${image.src}`,
      remedy:
        'Use a durable, publicly reachable https URL — a print render is an unauthenticated document and cannot use session-signed or expiring links.',
    })
  const waits = Array.from(page.querySelectorAll('img'), async (image) => {
    const end = await imageEnd(image, longestMs)
    if (end === 'failed') tellUnreachable(image)
    if (end !== 'late') return
    late.push(image.src)
    image.addEventListener('error', () => tellUnreachable(image), { once: true })
  })
  await Promise.all(waits)
  if (late.length === 0) return
  onNotice({
    code: 'image-timeout',
    message: `${late.length} image(s) did not finish loading in ${longestMs}ms and may be blank in the PDF: ${late.join(', ')}`,
    remedy: 'Raise `imageTimeoutMs`, or serve the images from a faster/CDN origin before exporting.',
  })
}
