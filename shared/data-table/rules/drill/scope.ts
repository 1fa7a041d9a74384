// Which rows a question speaks of, now and in the time before.
import { momentReader } from '@quendal/data-table/rules/columns/moments'
import { DAY_MS } from '@quendal/kit/format-time/wall-time'
import type { Places } from './measures'
import type { DrillQuestion } from './question'
import type { RowValues, TimeShift } from './row-values'
import { movedByYears } from './time-grains'
import { windowRange } from './windows'

interface MomentRange {
  readonly from: number
  /** Not included. */
  readonly to: number
}

/** The question's window in milliseconds; nothing without one. */
export function momentsOfWindow({ window }: DrillQuestion, zone: string, now?: number): MomentRange | undefined {
  const range = windowRange(window, now, zone)
  const momentOf = momentReader(zone)
  const [from, to] = range ? [momentOf(range.from), momentOf(range.to)] : []
  return from === undefined || to === undefined ? undefined : { from, to }
}

export interface Scope {
  /** The dimension of time that the window narrows. */
  readonly windowDimension: string | undefined
  readonly range: MomentRange | undefined
}

/** The places of the rows that lie in the window and pass every filter. */
export function placesInScope(values: RowValues, { where }: DrillQuestion, { windowDimension, range }: Scope): Places {
  const moments = range && windowDimension !== undefined ? values.moments(windowDimension) : undefined
  const filters = where.map(({ dim, value }) => ({ found: values.groupValues(dim), value }))
  const places: number[] = []
  for (let place = 0; place < values.count; place++) {
    const moment = moments?.[place]
    const isInWindow = !moments || (range && moment !== undefined && moment >= range.from && moment < range.to)
    if (isInWindow && filters.every(({ found, value }) => found[place] === value)) places.push(place)
  }
  return places
}

interface PriorTime {
  readonly range: MomentRange
  /** From the time before into the window. */
  readonly shift: TimeShift
}

const isWholeDays = (span: number) => span > 0 && span % DAY_MS === 0

/**
 * The window before, and how its rows move into this one. They move by the calendar, not by a number of hours: else a
 * change of clocks would put some into the next day, and a leap year into the next month.
 */
export function priorTime(
  range: MomentRange,
  compare: NonNullable<DrillQuestion['compare']>,
  { clock }: Pick<RowValues, 'clock'>,
): PriorTime {
  const [from, to] = [clock.wallTimeAt(range.from), clock.wallTimeAt(range.to)]
  if (compare === 'same_period_last_year') {
    return {
      range: { from: clock.momentOf(movedByYears(from, -1)), to: clock.momentOf(movedByYears(to, -1)) },
      shift: (wallTime) => movedByYears(wallTime, 1),
    }
  }
  const length = [range.to - range.from, to - from].find(isWholeDays) ?? to - from
  return {
    range: { from: clock.momentOf(from - length), to: range.from },
    shift: (wallTime) => wallTime + length,
  }
}
