/*
 * Works out which cells a fill writes, with which values, and says so in a sentence; it changes
 * nothing itself. The position of the target beside the source gives one direction, and the source
 * is then read as lines along that direction, each with its own series or none. Target cells
 * inside the table become either a patch or a refusal with its reason, except those of the source,
 * which are passed over. Filling down is the same plan with the top row as source.
 */
import {
  type CellPatch,
  type CellRect,
  type CellRefusal,
  countedCells,
} from '@quendal/data-table/rules/cells/cell-patch'
import { continueSeries, detectFillSeries, type FillSeries } from './detect-series'

type FillDirection = 'down' | 'up' | 'right' | 'left'

export interface FillResult {
  readonly patches: readonly CellPatch[]
  readonly skipped: readonly CellRefusal[]
  /** Tells what was filled, in a sentence. */
  readonly summary: string
}

interface FillGrid {
  readonly columnIds: readonly string[]
  readonly rowIds: readonly string[]
  valueAt(rowIndex: number, columnIndex: number): unknown
  isColumnWritable?(columnId: string): boolean
  /** By its id, as "datetime" for moments with their time. */
  formatOf?(columnId: string): string | undefined
}

interface FillRequest extends FillGrid {
  readonly source: CellRect
  readonly target: CellRect
  /** "series" when absent. Any other repeats the values. */
  readonly mode?: 'series' | 'copy'
}

const nothingFilled = (why: string): FillResult => ({
  patches: [],
  skipped: [],
  summary: `Filled 0 cells because ${why}.`,
})

/** The side of the source on which the target goes on. It may hold the source too. */
function directionOf(source: CellRect, target: CellRect): FillDirection | undefined {
  // Being next to the source is enough, hence the 1 below: for a source in rows 2 to 3, a target
  // in rows 4 to 6 goes down, one that starts in row 5 touches nothing. A target that reaches past
  // several sides takes the first that fits, so down and up win over right and left.
  const sharesColumns = target.left <= source.right && target.right >= source.left
  const sharesRows = target.top <= source.bottom && target.bottom >= source.top
  if (sharesColumns && target.bottom > source.bottom && target.top <= source.bottom + 1) return 'down'
  if (sharesColumns && target.top < source.top && target.bottom >= source.top - 1) return 'up'
  if (sharesRows && target.right > source.right && target.left <= source.right + 1) return 'right'
  if (sharesRows && target.left < source.left && target.right >= source.left - 1) return 'left'
  return undefined
}

const SUMMARY_WORDS: Readonly<Record<FillDirection, string>> = {
  down: 'down',
  up: 'up',
  right: 'right across',
  left: 'left across',
}

const countedColumns = (count: number) => `${count} ${count === 1 ? 'column' : 'columns'}`

function fillSummary(
  direction: FillDirection,
  patches: readonly CellPatch[],
  skipped: readonly CellRefusal[],
  filledColumns: ReadonlySet<string>,
  outside: number,
): string {
  const filled = `Filled ${countedCells(patches.length)} ${SUMMARY_WORDS[direction]} ${countedColumns(filledColumns.size)}.`
  // The parts that don't apply are false and drop out. Refusals are still told when nothing was
  // written.
  return [
    patches.length === 0 ? 'Filled 0 cells because there was nothing to fill.' : filled,
    skipped.length > 0 && `Skipped ${countedCells(skipped.length)} that could not be filled.`,
    outside > 0 && `Ignored ${countedCells(outside)} outside the table.`,
  ]
    .filter(Boolean)
    .join(' ')
}

/**
 * Never below zero: a target wholly outside the table is clipped to a last place before its first,
 * and two negative spans would multiply to a positive area.
 */
const span = (first: number, last: number) => Math.max(0, last - first + 1)
const areaOf = ({ top, left, bottom, right }: CellRect) => span(top, bottom) * span(left, right)
const holds = ({ top, left, bottom, right }: CellRect, row: number, column: number) =>
  row >= top && row <= bottom && column >= left && column <= right

/** The place in the source that stands for this one, when the source repeats in both directions. */
function repeated(place: number, first: number, last: number): number {
  // The remainder keeps the sign of a negative number, so the length is added and the remainder
  // taken again. For a source in places 3 to 5, place 1 gives -2, then 1, and so place 4. The last
  // place must not lie before the first, as a length of 0 gives NaN.
  const length = last - first + 1
  return first + ((((place - first) % length) + length) % length)
}

/**
 * The value sits in an object so that a cell that holds undefined differs from one that could not
 * be read.
 */
type SourceValue = { readonly value: unknown } | undefined

interface SourceLine {
  /** From the first place on; nothing where a value could not be read. */
  readonly values: readonly SourceValue[]
  readonly series: FillSeries
}

function readLine(values: readonly SourceValue[], { mode = 'series' }: FillRequest, showsTime = false): SourceLine {
  // Unread entries drop out here, so a shorter list means that a value is lacking. Such a line
  // repeats instead of going on as a series, and only the cells that stand for the lacking value
  // are refused.
  const read = values.flatMap((entry) => entry ?? [])
  if (mode !== 'series' || read.length < values.length) return { values, series: { kind: 'none' } }
  const found = read.map(({ value }) => value)
  return { values, series: detectFillSeries(found, showsTime) }
}

