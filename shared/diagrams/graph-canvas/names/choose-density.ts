import type { Size } from '@quendal/diagrams/layouts/graph'
import type { NodeDensity } from './density'
import { charsPerLine, lettersIn, NAME_FIT_METRICS } from './name-fit'

interface DensityQuestion {
  /** Of the boxes that have one. */
  readonly names: readonly string[]
  /** A typical card. */
  readonly card: Size
  readonly viewport: Size
  /** The zoom at which all of it is seen; estimated where it is left out. */
  readonly fitZoom?: number
}

/** With the lines between them, cards take about this part of a graph's area. */
const FILLED = 0.35
const LEAST_ZOOM = 0.01

const estimatedFitZoom = (count: number, card: Size, viewport: Size): number =>
  Math.min(1, Math.sqrt((viewport.width * viewport.height * FILLED) / (count * card.width * card.height)))

/** Cards while their names can be read with the whole graph in view, else names alone. */
export function chooseDensityForView({ names, card, viewport, fitZoom }: DensityQuestion): NodeDensity {
  if (names.length === 0 || viewport.width <= 0 || viewport.height <= 0) return 'cards'
  const { minScreenPx, padding, lineHeight, maxLines } = NAME_FIT_METRICS
  const zoom = fitZoom ?? estimatedFitZoom(names.length, card, viewport)
  const lengths = names.map((name) => lettersIn(name.trim())).toSorted((one, other) => one - other)
  const longName = lengths[Math.min(lengths.length - 1, Math.floor(0.9 * lengths.length))] ?? 0
  const fontSize = minScreenPx / Math.max(zoom, LEAST_ZOOM)
  const room = { width: Math.max(1, card.width - 2 * padding), height: Math.max(1, card.height - 2 * padding) }
  const lines = Math.min(maxLines, Math.floor(room.height / (lineHeight * fontSize)))
  return lines >= 1 && Math.ceil(longName / charsPerLine(room.width, fontSize)) <= lines ? 'cards' : 'names'
}
