import { CHIP_METRICS } from './chip-size'
import { lettersIn, NAME_FIT_METRICS } from './name-fit'

interface ChipFit {
  readonly lines: 1 | 2
  /** In units of the canvas. */
  readonly fontSize: number
  /** Larger than the chip has room for, since the name could not be read. */
  readonly raised: boolean
  /** The raised name is cut. */
  readonly cut: boolean
}

interface ChipRoom {
  /** Kept free at the end. */
  readonly endRoom?: number
  readonly height?: number
  /** The name was seen not to fit on one line, whatever the estimate said. */
  readonly overflowed?: boolean
  readonly zoom?: number
}

const LEAST_ZOOM = 0.01
const ROUNDING = 1e-6
const TOLERANCE = 0.5
/** Two lines hold less than twice as much as one, since words seldom end where a line does. */
const TWO_LINES = 1.7

const roomFor = (width: number, endRoom: number) => Math.max(1, width - endRoom - 2 * CHIP_METRICS.padX)

/** The width of the name, as a multiple of its font size. */
const lengthOf = (name: string) => lettersIn(name.trim()) * CHIP_METRICS.glyph

function baseFit(name: string, room: number, height: number, overflowed: boolean): Pick<ChipFit, 'lines' | 'fontSize'> {
  const { fontSize, smallFontSize } = CHIP_METRICS
  const oneLine = Math.min(fontSize, height, room / Math.max(lengthOf(name), 1))
  if (!overflowed && oneLine >= smallFontSize) return { lines: 1, fontSize: oneLine }
  return { lines: 2, fontSize: Math.min(smallFontSize, height / 2) }
}

/** How the name is written in a chip: as large as fits, but never too small to be read. */
export function fitNameChip(
  name: string,
  width: number,
  { endRoom = 0, height = CHIP_METRICS.height, overflowed = false, zoom = 1 }: ChipRoom = {},
): ChipFit {
  const room = roomFor(width, endRoom)
  const base = baseFit(name, room, height, overflowed)
  const readable = NAME_FIT_METRICS.wholeMinScreenPx / Math.max(zoom, LEAST_ZOOM)
  if (base.fontSize >= readable - ROUNDING) return { ...base, raised: false, cut: false }
  const length = lengthOf(name)
  if (base.lines === 2 && 2 * readable <= height) {
    return { lines: 2, fontSize: readable, raised: true, cut: length * readable > TWO_LINES * room + TOLERANCE }
  }
  const fontSize = Math.min(readable, height)
  return { lines: 1, fontSize, raised: true, cut: length * fontSize > room + TOLERANCE }
}

/** Whether the name needs no tip, as all of it shows. */
export const fitsChip = (name: string, width: number, endRoom: number, fontSize: number): boolean =>
  lengthOf(name) * fontSize <= roomFor(width, endRoom) + TOLERANCE
