// The numbers of lists that should rise from row to row.
import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** The smallest gap between two rows. */
const numberListStep = (decimal: boolean): number => (decimal ? 0.01 : 1)

export const numberListRound = (value: number, decimal: boolean): number =>
  decimal ? Number(value.toFixed(4)) : Math.round(value)

interface NumberListRules {
  readonly min: number
  readonly max: number
  readonly decimal: boolean
  readonly rising: boolean
}

export interface NumberSpan {
  readonly min: number
  readonly max: number
}

/** A limit of a stored page that is no number counts as none. */
export const usableSpan = ({ min, max }: NumberSpan): NumberSpan => ({
  min: isFiniteNumber(min) ? min : Number.NEGATIVE_INFINITY,
  max: isFiniteNumber(max) ? max : Number.POSITIVE_INFINITY,
})

/** The most rows of a list: as many as usual, unless a number is given. */
export const mostRows = (given: unknown, usual: number): number =>
  typeof given === 'number' && given >= 0 ? given : usual

const firstOf = ({ min, max }: NumberSpan): number => (Number.isFinite(min) ? min : Math.min(0, max))

/** What a new row holds: it goes on as the last two rows do. */
export function nextNumber(list: readonly number[], { min, max, decimal, rising }: NumberListRules): number {
  const last = list.at(-1)
  if (last === undefined) return firstOf({ min, max })
  const step = numberListStep(decimal)
  const gap = rising ? Math.max(step, last - (list.at(-2) ?? last)) : 0
  return Math.min(max, numberListRound(last + gap, decimal))
}

/** Whether a row can follow that lies above the last one. */
export const hasRoomAbove = (last: number | undefined, max: number, decimal: boolean): boolean =>
  last === undefined || numberListRound(last + numberListStep(decimal), decimal) <= max

export type NumberPair = readonly [x: number, y: number]

/** What the x of a point may be, for it to lie between its neighbours; all of the range where they leave no room. */
export function spanOfX(points: readonly NumberPair[], place: number, range: NumberSpan, decimal: boolean): NumberSpan {
  const step = numberListStep(decimal)
  const [before, after] = [points[place - 1], points[place + 1]]
  const min = before ? Math.max(range.min, numberListRound(before[0] + step, decimal)) : range.min
  const max = after ? Math.min(range.max, numberListRound(after[0] - step, decimal)) : range.max
  return min <= max ? { min, max } : range
}

export function nextPoint(
  points: readonly NumberPair[],
  xRange: NumberSpan,
  yRange: NumberSpan,
  decimal: boolean,
): NumberPair {
  const last = points.at(-1)
  if (!last) return [firstOf(xRange), Math.max(yRange.min, Math.min(0, yRange.max))]
  const x = last[0] + Math.max(1, numberListStep(decimal))
  return [numberListRound(Math.min(x, xRange.max), decimal), last[1]]
}
