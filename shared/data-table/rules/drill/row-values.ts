import { momentReader, tableZone } from '@quendal/data-table/rules/columns/moments'
import { type ZoneClock, zoneClock } from '@quendal/data-table/rules/columns/zone-clock'
import { cellNumber } from '@quendal/data-table/rules/values/cell-number'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { isAbsent } from './column-kind'
import { splitGrain } from './dimensions'
import type { DimensionRef, GroupValue, TimeGrain } from './question'
import { remembered } from './remembered'
import { bucketKey } from './time-grains'
import type { DrillVocabulary } from './vocabulary'

const HOUR_MS = 3_600_000

/** What is known of the rows that a drill counts. */
export interface DrillModel<Row = unknown> extends DrillVocabulary<Row> {
  /** The table's zone when absent. */
  readonly timeZone?: string
  /** Groups of each set, unless the question has a limit. */
  readonly limit?: number
}

/** The moment that a cell names, in milliseconds. */
export const timeValueMs = (value: unknown, zone = tableZone()): number | undefined => momentReader(zone)(value)

/** Moves a wall time. */
export type TimeShift = (wallTime: number) => number

/** The rows of one answer, by their place. Each cell is read once, whatever is asked of it. */
export interface RowValues {
  readonly count: number
  readonly zone: string
  readonly clock: ZoneClock
  cells(key: string): readonly unknown[]
  numbers(key: string): readonly (number | null)[]
  moments(key: string): readonly (number | undefined)[]
  /** In which group of the dimension each row lies. */
  groupValues(ref: DimensionRef): readonly GroupValue[]
  /** The same rows, as if all that they tell of time had been at another time. */
  movedBy(shift: TimeShift): RowValues
}

export function readRows<Row>(rows: readonly Row[], model: Pick<DrillModel<Row>, 'read' | 'timeZone'>): RowValues {
  const zone = model.timeZone ?? tableZone()
  const clock = zoneClock(zone)
  const momentOf = momentReader(zone, clock)
  const cells = remembered((key: string) => rows.map((row) => model.read(row, key)))
  const moments = remembered((key: string) => cells(key).map(momentOf))
  const texts = remembered((key: string) => cells(key).map((value) => cellText(value) || null))
  const wallTimes = remembered((key: string) =>
    moments(key).map((moment) => (moment === undefined ? undefined : clock.wallTimeAt(moment))),
  )
  const buckets = (key: string, grain: TimeGrain, shift?: TimeShift) => {
    const keyAt = remembered((hour: number) => bucketKey(hour * HOUR_MS, grain))
    return wallTimes(key).map((wallTime) => {
      if (wallTime === undefined) return null
      return keyAt(Math.floor((shift ? shift(wallTime) : wallTime) / HOUR_MS))
    })
  }
  const valuesMovedBy = (shift?: TimeShift): RowValues => ({
    count: rows.length,
    zone,
    clock,
    cells,
    numbers,
    moments,
    groupValues: remembered((ref: DimensionRef) => {
      const { key, grain } = splitGrain(ref)
      return grain ? buckets(key, grain, shift) : texts(key)
    }),
    movedBy: valuesMovedBy,
  })
  const numbers = remembered((key: string) => cells(key).map((value) => (isAbsent(value) ? null : cellNumber(value))))
  return valuesMovedBy()
}
