export interface MeasuredText {
  readonly element: Element
  readonly id: string
  readonly box: DOMRect
  /** A part of it is cut off without a sign. */
  readonly clipped: boolean
  /** It ends in an ellipsis. */
  readonly truncated: boolean
  /** The size of its letters on the screen. */
  readonly px: number
}

const hasOwnText = (element: Element): boolean =>
  [...element.childNodes].some((node) => node.nodeType === Node.TEXT_NODE && node.textContent?.trim())

const NAME_LETTERS = 24

function nameOf(element: Element): string {
  const named = element.closest('[data-node], [data-id], [id]')
  const name = named?.getAttribute('data-node') ?? named?.getAttribute('data-id')
  return name || element.id || (element.textContent ?? '').trim().slice(0, NAME_LETTERS)
}

const CUT = 1

function overflowOf(element: HTMLElement): Pick<MeasuredText, 'clipped' | 'truncated'> {
  const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(element)
  const isCut =
    (overflowX !== 'visible' && element.scrollWidth > element.clientWidth + CUT) ||
    (overflowY !== 'visible' && element.scrollHeight > element.clientHeight + CUT)
  const hasSign = textOverflow === 'ellipsis' || (webkitLineClamp !== 'none' && webkitLineClamp !== '')
  return { clipped: isCut && !hasSign, truncated: isCut && hasSign }
}

/** Letters of a page that stand in a drawing are cut off at the box that the drawing gives them. */
function isCutByDrawing(element: Element, box: DOMRect): boolean {
  const holder = element.closest('foreignObject')
  if (!holder || getComputedStyle(holder).overflow === 'visible') return false
  const { left, right, top, bottom } = holder.getBoundingClientRect()
  return box.left < left - CUT || box.right > right + CUT || box.top < top - CUT || box.bottom > bottom + CUT
}

function pxOf(element: Element): number {
  const size = Number.parseFloat(getComputedStyle(element).fontSize)
  const drawing = element.closest('svg')
  const scale =
    element instanceof SVGGraphicsElement
      ? element.getScreenCTM()?.a
      : drawing
        ? drawing.getScreenCTM()?.a
        : element instanceof HTMLElement && element.offsetWidth > 0
          ? element.getBoundingClientRect().width / element.offsetWidth
          : 1
  return size * (scale ?? 1)
}

/** One of the elements for each text of a drawing. WebKit gives each line of it the box of all its lines. */
function withoutFurtherLines(holders: readonly Element[]): readonly Element[] {
  const texts = new Set<Element>()
  return holders.filter((holder) => {
    const text = holder.closest('text') ?? holder
    const isFirst = !texts.has(text)
    texts.add(text)
    return isFirst
  })
}

/** Every text that is seen, by the element that holds its letters, or the first of them. */
export function measuredTexts(surface: Element): readonly MeasuredText[] {
  const holders = [...surface.querySelectorAll('*')].filter(
    (element) => !element.closest('style, script, defs, title, desc') && hasOwnText(element),
  )
  return withoutFurtherLines(holders).flatMap((element) => {
    const box = (element.closest('text') ?? element).getBoundingClientRect()
    if (box.width === 0 || box.height === 0) return []
    const { clipped, truncated } =
      element instanceof HTMLElement ? overflowOf(element) : { clipped: false, truncated: false }
    const isCut = clipped || isCutByDrawing(element, box)
    return [{ element, id: nameOf(element), box, clipped: isCut, truncated, px: pxOf(element) }]
  })
}
