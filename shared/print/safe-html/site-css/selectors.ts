/*
 * Turns the selector list of a rule into one that starts at the scope. The list is cut at its
 * outer commas, and each selector is refused, kept, or given the scope in front. Refused ones drop
 * out alone, and an empty result tells the caller to drop the rule.
 */
import { SITE_PREFIX } from '../site-schema'
import { outerText, piecesOf, splitOutside } from './css-text'

export const LONGEST_PRELUDE = 4096

/**
 * A backslash may stand only before one of the listed signs, so `\:` passes and a code such as
 * `\75` doesn't.
 */
const ALLOWED = /^(?:\\[:/[\]().,%!#@&>+=*]|[\w\-.#:>+~*\s,()[\]=^$|"'%])+$/
const PAGE_ITSELF = /^(?:html|body|:root)(?![\w\\-])(?:[\s>]+(?:html|body)(?![\w\\-]))*/i
const ID = /#(?=[\w-])/g

/** Whether the selector, written right behind the scope, reaches what stands beside the scope's element. */
function leavesScope(rest: string): boolean {
  const outer = outerText(rest)
  // Looks only at the first element of the selector: ` p ~ b` stays within the scope, while
  // `:not(x) ~ nav` means a neighbour of the scope's element.
  return outer === undefined || /^(?:\\[\s\S]|[^\s>+~\\])*\s*[+~]/.test(outer)
}

const isQuoted = (piece: string) => piece.startsWith('"') || piece.startsWith("'")

const withPrefixedIds = (selector: string) =>
  piecesOf(selector)
    .map((piece) => (isQuoted(piece) || piece.startsWith('\\') ? piece : piece.replaceAll(ID, `#${SITE_PREFIX}`)))
    .join('')

function confineOne(selector: string, scope: string): string[] {
  if (/^$|^[+~]/.test(selector) || !ALLOWED.test(selector) || outerText(selector) === undefined) return []
  // A selector that already names the scope is kept as written, so its ids get no prefix.
  if (selector.startsWith(scope)) {
    const rest = selector.slice(scope.length)
    if (/^\s*[+~]/.test(rest)) return []
    if (/^(?:$|[\s:.[#>])/.test(rest)) return leavesScope(rest) ? [] : [selector]
  }
  if (selector === '*') return [scope, `${scope} *`]
  const prefixed = withPrefixedIds(selector)
  const page = PAGE_ITSELF.exec(prefixed)
  if (!page) return [`${scope} ${prefixed}`]
  // `html body.dark p` leaves `.dark p`, which is joined without a space because the scope's
  // element stands for the page.
  const rest = prefixed.slice(page[0].length)
  return leavesScope(rest) ? [] : [scope + rest]
}

/** The selectors of a rule, so that they reach only the scope's element and what it holds. */
export const confineSelectors = (prelude: string, scope: string): string =>
  prelude.length > LONGEST_PRELUDE
    ? ''
    : splitOutside(prelude, ',')
        .flatMap((selector) => confineOne(selector.trim(), scope))
        .join(', ')
