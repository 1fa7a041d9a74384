import { decodeHtmlEntities } from '../source/html-text/entities'
import { type MarkupTag, markupTags } from '../source/html-text/markup'
import { ensureHtmlDocument, isWholeHtmlDocument, looksLikeHtml } from '../source/html-text/whole-document'

interface EmbedSize {
  readonly width: number | undefined
  readonly height: number | undefined
  readonly aspectRatio: number | undefined
}

interface HtmlPreviewAnalysis {
  /** It can be shown as a page. */
  readonly previewable: boolean
  readonly isDocument: boolean
  readonly isMediaEmbed: boolean
  /** What is published. */
  readonly html: string
  /** What is shown before that. */
  readonly draft: string
  /** For a framed player. */
  readonly embed?: EmbedSize
}

const MEDIA_EMBED_HOSTS =
  /youtube\.com|youtube-nocookie\.com|youtu\.be|vimeo\.com|dailymotion\.com|loom\.com|wistia\.(?:com|net)|spotify\.com|soundcloud\.com|tiktok\.com/i

function embedSizeOf({ attributes }: MarkupTag): EmbedSize {
  const pixelsOf = (wanted: string) => {
    const digits = /^\d+/.exec(attributes.find(({ name }) => name === wanted)?.value ?? '')
    return digits ? Number(digits[0]) : undefined
  }
  const [width, height] = [pixelsOf('width'), pixelsOf('height')]
  return { width, height, aspectRatio: width !== undefined && height ? width / height : undefined }
}

/** Fills the page with a player. */
const mediaEmbedDocument = (fragment: string): string => `<!DOCTYPE html><html lang="en"><head><meta charset="UTF-8">
<meta name="viewport" content="width=device-width, initial-scale=1.0">
<style>html, body { margin: 0; padding: 0; height: 100%; background: transparent; overflow: hidden }
iframe, video { position: fixed; inset: 0; width: 100%; height: 100%; border: 0 }</style></head><body>${fragment}</body></html>`

/** What becomes of an HTML text when it is shown. `anyMarkup` takes pieces of pages too. */
export function analyzeHtmlPreview(
  html: string,
  { anyMarkup = false }: { readonly anyMarkup?: boolean } = {},
): HtmlPreviewAnalysis {
  const text = html.trim()
  const isDocument = isWholeHtmlDocument(text)
  const players: MarkupTag[] = []
  let [frames, videos] = [0, 0]
  for (const tag of markupTags(text)) {
    if (tag.isEnd) continue
    if (tag.name === 'video') videos += 1
    if (tag.name !== 'iframe') continue
    frames += 1
    if (MEDIA_EMBED_HOSTS.test(text.slice(tag.start, tag.end))) players.push(tag)
  }
  const player = frames === 1 && videos === 0 ? players[0] : undefined
  const isMediaEmbed = player !== undefined || (frames === 0 && videos === 1)
  const isMarkup = anyMarkup && looksLikeHtml(text)
  const published = isMediaEmbed ? mediaEmbedDocument(html) : isMarkup ? ensureHtmlDocument(html) : html
  return {
    previewable: isDocument || isMediaEmbed || isMarkup,
    isDocument,
    isMediaEmbed,
    html: isDocument ? html : published,
    draft: isDocument ? html : ensureHtmlDocument(html),
    ...(player && { embed: embedSizeOf(player) }),
  }
}

/** What the first such heading says. */
function headingOf(html: string, name: string): string {
  let text = ''
  let textStart: number | undefined
  for (const tag of markupTags(html)) {
    if (textStart === undefined) {
      if (tag.name === name && !tag.isEnd) textStart = tag.end
      continue
    }
    text += html.slice(textStart, tag.start)
    textStart = tag.textEnd
    if (tag.name === name && tag.isEnd) {
      const written = text.replace(/<!--[\s\S]*?-->|<[!?/][^>]*>/g, '')
      return decodeHtmlEntities(written).replace(/\s+/g, ' ').trim()
    }
  }
  return ''
}

/** How the page calls itself; empty when it doesn't. */
export function pageTitleOf(html: unknown): string {
  if (typeof html !== 'string' || !html.includes('<')) return ''
  return headingOf(html, 'h1') || headingOf(html, 'h2')
}

export function downloadNameOf(title: string): string {
  const name = title
    .replace(/[^\w\- ]/g, '')
    .trim()
    .replace(/\s+/g, '-')
    .toLowerCase()
  return `${name || 'page'}.html`
}
