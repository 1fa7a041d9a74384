import { escapeHtml } from '@quendal/kit/escape-html'
import { decodeHtmlEntities } from '../../../../source/html-text/entities'
import { editMarkup, type MarkupEdit, type MarkupTag, markupTags } from '../../../../source/html-text/markup'
import { openForeign } from '../in-frame/open-foreign'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { tellParent } from '../in-frame/tell-parent'
import { FRAME_OPEN_FOREIGN } from '../messages'

/** On a placeholder; its value is the address of the embed that it replaced. */
export const FOREIGN_FRAME_MARKER = 'data-orvek-foreign-frame'
export const FOREIGN_FRAME_TAP_MARKER = 'data-orvek-foreign-frame-tap'
export const FOREIGN_FRAME_NOTE = 'Plays on the published page'

const foreignFrameTapScript = scriptElement(
  FOREIGN_FRAME_TAP_MARKER,
  scriptText(openForeign, tellParent, FOREIGN_FRAME_MARKER, FRAME_OPEN_FOREIGN),
)

const BOX =
  'box-sizing:border-box;display:flex;flex-direction:column;align-items:center;justify-content:center;gap:4px;' +
  'max-width:100%;padding:12px;border:1px dashed gray;border-radius:8px;font:14px system-ui,sans-serif;' +
  // A grey that can be read on a light ground and on a dark one.
  'color:color-mix(in srgb,CanvasText 65%,transparent);' +
  'text-align:center;cursor:pointer'

function lengthOf(written: string, fallback: string): string {
  const length = /^(\d+(?:\.\d+)?)(px|%|r?em|vw)?$/i.exec(written)
  return length ? `${length[1]}${length[2] ?? 'px'}` : fallback
}

const readAttribute = ({ attributes }: MarkupTag, wanted: string): string =>
  decodeHtmlEntities(attributes.find(({ name }) => name === wanted)?.value ?? '').trim()

/** The address of another site; nothing for a frame of the document's own. */
function foreignAddressOf(tag: MarkupTag): string | undefined {
  const address = readAttribute(tag, 'src')
  return /^(?:https?:)?\/\//i.test(address) ? address : undefined
}

function placeholderFor(tag: MarkupTag, address: string, note: string): string {
  const host = URL.parse(address.startsWith('//') ? `https:${address}` : address)?.hostname.replace(/^www\./, '')
  const label = readAttribute(tag, 'title') || `${host || address} embed`
  const size = `width:${lengthOf(readAttribute(tag, 'width'), '100%')};height:${lengthOf(readAttribute(tag, 'height'), '200px')}`
  return (
    `<div ${FOREIGN_FRAME_MARKER}="${escapeHtml(address)}" role="link" tabindex="0" style="${BOX};${size}">` +
    `<strong>${escapeHtml(label)}</strong><span>${escapeHtml(note)}</span></div>`
  )
}

/**
 * The document with a box in place of each embed of another site, which can't play inside a sandboxed frame. A press on
 * the box asks the page around to open the embed.
 */
export function standInForeignFrames(html: string, note = FOREIGN_FRAME_NOTE): string {
  if (!/<iframe\b/i.test(html)) return html
  const edits: MarkupEdit[] = []
  let bodyEnd = html.length
  let replaced: MarkupTag | undefined
  for (const tag of markupTags(html)) {
    if (tag.isEnd && tag.name === 'body') bodyEnd = tag.start
    if (tag.isEnd && tag.name === 'iframe' && replaced?.textEnd === tag.start) {
      // The closing tag goes with its embed.
      edits.push({ start: tag.start, end: tag.end, text: '' })
    }
    replaced = undefined
    const address = tag.name === 'iframe' && !tag.isEnd ? foreignAddressOf(tag) : undefined
    if (address === undefined) continue
    replaced = tag
    edits.push({ start: tag.start, end: tag.textEnd, text: placeholderFor(tag, address, note) })
  }
  if (edits.length === 0) return html
  const tap = { start: bodyEnd, end: bodyEnd, text: foreignFrameTapScript }
  const following = edits.findIndex(({ start }) => start >= bodyEnd)
  return editMarkup(html, edits.toSpliced(following === -1 ? edits.length : following, 0, tap))
}
