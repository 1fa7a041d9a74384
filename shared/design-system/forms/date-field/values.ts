import { parseTypedTime } from '@quendal/design-system/typed-dates/read-time'
import { isIsoDay } from '@quendal/kit/format-time/days'

export type DateMode = 'date' | 'datetime' | 'time'

/** Each is empty when it is missing. */
export interface DateParts {
  readonly day: string
  readonly time: string
}

export const isTime = (text: string | undefined): text is string => text !== undefined && parseTypedTime(text) === text

/** Of a value that does not fit the mode, the part that does. */
export function partsOf(value: string | null | undefined, mode: DateMode): DateParts {
  const [, day = '', time = ''] = /^(\d{4}-\d{2}-\d{2})?(?:^|[T ]|$)(\d{2}:\d{2})?/.exec(value ?? '') ?? []
  return { day: mode !== 'time' && isIsoDay(day) ? day : '', time: mode !== 'date' && isTime(time) ? time : '' }
}

export interface TimeLimits {
  minuteStep?: number
  minTime?: string
  maxTime?: string
}

const stepOf = (minutes: number | undefined): number | undefined =>
  minutes !== undefined && Number.isInteger(minutes) && minutes > 0 ? minutes : undefined

const timeText = (minutes: number): string =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`

/** The nearest time whose minutes are a multiple of the step, and never one of the next day. */
export function snappedTime(time: string, minuteStep: number | undefined): string {
  const step = stepOf(minuteStep)
  if (!step) return time
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  const before = minute - (minute % step)
  const after = Math.min(before + step, 60)
  const isNearerAfter = after - minute <= minute - before && minute !== before
  return timeText(hour * 60 + (isNearerAfter && hour * 60 + after < 24 * 60 ? after : before))
}

export const isAllowedTime = (time: string, { minTime, maxTime }: TimeLimits): boolean =>
  !(isTime(minTime) && time < minTime) && !(isTime(maxTime) && time > maxTime)

const SLOT_MINUTES = 15
const DAY_SLOTS = Array.from({ length: (24 * 60) / SLOT_MINUTES }, (_, index) => timeText(index * SLOT_MINUTES))

export function timeSlots(limits: TimeLimits): string[] {
  const step = stepOf(limits.minuteStep) ?? 1
  return DAY_SLOTS.filter((slot) => Number(slot.slice(3)) % step === 0 && isAllowedTime(slot, limits))
}
