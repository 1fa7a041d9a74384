import { fieldOf } from '@quendal/kit/unknown-value'
import { JOINERS } from '@quendal/kit/unseen-text'
import { MARKUP_BOX, SHOWN_TEXT, WITH_ROW } from './markup-presses'
import { hasLyingRow } from './row-texts'
import { SAFE_URL } from './safe-frames'
import { safeHtmlIn, withoutScopes, withTagsInComments } from './safe-html'
import { safeDocument, safeRange, withPlainPrints } from './safe-writes'

const MARKS = new RegExp(` (?:${MARKUP_BOX}="(?:${SHOWN_TEXT}|${WITH_ROW})?"|form="")`, 'g')

/** What stored code reads, it may save. */
const asWritten = (html: string) =>
  withTagsInComments(withoutScopes(html)).replaceAll(MARKS, '').replaceAll(JOINERS, '')

function safeWithin(parent: Element | null, html: unknown): string {
  // Such as a page for the printer. Nobody presses anything in it, and its style sheets are the code's own.
  const isWhole = parent && (parent.ownerDocument !== document || ['html', 'head'].includes(parent.localName))
  return isWhole ? withPlainPrints(html) : safeHtmlIn(parent?.localName ?? 'div', String(html ?? ''))
}

/** What the code puts into the element is its own, save for a row that would lie over the rest of the app. */
function markBox(element: Element | null, html: unknown, isAllOfIt: boolean): void {
  const hasRow = hasLyingRow(String(html))
  if (hasRow || isAllOfIt) element?.setAttribute(MARKUP_BOX, hasRow ? WITH_ROW : '')
}

/** Stands for an element where stored code reads or writes its markup. */
class SafeMarkup {
  readonly #element: Element

  constructor(element: Element) {
    this.#element = element
  }

  get innerHTML(): string {
    return asWritten(this.#element.innerHTML)
  }

  set innerHTML(html: unknown) {
    const safe = safeWithin(this.#element, html)
    this.#element.innerHTML = safe
    if (safe.includes('<')) markBox(this.#element, html, true)
  }

  get outerHTML(): string {
    return asWritten(this.#element.outerHTML)
  }

  set outerHTML(html: unknown) {
    this.#element.outerHTML = safeWithin(this.#element.parentElement, html)
  }

  insertAdjacentHTML(position: InsertPosition, html: unknown): void {
    const isWithin = /^(afterbegin|beforeend)$/i.test(position)
    const parent = isWithin ? this.#element : this.#element.parentElement
    this.#element.insertAdjacentHTML(position, safeWithin(parent, html))
    markBox(parent, html, false)
  }

  setHTMLUnsafe(html: unknown): void {
    this.innerHTML = html
  }
}

/** Anything else is the author's own, and stays what it is. Frames have classes of their own, so these go by what they are. */
export function elementWithSafeMarkup(owner: unknown): unknown {
  if (owner === URL) return SAFE_URL
  const kind = Object.prototype.toString.call(owner)
  if (kind === '[object HTMLDocument]') return safeDocument(owner as Document)
  if (kind === '[object Range]') return safeRange(owner as Range)
  return fieldOf(owner, 'nodeType') === 1 ? new SafeMarkup(owner as Element) : owner
}
