import type { WorldCalls } from '../wire/in-page'

const STOPS = 'a[href], area[href], button, input, select, textarea, summary, iframe, [contenteditable], [tabindex]'

/** Where Tab may stop, in the order of the document, also in open shadow trees. */
function stopsIn(root: Document | ShadowRoot, found: HTMLElement[] = []): HTMLElement[] {
  for (const element of root.querySelectorAll<HTMLElement>('*')) {
    if (element.matches(STOPS) && element.tabIndex >= 0) found.push(element)
    if (element.shadowRoot) stopsIn(element.shadowRoot, found)
  }
  return found
}

/** The engine gives the keyboard to the page alone, and the person would not see where it is. */
export const enterByTab: WorldCalls['enterByTab'] = (backwards) => {
  const place = ({ tabIndex }: HTMLElement) => tabIndex || Number.POSITIVE_INFINITY
  const stops = stopsIn(document).sort((one, other) => (place(one) === place(other) ? 0 : place(one) - place(other)))
  for (const stop of backwards ? stops.reverse() : stops) {
    stop.focus({ focusVisible: true })
    // One that is hidden or disabled takes no focus.
    if ((stop.getRootNode() as Document | ShadowRoot).activeElement === stop) return
  }
}

/** What has the keyboard, also in open shadow trees. Nobody outside a frame sees what has it in there. */
function activeIn(root: Document | ShadowRoot): Element | null {
  const element = root.activeElement
  return element?.shadowRoot?.activeElement ? activeIn(element.shadowRoot) : element
}

/** The same, also in frames of the same site; nothing for a frame of another one. */
function typedIn(page: Document): Element | null {
  const element = activeIn(page)
  if (!(element instanceof HTMLIFrameElement)) return element
  return element.contentDocument && typedIn(element.contentDocument)
}

export const pressKey: WorldCalls['pressKey'] = (key) => {
  const taker = typedIn(document)
  const press = (type: string) =>
    taker?.dispatchEvent(new KeyboardEvent(type, { ...key, bubbles: true, cancelable: true, composed: true })) === false
  const isUsed = press('keydown')
  press('keyup')
  return isUsed
}
