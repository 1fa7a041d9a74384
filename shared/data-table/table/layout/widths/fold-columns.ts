import { COLUMN_MIN_PX, leastWidth } from './column-widths'

/** A column of a table that was measured as it is, in the order in which they are shown. */
interface MeasuredColumn {
  readonly id: string
  readonly width: number
  readonly floor: number
  /** Never folds. */
  readonly keep: boolean
  /** Folds only when no other can. */
  readonly late: boolean
}

interface FoldMeasurement {
  readonly measured: readonly MeasuredColumn[]
  readonly scrollWidth: number
  readonly clientWidth: number
  /** Pixels that belong to no column. */
  readonly utilities: number
}

interface FoldedColumns {
  /** The widths of the columns that stay. */
  readonly bases: ReadonlyMap<string, number>
  /** Ids, in the order in which the columns are shown. */
  readonly folded: readonly string[]
}

const neededBy = ({ width, floor }: MeasuredColumn) => leastWidth(Math.ceil(width), floor)

/** The columns that have to go for the others to fit; nothing where all do. */
export function chooseFoldedColumns(measurement: FoldMeasurement): FoldedColumns | undefined {
  const { measured, scrollWidth, clientWidth, utilities } = measurement
  if (measured.length === 0 || !(clientWidth > 0) || scrollWidth <= clientWidth + 1) return undefined
  const left = [...measured]
  const folded: string[] = []
  let needed = left.reduce((sum, column) => sum + neededBy(column), utilities)
  while (needed > clientWidth) {
    const last = (late: boolean) => left.findLastIndex((column, at) => at > 0 && !column.keep && column.late === late)
    const at = last(false) === -1 ? last(true) : last(false)
    const [column] = at === -1 ? [] : left.splice(at, 1)
    if (!column) break
    needed -= neededBy(column)
    folded.push(column.id)
  }
  return {
    bases: new Map(left.map(({ id, width }) => [id, Math.max(COLUMN_MIN_PX, Math.ceil(width))])),
    folded: measured.flatMap(({ id }) => (folded.includes(id) ? id : [])),
  }
}
