// How the names of a chart's categories fit under it, in pixels at the usual text size.

import { shortened, wholeStart } from '@quendal/kit/whole-characters'

const AXIS_CHAR_WIDTH_PX = 7
const LINE_HEIGHT_PX = 14
const FIRST_LINE_PX = 10
const MOST_LINES = 3
const LEAST_CHARS = 3
const LEAST_BAND_PX = 12

const TILT_DEGREES = 40
/** Between two tilted names that don't touch. */
const TILTED_ROOM_PX = 18
const TILTED_CHAR_PX = 6.5
const MOST_TILTED_CHARS = 20

const PLOT_MARGIN_PX = 16

const longestOf = (texts: readonly string[]) => texts.reduce((most, { length }) => Math.max(most, length), 0)

const charsPerLine = (band: number) => Math.max(LEAST_CHARS, Math.floor((band - 4) / AXIS_CHAR_WIDTH_PX))

const wordsOf = (text: string) => text.split(/\s+/).filter(Boolean)

/** The room of all categories along the bottom. */
export const plotWidth = (width: number, axisWidth: number): number => Math.max(1, width - PLOT_MARGIN_PX - axisWidth)

/** The room of one category; 0 before anything is measured. */
export const categoryBandWidth = (width: number, axisWidth: number, count: number): number =>
  width === 0 || count === 0 ? 0 : Math.max(1, plotWidth(width, axisWidth) / count)

/** The name in lines that fit into the band; the last one says when there is more. */
export function wrapAxisLabel(text: string, band: number, maxLines = MOST_LINES): string[] {
  const most = charsPerLine(band)
  const lines: string[] = []
  for (const word of wordsOf(text)) {
    const last = lines.at(-1)
    if (last !== undefined && last.length + 1 + word.length <= most) lines[lines.length - 1] = `${last} ${word}`
    else lines.push(word)
  }
  const pieces = lines.flatMap((line) =>
    Array.from({ length: Math.ceil(line.length / most) }, (_, index) => line.slice(index * most, (index + 1) * most)),
  )
  if (pieces.length <= maxLines) return pieces
  const kept = pieces.slice(0, maxLines)
  const last = kept.pop() ?? ''
  return [...kept, `${wholeStart(last, Math.max(1, most - 1))}…`]
}

const needsTilt = (labels: readonly string[], band: number) => longestOf(labels.flatMap(wordsOf)) > charsPerLine(band)

export const tiltedLabelText = (label: string): string => shortened(label.trim(), MOST_TILTED_CHARS)

interface CategoryLabels {
  readonly tilted: boolean
  /** Of the whole axis. */
  readonly height: number
  /** Only every so many-th name is drawn. */
  readonly step: number
}

/**
 * Every category gets its name, as long as the names don't lie on top of each other. Each of thousands of categories
 * has less than a pixel, so the room of all of them together decides how many names are drawn.
 */
export function layOutCategoryLabels(
  labels: readonly string[],
  band: number,
  plot = band * labels.length,
): CategoryLabels {
  const stepFor = (room: number) => Math.max(1, Math.ceil((room * labels.length) / Math.max(1, plot)))
  if (needsTilt(labels, band)) {
    const longest = Math.max(1, longestOf(labels.map(tiltedLabelText)))
    const rise = Math.sin((TILT_DEGREES * Math.PI) / 180) * longest * TILTED_CHAR_PX
    return {
      tilted: true,
      height: Math.ceil(FIRST_LINE_PX + rise + 8),
      step: stepFor(LEAST_BAND_PX) === 1 ? 1 : stepFor(TILTED_ROOM_PX),
    }
  }
  const wrapped = labels.map((label) => wrapAxisLabel(label, band))
  const lines = wrapped.reduce((most, { length }) => Math.max(most, length), 1)
  const widest = longestOf(wrapped.flat()) * AXIS_CHAR_WIDTH_PX
  // However narrow its band is, a line holds at least three letters, and so may need more room than that.
  return {
    tilted: false,
    height: FIRST_LINE_PX + LINE_HEIGHT_PX * lines,
    step: stepFor(Math.max(LEAST_BAND_PX, widest)),
  }
}

/** Along a side, where each name has one line. */
export const sideLabelStep = (height: number, count: number): number =>
  Math.max(1, Math.ceil((LEAST_BAND_PX * count) / Math.max(1, height)))

/** What a line's last name needs beside the plot, since it is centred on the last point. */
export const lastLabelMargin = (label: string): number =>
  Math.max(PLOT_MARGIN_PX, Math.ceil((label.length * AXIS_CHAR_WIDTH_PX) / 2) + 4)

/** How far a tilted name reaches to the left of its point. */
export const tiltedReach = (label: string): number =>
  Math.ceil(Math.cos((TILT_DEGREES * Math.PI) / 180) * tiltedLabelText(label).length * TILTED_CHAR_PX)
export const TILT = -TILT_DEGREES
export const FIRST_BASELINE_PX = 12
export const NEXT_BASELINE_PX = LINE_HEIGHT_PX
