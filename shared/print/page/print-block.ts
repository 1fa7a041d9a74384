import { escapeHtml } from '@quendal/kit/escape-html'

/** One block of a print page: markup that is placed as it is, a picture, or why its content can't be printed. */
export type PrintBlock =
  | { readonly html: string }
  | { readonly image: { readonly src: string; readonly alt?: string; readonly caption?: string } }
  | { readonly notice: string }

const NOTICE_STYLE =
  'border: 1px dashed #94a3b8; border-radius: 6px; padding: 10px 12px; color: #475569; font-style: italic'

export function printBlockHtml(block: PrintBlock): string {
  if ('html' in block) return `<div class="orvek-print-block">${block.html}</div>`
  if ('image' in block) {
    const { src, alt = 'Picture', caption } = block.image
    const words = caption ? `<figcaption>${escapeHtml(caption)}</figcaption>` : ''
    return `<figure class="orvek-print-block orvek-print-image"><img src="${escapeHtml(src)}" alt="${escapeHtml(alt)}" style="max-width: 100%; height: auto">${words}</figure>`
  }
  return `<p class="orvek-print-block orvek-print-notice" style="${NOTICE_STYLE}">${escapeHtml(block.notice)}</p>`
}
