// Measures how a drawing lies in the page: what is cut off, overlaps, or can't be read.
import { readColorScheme } from '@quendal/rich-content/html/sandbox/html-frame/color-scheme'
import { textContrast } from './contrast'
import { crossingsOf, drawnLines, linesThrough } from './lines'
import { type MeasuredText, measuredTexts } from './texts'

export interface Measurements {
  readonly text: readonly {
    readonly id: string
    readonly clipped: boolean
    readonly truncated: boolean
    readonly px: number
  }[]
  readonly contrast: readonly { readonly id: string; readonly ratio: number }[]
  /** Texts that lie on each other. */
  readonly overlaps: readonly (readonly [string, string])[]
  readonly outOfBounds: readonly string[]
  readonly crossings: readonly (readonly [string, string])[]
  readonly labelOnLine: readonly string[]
  /** Always empty, since nobody has listened while the drawing was made. */
  readonly consoleErrors: readonly string[]
  readonly box: { readonly w: number; readonly h: number }
  readonly viewport: { readonly w: number; readonly h: number }
  readonly theme: string
}

/** What the browser rounds, and the overhang of letters, is no fault. */
const TOLERANCE = 2
/** What a line has above its letters, and below them, as a part of their size. */
const LINE_ROOM = 0.15

function overlapping(texts: readonly MeasuredText[]): (readonly [string, string])[] {
  const sorted = texts.toSorted((one, other) => one.box.left - other.box.left)
  const found: (readonly [string, string])[] = []
  for (const [index, { id, box, element, px }] of sorted.entries()) {
    for (let next = index + 1; next < sorted.length; next += 1) {
      const other = sorted[next]
      if (!other || other.box.left >= box.right - TOLERANCE) break
      const free = Math.max(TOLERANCE, LINE_ROOM * (px + other.px))
      const isBeside = other.box.top >= box.bottom - free || box.top >= other.box.bottom - free
      if (!isBeside && !element.contains(other.element) && !other.element.contains(element)) found.push([id, other.id])
    }
  }
  return found
}

export function measure(surface: Element): Measurements {
  const box = surface.getBoundingClientRect()
  const texts = measuredTexts(surface)
  const lines = drawnLines(surface)
  const isOutside = ({ box: text }: MeasuredText) =>
    text.left < box.left - TOLERANCE ||
    text.right > box.right + TOLERANCE ||
    text.top < box.top - TOLERANCE ||
    text.bottom > box.bottom + TOLERANCE
  return {
    text: texts.map(({ id, clipped, truncated, px }) => ({ id, clipped, truncated, px })),
    contrast: texts.flatMap(({ id, element }) => {
      const ratio = textContrast(element)
      return ratio === undefined ? [] : [{ id, ratio }]
    }),
    overlaps: overlapping(texts),
    outOfBounds: texts.filter(isOutside).map(({ id }) => id),
    crossings: crossingsOf(lines),
    labelOnLine: texts.filter((text) => linesThrough(text, lines)).map(({ id }) => id),
    consoleErrors: [],
    box: { w: Math.round(box.width), h: Math.round(box.height) },
    viewport: { w: window.innerWidth, h: window.innerHeight },
    theme: readColorScheme(document, surface),
  }
}
