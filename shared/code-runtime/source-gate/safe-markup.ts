import { markupBoxOf } from './markup-presses'
import { safeHtmlIn } from './safe-html'

const safeWithin = (parent: Element | null, html: unknown) => safeHtmlIn(parent?.localName ?? 'div', String(html ?? ''))

/** Stands for an element where stored code reads or writes its markup. */
class SafeMarkup {
  readonly #element: Element

  constructor(element: Element) {
    this.#element = element
  }

  get innerHTML(): string {
    return this.#element.innerHTML
  }

  set innerHTML(html: unknown) {
    const safe = safeWithin(this.#element, html)
    this.#element.innerHTML = safe
    for (const name of Object.keys(markupBoxOf(safe))) this.#element.setAttribute(name, '')
  }

  get outerHTML(): string {
    return this.#element.outerHTML
  }

  set outerHTML(html: unknown) {
    this.#element.outerHTML = safeWithin(this.#element.parentElement, html)
  }

  insertAdjacentHTML(position: InsertPosition, html: unknown): void {
    const isWithin = /^(afterbegin|beforeend)$/i.test(position)
    const parent = isWithin ? this.#element : this.#element.parentElement
    this.#element.insertAdjacentHTML(position, safeWithin(parent, html))
  }
}

/** Anything but an element is the author's own, and stays what it is. */
export const elementWithSafeMarkup = (owner: unknown) => (owner instanceof Element ? new SafeMarkup(owner) : owner)
