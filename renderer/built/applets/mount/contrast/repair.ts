import type { Backgrounds } from './backgrounds'
import type { ColorReader } from './colors'
import { isReadable, lowestRatio, type PaleText } from './find-low-contrast'

const MARK = 'data-applet-contrast-repaired'
/** The theme's colours for text, in the order in which they are tried. */
const THEME_COLORS = ['hsl(var(--foreground))', 'hsl(var(--background))']

interface Repair {
  /** What stood in the element's own style. */
  readonly before: string
  /** Our colour as the engine writes it. */
  readonly own: string
}
const repairs = new WeakMap<HTMLElement, Repair>()

/** The applet may have given the text another colour since, which ours would hide. */
export function takeBackRepair(element: Element): void {
  if (!(element instanceof HTMLElement)) return
  const repair = repairs.get(element)
  if (!repair) return
  repairs.delete(element)
  element.removeAttribute(MARK)
  if (element.style.color === repair.own) element.style.color = repair.before
}

/** A theme's colour as it is at the root of the page. */
function themeColor(css: string, page: Document): string {
  const root = getComputedStyle(page.documentElement)
  return css.replace(/var\((--[\w-]+)\)/, (_, name: string) => root.getPropertyValue(name).trim())
}

/** Gives pale texts a colour of the theme, where one can be read. Answers those that got one. */
export function repairContrast(
  low: readonly PaleText[],
  read: ColorReader,
  backgroundsBehind: (element: Element) => Backgrounds,
): PaleText[] {
  return low.filter(({ element, ratio, required }) => {
    const backgrounds = backgroundsBehind(element)
    if (!backgrounds) return false
    let best = { css: '', ratio }
    for (const css of THEME_COLORS) {
      const color = read(themeColor(css, element.ownerDocument))
      const reached = color ? lowestRatio(color, backgrounds) : 0
      if (reached > best.ratio) best = { css, ratio: reached }
    }
    if (!best.css || !isReadable(best.ratio, required)) return false
    const before = element.style.color
    element.style.color = best.css
    element.setAttribute(MARK, ratio.toFixed(2))
    repairs.set(element, { before, own: element.style.color })
    return true
  })
}
