import { momentOfWallTime } from '@quendal/kit/format-time/wall-clock'
import { DAY_MS, startOfDate, wallTimeOf } from '@quendal/kit/format-time/wall-time'

/**
 * The clocks of one zone, for the moments of many rows. A "wall time" is what they show, written as the milliseconds at
 * which UTC shows the same.
 */
export interface ZoneClock {
  wallTimeAt(moment: number): number
  /** Of a time that clocks show twice, the later moment. */
  momentOf(wallTime: number): number
  /** The first moment of the date, which is given by its midnight as a wall time. */
  startOfDate(date: number): number
}

/** Days near the end of all time have no neighbours. */
const LAST_MOMENT = 8.6e15

/** The zone is asked once a day, and for each moment only where its clocks change within a day or two. */
export function zoneClock(zone: string): ZoneClock {
  const offsets = new Map<number, number>()
  const offsetOn = (day: number): number => {
    const known = offsets.get(day)
    if (known !== undefined) return known
    const offset = wallTimeOf(zone, day * DAY_MS) - day * DAY_MS
    offsets.set(day, offset)
    return offset
  }
  const steadyOffset = (time: number): number | undefined => {
    if (!(Math.abs(time) < LAST_MOMENT)) return undefined
    const day = Math.floor(time / DAY_MS)
    const offset = offsetOn(day - 1)
    return offset === offsetOn(day + 2) ? offset : undefined
  }
  const steadyMoment = (wallTime: number) => {
    const offset = steadyOffset(wallTime)
    return offset === undefined ? undefined : wallTime - offset
  }
  return {
    wallTimeAt(moment) {
      const offset = steadyOffset(moment)
      return offset === undefined ? wallTimeOf(zone, moment) : moment + offset
    },
    momentOf: (wallTime) => steadyMoment(wallTime) ?? momentOfWallTime(wallTime, zone).instant.getTime(),
    startOfDate: (date) => steadyMoment(date) ?? startOfDate(zone, date),
  }
}
