import { escapeHtml } from '@quendal/kit/escape-html'
import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import { scrubUrl } from './addresses'
import { element, openingTag } from './elements'
import { applyEmphasis } from './emphasis'
import type { PlaceholderStore } from './placeholders'
import type { SkinClasses } from './skins'

/** The address may hold one pair of brackets. A title behind it is dropped. */
const TARGET = /\(([^\s()]*(?:\([^\s()]*\)[^\s()]*)*)(?:\s+"[^"]*")?\)/y

interface WrittenLink {
  readonly words: string
  readonly target: string
}

/**
 * Replaces each link, or each picture: `[words](target)`, with `!` before it. The words hold no closing bracket, so all
 * opening ones before such a bracket stand or fall together.
 */
function replaceWritten(text: string, isPicture: boolean, write: (link: WrittenLink) => string): string {
  const opener = isPicture ? '![' : '['
  const parts: string[] = []
  let copied = 0
  let start = text.indexOf(opener)
  while (start !== -1) {
    const close = text.indexOf(']', start + opener.length)
    if (close === -1) break
    TARGET.lastIndex = close + 1
    const target = text[close + 1] === '(' ? TARGET.exec(text)?.[1] : undefined
    const words = text.slice(start + opener.length, close)
    const isWritten = Boolean(target) && (isPicture || words !== '')
    if (isWritten) {
      parts.push(text.slice(copied, start), write({ words, target: target ?? '' }))
      copied = TARGET.lastIndex
    }
    start = text.indexOf(opener, isWritten ? copied : close + 1)
  }
  return parts.join('') + text.slice(copied)
}

const addressOf = (target: string, store: PlaceholderStore) => scrubUrl(store.writtenOf(target))

const linkClass = ({ skin }: SkinClasses) => (skin === 'document' ? 'orvek-link' : '')

/** The link as a finished piece. Its words are markdown still. */
export function linkPiece(words: string, target: string, skin: SkinClasses, store: PlaceholderStore): string {
  const content = applyEmphasis(words, skin)
  return store.inline(element('a', linkClass(skin), content, { href: addressOf(target, store) }), store.textOf(words))
}

/** An address in pointed brackets: of a page, or of a person with or without its scheme. */
export const BRACKETED_ADDRESS = String.raw`<((?:https?://|mailto:)[^\s<>]+|[^\s<>@:/]+@(?=[^\s<>@/.]*\.)[^\s<>@/]+)>`

/** Such an address as a link that shows it. */
export function addressLink(address: string, skin: SkinClasses, store: PlaceholderStore): string {
  const written = store.writtenOf(address)
  const target = /^(?:https?|mailto):/i.test(written) ? written : `mailto:${written}`
  return linkPiece(store.inline(escapeHtml(written), written), target, skin, store)
}

export const replaceBracketedAddresses = (text: string, skin: SkinClasses, store: PlaceholderStore): string =>
  text.replaceAll(new RegExp(BRACKETED_ADDRESS, 'gi'), (_, address: string) => addressLink(address, skin, store))

export const replaceLinks = (text: string, skin: SkinClasses, store: PlaceholderStore): string =>
  replaceWritten(text, false, ({ words, target }) => linkPiece(words, target, skin, store))

const captionOf = (words: string) => escapeHtml(decodeHtmlEntities(words))

const pictureTag = (className: string, { words, target }: WrittenLink, store: PlaceholderStore) =>
  openingTag('img', className, { src: addressOf(target, store), alt: decodeHtmlEntities(store.textOf(words)) })

/** Each picture on its own, in the article with its words below. */
export const replacePictures = (text: string, { skin }: SkinClasses, store: PlaceholderStore): string =>
  replaceWritten(text, true, (picture) => {
    if (skin === 'document') return store.block(pictureTag('orvek-image', picture, store), store.textOf(picture.words))
    const caption = picture.words === '' ? '' : element('figcaption', '', captionOf(picture.words))
    const figure = element('figure', 'print-figure', pictureTag('print-image', picture, store) + caption)
    return store.block(figure, store.textOf(picture.words))
  })

/** Pictures inside the words of a cell or a note. */
export const replaceInlinePictures = (text: string, { skin }: SkinClasses, store: PlaceholderStore): string =>
  replaceWritten(text, true, (picture) =>
    store.inline(
      pictureTag(skin === 'document' ? 'orvek-image' : 'print-image', picture, store),
      store.textOf(picture.words),
    ),
  )
