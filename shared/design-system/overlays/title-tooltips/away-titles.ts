import { TITLE_TOOLTIP_ATTR } from '@quendal/design-system/tooltip/attributes'

/** Takes `title` attributes away, so that the browser shows no tip of its own, and gives them back. */
export class AwayTitles {
  /** Each element's attribute that stands in for its title, when it needed one. */
  readonly #taken = new Map<Element, string | undefined>()

  /** The titles around the anchor go too: the engine would show the next one further out. */
  take(anchor: Element): void {
    for (let at = anchor.closest('[title]'); at; at = at.closest('[title]')) {
      const title = at.getAttribute('title') ?? ''
      const standIn = this.#taken.get(at) ?? standInFor(at)
      this.#taken.set(at, standIn)
      if (standIn) at.setAttribute(standIn, title)
      at.setAttribute(TITLE_TOOLTIP_ATTR, title)
      at.removeAttribute('title')
    }
  }

  giveBack(): void {
    for (const [element, standIn] of this.#taken) {
      const title = element.getAttribute(TITLE_TOOLTIP_ATTR)
      if (title !== null && !element.hasAttribute('title')) element.setAttribute('title', title)
      // Unless the page has meanwhile written one of its own.
      if (standIn && element.getAttribute(standIn) === title) element.removeAttribute(standIn)
      element.removeAttribute(TITLE_TOOLTIP_ATTR)
    }
    this.#taken.clear()
  }
}

/** A title is the name of an element that has no other, and else its description. */
function standInFor(element: Element): string | undefined {
  const isField = element.matches('input, select, textarea')
  const isNamed =
    element.matches('[aria-label], [aria-labelledby], [alt]:not([alt=""])') ||
    ((element as Partial<HTMLInputElement>).labels?.length ?? 0) > 0 ||
    (!isField && hasSpokenContent(element))
  if (!isNamed) return 'aria-label'
  return element.matches('[aria-description], [aria-describedby]') ? undefined : 'aria-description'
}

function hasSpokenContent(element: Element): boolean {
  return [...element.childNodes].some((node) => {
    if (node.nodeType === Node.TEXT_NODE) return Boolean(node.textContent?.trim())
    if (node.nodeType !== Node.ELEMENT_NODE) return false
    const child = node as Element
    if (child.matches('[aria-hidden="true"], [hidden]')) return false
    return child.matches('[aria-label], [alt]:not([alt=""])') || hasSpokenContent(child)
  })
}
