import { codeNamesAsWords, INLINE_CODE, isInCapitals, nameAsWords } from './code-names'
import { matchesOf, rewrite } from './construct'
import { closeIdGaps, removeIds } from './ids'
import { nameLinks, RAW_WEB_LINK } from './links'
import { mendPlurals } from './plurals'
import type { Shelf } from './shelf'
import { FILE_EXTENSIONS, GIVEN_NAMES, type LinksMode, whollyUntouchable } from './untouchable'

/** One round of rewriting. The words that stand for links are left on the shelf. */
export function rewritePass(text: string, links: LinksMode, shelf: Shelf): string {
  const identifierWords = loneIdentifierAsWords(text.trim())
  if (identifierWords !== undefined) return identifierWords

  let rest = shelf.setAside(text, whollyUntouchable(links))
  rest = nameLinks(rest, shelf)
  rest = removeIds(rest)
  rest = rewrite(rest, INLINE_CODE, ([, code = '']) => code)
  rest = shelf.setAside(rest, GIVEN_NAMES)
  rest = codeNamesAsWords(rest)
  rest = mendPlurals(rest)
  // An id may have stood inside a quotation, so its gap is closed with the quotation back in place.
  return closeIdGaps(shelf.putBack(rest))
}

/** A text that is nothing but a name like "errors.upload_failed" reads "Upload failed". */
function loneIdentifierAsWords(text: string): string | undefined {
  if (!/^[A-Za-z]\w*(?:\.[A-Za-z]\w*)*$/.test(text) || !/[._]/.test(text) || isInCapitals(text)) return undefined
  const lastPart = text.slice(text.lastIndexOf('.') + 1).toLowerCase()
  const isFileName = text.includes('.') && FILE_EXTENSIONS.includes(lastPart)
  const isLink = matchesOf(text, RAW_WEB_LINK).some(({ index }) => index === 0)
  return isFileName || isLink ? undefined : nameAsWords(lastPart)
}