/** What filling the target from the source writes. */
export function planFill(request: FillRequest): FillResult {
  const { source, target, columnIds, rowIds } = request
  if (columnIds.length === 0 || rowIds.length === 0) return nothingFilled('the table is empty')
  const direction = directionOf(source, target)
  if (!direction) return nothingFilled('the fill area does not touch the selection')
  // From here on, "along" is the place in the direction of the fill and "across" the place at
  // right angles to it: row and column when filling down or up, column and row otherwise.
  const runsDown = direction === 'down' || direction === 'up'
  const isForward = direction === 'down' || direction === 'right'
  const [first, last] = runsDown ? [source.top, source.bottom] : [source.left, source.right]
  const [firstLine, lastLine] = runsDown ? [source.left, source.right] : [source.top, source.bottom]

  const readSource = (along: number, across: number): SourceValue => {
    try {
      return { value: runsDown ? request.valueAt(along, across) : request.valueAt(across, along) }
    } catch {
      // The cells that need the value say that it could not be read.
      return undefined
    }
  }
  // Kept by place in the source, so that its cells are read once for the whole fill, however long
  // the target is.
  const lines = new Map<number, SourceLine>()
  const lineAt = (across: number): SourceLine => {
    const place = repeated(across, firstLine, lastLine)
    // A line that runs sideways crosses several columns; the format of the first source column
    // decides for it whether times are shown.
    const line =
      lines.get(place) ??
      readLine(
        Array.from({ length: last - first + 1 }, (_, at) => readSource(first + at, place)),
        request,
        request.formatOf?.(columnIds[runsDown ? place : first] ?? '') === 'datetime',
      )
    lines.set(place, line)
    return line
  }
  const valueFor = (along: number, across: number): SourceValue => {
    const { values, series } = lineAt(across)
    // Undefined comes back only from here, for a value that could not be read.
    if (series.kind === 'none') return values[repeated(along, first, last) - first]
    // Forward counts from the last value, backward from the first, with a negative number of
    // steps. After 1, 2, 3 in rows 0 to 2, row 4 is two steps past 3: 5. If the target is also
    // wider than the source, cells beside the source count back from the last value: row 0 is 3
    // less two steps, 1.
    return isForward
      ? { value: continueSeries(series, values.at(-1)?.value, along - last) }
      : { value: continueSeries(series, values[0]?.value, along - first) }
  }

  // Clipped before the loops, so that a target far larger than the table costs no more than the
  // table's own cells.
  const inside: CellRect = {
    top: Math.max(0, target.top),
    left: Math.max(0, target.left),
    bottom: Math.min(rowIds.length - 1, target.bottom),
    right: Math.min(columnIds.length - 1, target.right),
  }
  const patches: CellPatch[] = []
  const skipped: CellRefusal[] = []
  const filledColumns = new Set<string>()
  for (let row = inside.top; row <= inside.bottom; row++) {
    for (let column = inside.left; column <= inside.right; column++) {
      const [rowId, columnId] = [rowIds[row], columnIds[column]]
      // The source keeps its values and counts neither as filled nor as skipped.
      if (rowId === undefined || columnId === undefined || holds(source, row, column)) continue
      // A grid that doesn't tell gives undefined here, which counts as writable.
      if (request.isColumnWritable?.(columnId) === false) {
        skipped.push({ rowId, columnId, reason: `${columnId} cannot be filled because that column is read-only.` })
        continue
      }
      const found = runsDown ? valueFor(row, column) : valueFor(column, row)
      // Tests the object, not the value in it: null, 0 and an empty text are written like others.
      if (found) {
        patches.push({ rowId, columnId, value: found.value })
        filledColumns.add(columnId)
      } else {
        const reason = `The value to copy into ${columnId} could not be read, so that cell was left alone.`
        skipped.push({ rowId, columnId, reason })
      }
    }
  }
  // Source cells within the table lie in both areas and cancel out.
  const outside = areaOf(target) - areaOf(inside)
  return { patches, skipped, summary: fillSummary(direction, patches, skipped, filledColumns, outside) }
}

/** Copies the first row of the range into the rows below it. */
export function planFillDown({ range, ...grid }: FillGrid & { readonly range: CellRect }): FillResult {
  const { top, left, bottom, right } = range
  // Whole numbers only: NaN, infinite and fractional places are refused before they reach the
  // loops.
  const isRectangle = [top, left, bottom, right].every(Number.isInteger) && bottom >= top && right >= left
  if (!isRectangle) return nothingFilled('the selection is not a rectangle')
  if (top === bottom) return nothingFilled('the selection is a single row')
  // The target starts right below the source, so the direction is down. One row gives one value
  // per column, which makes no series, so the values are copied without asking for the copy mode.
  return planFill({ ...grid, source: { ...range, bottom: top }, target: { ...range, top: top + 1 } })
}
