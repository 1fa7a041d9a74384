import { pageAction, WINDOW_ONLY_ATTRIBUTE } from '../page/page-buttons'
import { elementsIn, ofDocument } from '../page/unclobbered'

interface ViewedPage {
  readonly html: string
  readonly title: string
}

/** Takes the element out, and what then stands around nothing. */
function removeWithFrame(element: Element): void {
  const parent = element.parentElement
  element.remove()
  if (parent?.matches('div, p') && parent.children.length === 0 && !parent.textContent?.trim()) removeWithFrame(parent)
}

/** The print page as the view shows it: its buttons have no listeners there, and its links lead nowhere. */
export function pageForView(html: string): ViewedPage {
  const page = new DOMParser().parseFromString(html, 'text/html')
  for (const button of elementsIn(page, '[onclick]')) if (pageAction(button)) removeWithFrame(button)
  for (const element of elementsIn(page, `[${WINDOW_ONLY_ATTRIBUTE}], meta[http-equiv], base`)) removeWithFrame(element)
  for (const link of elementsIn(page, 'a, area')) {
    // They keep their address, with which they also stand in the PDF. The frame opens no window for them.
    link.setAttribute('target', '_blank')
    link.setAttribute('tabindex', '-1')
  }
  const root = ofDocument(page, 'documentElement')
  return { html: `<!doctype html>${root.outerHTML}`, title: ofDocument(page, 'title') }
}
