import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import { placeholderTags } from '@quendal/rich-content/tag-names'

// What isn't closed reaches to the end, as in a browser. That also keeps the search from starting over at each opener.
const COMMENTS = /<!--[\s\S]*?(?:-->|$)/g
const UNREAD = /<(script|style)\b[\s\S]*?(?:<\/\1\s*>|$)/gi
const TAGS = /<[/!?a-z][^<>]*>/gi
const BREAK = /^<br\s*\/?>$/i
/** What is folded in a page is written out. */
const OPENING_TAG = /<(?!(?:artifact|flashcards|details|summary)\b)[a-z][^<>]*>/i

export const withoutComments = (html: string): string => html.replace(COMMENTS, '').trim()

export const isLineBreak = (html: string): boolean => BREAK.test(html.trim())

/** Whether leaving out the tags changes what the text looks like. */
export function losesMarkup(html: string): boolean {
  const isPlaceholder = placeholderTags()
  return (html.match(TAGS) ?? []).some((tag) => !isPlaceholder(tag) && OPENING_TAG.test(tag))
}

export function htmlWords(html: string): string {
  const isPlaceholder = placeholderTags()
  const words = html.replace(UNREAD, ' ').replace(TAGS, (tag) => (isPlaceholder(tag) ? tag : ' '))
  return decodeHtmlEntities(words).replace(/\s+/g, ' ').trim()
}
