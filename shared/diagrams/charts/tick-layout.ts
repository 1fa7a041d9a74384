// Where the labels of a chart's categories go, in pixels at the usual text size.

import { shortened, wholeStart } from '@quendal/kit/whole-characters'

const TICK_CHAR_PX = 5.6
const MIN_TICK_CHARS = 6
const SLANT_CHARS = 18
const SLANT_MIN_BAND_PX = 16
const VALUE_CHAR_PX = 6
const PADDING_PX = 4

export const TICK_LINE_PX = 11
export const VALUE_AXIS_PX = 44
export const RIGHT_AXIS_PX = 40
const AXES_PX = 56

interface TickLayout {
  /** Only every so many-th tick shows. */
  readonly step: number
  /** How many letters a line holds. */
  readonly chars: number
}

interface CategoryTickLayout extends TickLayout {
  readonly slant: boolean
  readonly height: number
}

/** Of a thousand categories each has less than a pixel. A chart without any width has none to divide by. */
const roomOf = (band: number) => (band > 0 ? band : 1)

const charsIn = (width: number) => Math.floor((width - PADDING_PX) / TICK_CHAR_PX)

export function tickLayout(band: number): TickLayout {
  const width = roomOf(band)
  const chars = charsIn(width)
  if (chars >= MIN_TICK_CHARS) return { step: 1, chars }
  const step = Math.max(1, Math.ceil((MIN_TICK_CHARS * TICK_CHAR_PX + PADDING_PX) / width))
  return { step, chars: Math.max(3, charsIn(width * step)) }
}

export function categoryTickLayout(band: number, labels: readonly string[]): CategoryTickLayout {
  const { step, chars } = tickLayout(band)
  const longestOf = (texts: readonly string[]) => texts.reduce((most, { length }) => Math.max(most, length), 0)
  if (step === 1 && longestOf(labels.flatMap((label) => label.split(/\s+/))) <= chars) {
    return { slant: false, step, chars, height: 40 }
  }
  const longest = Math.min(SLANT_CHARS, longestOf(labels))
  return {
    slant: true,
    step: Math.max(1, Math.ceil(SLANT_MIN_BAND_PX / roomOf(band))),
    chars: SLANT_CHARS,
    height: Math.ceil(Math.min(80, 14 + longest * TICK_CHAR_PX * 0.6)),
  }
}

/** The room of one category along the bottom. */
export const categoryBand = (width: number, count: number): number => (width - AXES_PX) / Math.max(1, count)

/** How far the first and the last category of a continuous series keep from the ends of the axis. */
export const spreadInset = ({ chars }: TickLayout): number => Math.min(30, Math.ceil((chars * TICK_CHAR_PX) / 2))

/** The column of names down the side, and how they fit into it. */
export function sideTickLayout(width: number, height: number, count: number) {
  const column = Math.max(56, Math.min(96, Math.floor(width * 0.34)))
  const band = (height - 30) / Math.max(1, count)
  return {
    column,
    chars: Math.max(4, Math.floor((column - 8) / TICK_CHAR_PX)),
    maxLines: Math.max(1, Math.min(3, Math.floor(band / TICK_LINE_PX))),
    step: band >= TICK_LINE_PX ? 1 : Math.ceil(TICK_LINE_PX / roomOf(band)),
  }
}

export function wrapTickLabel(text: string, chars: number, maxLines = 3): string[] {
  const lines: string[] = []
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const piece = shortened(word, chars)
    const last = lines.at(-1)
    if (last !== undefined && last.length + 1 + piece.length <= chars) lines[lines.length - 1] = `${last} ${piece}`
    else lines.push(piece)
  }
  if (lines.length <= maxLines) return lines
  const kept = lines.slice(0, maxLines)
  const last = (kept.pop() ?? '').replace(/…$/, '')
  return [...kept, `${last.length >= chars ? wholeStart(last, chars - 1) : last}…`]
}

export const cutTickLabel = (text: string, chars: number): string =>
  text.length > chars ? `${wholeStart(text, chars - 1).trimEnd()}…` : text

export const SLANT_DEGREES = 35

/** How many letters of a slanted label have room before the drawing's edge, which is so far to the left. */
export const slantedChars = (room: number): number =>
  Math.max(3, Math.floor(room / (TICK_CHAR_PX * Math.cos((SLANT_DEGREES * Math.PI) / 180))))

/** Which value labels have room along this span. */
export function labelVisibility(
  texts: readonly string[],
  span: number,
  size = 11,
  isFixedSize = false,
  gap = PADDING_PX,
): boolean[] {
  const slot = roomOf(span / Math.max(1, texts.length))
  const longest = texts.reduce((most, { length }) => Math.max(most, length), 0)
  const step = Math.max(1, Math.ceil((isFixedSize ? size : longest * VALUE_CHAR_PX + gap) / slot))
  return texts.map((_, index) => index % step === 0)
}

interface PlacedLabel {
  readonly x: number
  readonly y: number
  readonly text: string
}

const POINT_LABEL = { charPx: 6.4, height: 14, above: 8, apart: 4 }

/** The labels over the points of a line that don't run into an earlier one. */
export function pointLabels(labels: readonly PlacedLabel[]): PlacedLabel[] {
  const placed: PlacedLabel[] = []
  for (const { x, y, text } of labels) {
    const label = { x, y: y - POINT_LABEL.above, text }
    const halfOf = (one: PlacedLabel) => (one.text.length * POINT_LABEL.charPx) / 2
    const isCovered = placed.some(
      (other) =>
        Math.abs(other.x - label.x) < halfOf(other) + halfOf(label) + POINT_LABEL.apart &&
        Math.abs(other.y - label.y) < POINT_LABEL.height,
    )
    if (!isCovered) placed.push(label)
  }
  return placed
}
