import { contrastOf } from '@quendal/kit/color'
import type { Backgrounds } from './backgrounds'
import { type Color, type ColorReader, over } from './colors'

export interface PaleText {
  readonly element: HTMLElement
  readonly text: string
  /** The lowest contrast found; 0 for a text that is only small. */
  readonly ratio: number
  readonly required: number
  readonly fontSizePx: number
}

interface Contrasts {
  readonly low: readonly PaleText[]
  /** Too small to be read on a narrow window. */
  readonly small: readonly PaleText[]
}

/** Nobody has to read what is switched off, and a colour put there would stay when it is switched on. */
const SKIPPED =
  'svg, script, style, :disabled, [aria-disabled="true"], [aria-hidden="true"], [data-applet-contrast-skip]'
const SMALL_PX = 12
const NARROW_PX = 480
const LARGE_PX = 24
/** 14 points. */
const LARGE_BOLD_PX = 18.66
const BOLD = 700
/** Ratios are seldom whole. */
const SLACK = 0.000001

export const isReadable = (ratio: number, required: number): boolean => ratio + SLACK >= required

const requiredRatio = (fontSizePx: number, weight: number) =>
  fontSizePx >= LARGE_PX || (fontSizePx >= LARGE_BOLD_PX && weight >= BOLD) ? 3 : 4.5

const ownTextOf = (element: Element) =>
  Array.from(element.childNodes, (node) => (node.nodeType === Node.TEXT_NODE ? (node.nodeValue ?? '') : ''))
    .join('')
    .trim()

export const lowestRatio = (color: Color, backgrounds: readonly Color[]): number =>
  Math.min(...backgrounds.map((behind) => contrastOf(over(color, behind).channels, behind.channels)))

/** Looks at these elements alone, not at what is in them. */
export function findLowContrast(
  elements: Iterable<Element>,
  read: ColorReader,
  backgroundsBehind: (element: Element) => Backgrounds,
): Contrasts {
  const low: PaleText[] = []
  const small: PaleText[] = []
  for (const element of elements) {
    const text = ownTextOf(element)
    if (!text || !(element instanceof HTMLElement) || element.closest(SKIPPED)) continue
    const { width, height } = element.getBoundingClientRect()
    const style = getComputedStyle(element)
    if (width === 0 || height === 0 || style.visibility !== 'visible' || Number(style.opacity) === 0) continue
    const fontSizePx = Number.parseFloat(style.fontSize) || 16
    const required = requiredRatio(fontSizePx, Number(style.fontWeight) || 400)
    const color = read(style.color)
    const backgrounds = backgroundsBehind(element)
    const ratio = color && backgrounds ? lowestRatio(color, backgrounds) : required
    if (!isReadable(ratio, required)) low.push({ element, text, ratio, required, fontSizePx })
    if (fontSizePx < SMALL_PX && innerWidth <= NARROW_PX) {
      small.push({ element, text, ratio: 0, required: 0, fontSizePx })
    }
  }
  return { low, small }
}
