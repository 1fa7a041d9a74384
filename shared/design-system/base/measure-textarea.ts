import { difference } from './difference'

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

interface Measured {
  readonly text: string
  readonly height: number
}

interface Measure extends Measured {
  readonly mirror: HTMLTextAreaElement
  /** All that the height depends on, except the text. */
  readonly look: string
  /** The last text of which all lines were measured. */
  readonly whole: Measured
}

/** In so many letters it takes the engine a while to find the lines. */
const LONG_TEXT = 10_000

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

function heightIn(mirror: HTMLTextAreaElement, text: string): number {
  mirror.value = text
  return mirror.scrollHeight
}

/**
 * The height of a long text by the lines in which it differs from one that was measured. To measure all of it at each letter
 * would stop whoever types. Nothing where that is no less work.
 */
function heightByChange(mirror: HTMLTextAreaElement, whole: Measured, text: string): number | undefined {
  if (Math.min(whole.text.length, text.length) < LONG_TEXT) return undefined
  const { start, end } = difference(whole.text, text)
  const from = whole.text.slice(0, start).lastIndexOf('\n') + 1
  const lineEnd = whole.text.indexOf('\n', end)
  const to = lineEnd < 0 ? whole.text.length : lineEnd
  const before = whole.text.slice(from, to)
  const after = text.slice(from, to + text.length - whole.text.length)
  if (before.length + after.length > LONG_TEXT) return undefined
  // Without a line behind them, no letters would count as a line, or as the placeholder.
  return whole.height + heightIn(mirror, `${after}\n.`) - heightIn(mirror, `${before}\n.`)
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
  Object.assign(mirror, { wrap: element.wrap, placeholder: element.placeholder })
  const whole = known?.look === look ? known.whole : undefined
  const changed = whole && heightByChange(mirror, whole, element.value)
  const height = changed ?? heightIn(mirror, element.value)
  Object.assign(mirror, { placeholder: '', value: '' })
  latest.set(element, { mirror, look, text, height, whole: whole && changed !== undefined ? whole : { text, height } })
  return height
}
