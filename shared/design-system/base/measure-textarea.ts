/** All that decides where a text wraps and how high it stands. */
const COPIED_STYLES = `
  border-top-width border-right-width border-bottom-width border-left-width border-style font-family font-size
  font-style font-weight font-variant font-kerning font-feature-settings font-stretch letter-spacing line-height
  padding-top padding-right padding-bottom padding-left tab-size text-indent text-rendering text-transform white-space
  word-break word-spacing overflow-wrap direction scrollbar-gutter text-wrap hyphens line-break font-size-adjust
  font-synthesis`

const OUT_OF_SIGHT = `
  position: absolute; top: 0; left: -9999px; visibility: hidden; pointer-events: none; z-index: -1000; overflow: hidden;
  box-sizing: border-box; height: 0px; min-height: 0px; max-height: none; resize: none; field-sizing: fixed`

const STYLE_NAMES = COPIED_STYLES.trim().split(/\s+/)

const mirrors = new WeakMap<Document, HTMLTextAreaElement>()

interface Measure {
  readonly mirror: HTMLTextAreaElement
  /** All that the height depends on, except the text. */
  readonly look: string
  readonly text: string
  readonly height: number
}

/** A field asks more than once about one text: to grow, and to find out whether it wraps. */
const latest = new WeakMap<HTMLTextAreaElement, Measure>()

function mirrorOf(document: Document): HTMLTextAreaElement {
  const kept = mirrors.get(document)
  if (kept?.isConnected) return kept
  const mirror = document.createElement('textarea')
  mirror.setAttribute('aria-hidden', 'true')
  mirror.tabIndex = -1
  mirror.dataset.textareaMeasure = ''
  mirror.style.cssText = OUT_OF_SIGHT
  document.body.append(mirror)
  mirrors.set(document, mirror)
  return mirror
}

/**
 * The height (content and padding) that the text, or else the placeholder, needs at the element's width or at
 * `widthPx`. It is measured in a hidden twin: shrinking the element itself to measure would move the page.
 */
export function measureTextareaHeight(element: HTMLTextAreaElement, { widthPx }: { widthPx?: number } = {}): number {
  const { body, defaultView } = element.ownerDocument
  if (!body || !defaultView || element.offsetWidth === 0) return element.scrollHeight

  const style = defaultView.getComputedStyle(element)
  const borders = Number.parseFloat(style.borderLeftWidth) + Number.parseFloat(style.borderRightWidth)
  const width = widthPx ?? element.clientWidth + borders
  const mirror = mirrorOf(element.ownerDocument)
  const values = STYLE_NAMES.map((name) => style.getPropertyValue(name))
  const look = [width, element.wrap, ...values].join()
  const text = element.value || element.placeholder
  const known = latest.get(element)
  if (known?.mirror === mirror && known.look === look && known.text === text) return known.height

  for (const [index, name] of STYLE_NAMES.entries()) mirror.style.setProperty(name, values[index] ?? '')
  mirror.style.width = `${width}px`
  Object.assign(mirror, { wrap: element.wrap, placeholder: element.placeholder, value: element.value })
  const height = mirror.scrollHeight
  Object.assign(mirror, { placeholder: '', value: '' })
  latest.set(element, { mirror, look, text, height })
  return height
}
