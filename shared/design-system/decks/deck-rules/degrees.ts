import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type Direction, isDirection } from './directions'
import type { AnswerDetail, CardChoice, Degree, DegreeBand, DegreeCondition, TurnLayout } from './records'

const DEFAULT_ANSWER = { id: 'rate', label: 'Rating', tone: 'primary' } as const
const MAX_VALUES = 100
const ROUNDING = 1e-9

export function degreeRange({ min, max, bands }: Degree): { low: number; high: number } {
  const low = isFiniteNumber(min) ? min : (bands?.[0]?.from ?? 1)
  const high = isFiniteNumber(max) ? max : (bands?.at(-1)?.to ?? 5)
  return { low: Math.min(low, high), high: Math.max(low, high) }
}

const stepOf = ({ step }: Degree): number => (isFiniteNumber(step) && step > 0 ? step : 1)

function decimalsOf(degree: Degree): number {
  const step = stepOf(degree)
  return Number.isInteger(step) ? 0 : Math.min(4, (String(step).split('.')[1] ?? '').length || 4)
}

/** A condition without any bound never holds. */
export function degreeMatches(condition: DegreeCondition, detail: AnswerDetail | null | undefined): boolean {
  const { band, gte, gt, lte, lt, near, within = 0 } = condition
  if (band !== undefined && ![band].flat().includes(detail?.band ?? Number.NaN)) return false
  if ([gte, gt, lte, lt, near].every((bound) => bound === undefined)) return band !== undefined
  const value = detail?.degree
  if (!isFiniteNumber(value)) return false
  return (
    (gte === undefined || value >= gte) &&
    (gt === undefined || value > gt) &&
    (lte === undefined || value <= lte) &&
    (lt === undefined || value < lt) &&
    (near === undefined || Math.abs(value - near) <= within + ROUNDING)
  )
}

/** The number of the band that holds the value, from 1. A value on the edge of two belongs to the later one. */
export function bandAt({ bands }: Degree, value: number): number | undefined {
  const index = bands?.findLastIndex(({ from, to }) => value >= from - ROUNDING && value <= to + ROUNDING) ?? -1
  return index < 0 ? undefined : index + 1
}

export function degreeValueLabel(
  degree: Degree,
  detail: AnswerDetail | null | undefined,
  template: string,
): string | null {
  const value = detail?.degree
  if (!isFiniteNumber(value)) return degree.bands?.[(detail?.band ?? 0) - 1]?.label ?? null
  const written = value.toFixed(decimalsOf(degree))
  const band = degree.bands?.[(bandAt(degree, value) ?? 0) - 1]
  if (band?.label) return band.to - band.from > stepOf(degree) + ROUNDING ? `${written} · ${band.label}` : band.label
  return template.replaceAll('{value}', written).replaceAll('{max}', String(degreeRange(degree).high))
}

/** The detail's value or band in a word or two; empty when it has neither. */
export const degreeText = (degree: Degree | undefined, detail: AnswerDetail | null | undefined): string =>
  (degree && degreeValueLabel(degree, detail, '{value}')) ?? ''

export const readoutText = (degree: Degree, value: number): string => degreeText(degree, { degree: value })

export const degreeAnswer = ({ answer }: Degree): CardChoice => answer ?? DEFAULT_ANSWER

/** The degree's answer as this value gives it. */
export function answerForValue(degree: Degree, value: number): CardChoice {
  const answer = degreeAnswer(degree)
  const band = degree.bands?.[(bandAt(degree, value) ?? 0) - 1]
  return { ...answer, label: readoutText(degree, value), tone: band?.tone ?? answer.tone }
}

export const valueStamp = readoutText

export const valueStampAnswer = (degree: Degree, value: number): CardChoice => ({
  ...answerForValue(degree, value),
  stamp: valueStamp(degree, value),
})

export function edgeValues({ edges }: Degree): Readonly<Partial<Record<Direction, number>>> {
  return Object.fromEntries(
    Object.entries(edges ?? {}).filter(([direction, value]) => isDirection(direction) && isFiniteNumber(value)),
  )
}

/** The values of a scale without bands, both ends among them. A scale of too many is drawn in wider steps. */
export function degreeValues(degree: Degree): number[] {
  const { low, high } = degreeRange(degree)
  const step = stepOf(degree)
  const count = Math.floor((high - low) / step + ROUNDING)
  const stride = Math.max(1, Math.ceil(count / (MAX_VALUES - 1)))
  const values = []
  for (let at = 0; at <= count; at += stride) values.push(roundTo(degree, low + at * step))
  if (count % stride !== 0) values.push(roundTo(degree, low + count * step))
  return values
}

function roundTo(degree: Degree, value: number): number {
  const { low } = degreeRange(degree)
  const step = stepOf(degree)
  // Without the rounding errors of the sum, so that 0.1 + 0.2 is 0.3.
  return Number((low + Math.round((value - low) / step) * step).toFixed(10))
}

export function scaleEnds({ ends }: Degree): { low: string; high: string } | undefined {
  return ends?.low && ends.high ? ends : undefined
}

/** The word beside a value's button: the ends have one. */
export function valueLabel(degree: Degree, value: number): string | undefined {
  const { low, high } = degreeRange(degree)
  const ends = scaleEnds(degree)
  if (value === low) return ends?.low
  return value === high ? ends?.high : undefined
}

export const bandKey = (_degree: Degree, band: number): string | undefined => (band <= 9 ? String(band) : undefined)

/** Where a card flies that a key gave this value. */
export function valueDirection(degree: Degree, value: number): Direction {
  const edge = Object.entries(edgeValues(degree)).find(([, at]) => at === value)?.[0]
  if (isDirection(edge)) return edge
  const { low, high } = degreeRange(degree)
  return value < (low + high) / 2 ? 'left' : 'right'
}

/** The upper half turns from the high end (right) to the low end (left); below, the ends have a corner each. */
function degreeSwipe(degree: Degree): TurnLayout {
  if (degree.swipe) return degree.swipe
  const { low, high } = degreeRange(degree)
  const within = 0.05 * (high - low)
  return {
    commitPx: 72,
    step: stepOf(degree),
    snaps: [
      { value: low, within },
      { value: high, within },
    ],
    zones: [
      { id: 'scale', fromDeg: 0, toDeg: 180, result: { kind: 'scale', from: high, to: low } },
      { id: 'down', fromDeg: 240, toDeg: 300, result: { kind: 'action', action: 'down' } },
      { id: 'down-left', fromDeg: 180, toDeg: 240, result: { kind: 'value', value: low } },
      { id: 'down-right', fromDeg: 300, toDeg: 360, result: { kind: 'value', value: high } },
    ],
  }
}

/** From straight right against the clock, from 0 up to 360. */
export const dragAngle = (dx: number, dy: number): number => ((Math.atan2(-dy, dx) * 180) / Math.PI + 360) % 360

type DegreeTarget =
  { readonly kind: 'edge'; readonly dir: Direction } | { readonly kind: 'value'; readonly value: number }

/** What a drag of this offset gives on the scale; nothing while it is short. */
export function degreeZoneAt(degree: Degree, dx: number, dy: number): DegreeTarget | undefined {
  const { commitPx, step, snaps, zones } = degreeSwipe(degree)
  if (Math.hypot(dx, dy) < commitPx) return undefined
  const angle = dragAngle(dx, dy)
  const zone = zones.find(({ fromDeg, toDeg }) => angle >= fromDeg && angle <= toDeg)
  if (!zone) return undefined
  const { result } = zone
  if (result.kind === 'action') return { kind: 'edge', dir: result.action }
  if (result.kind === 'value') return { kind: 'value', value: result.value }
  const share = (angle - zone.fromDeg) / (zone.toDeg - zone.fromDeg)
  const exact = result.from + share * (result.to - result.from)
  const snap = snaps.find(({ value, within }) => Math.abs(exact - value) <= within)
  return { kind: 'value', value: snap ? snap.value : roundTo({ ...degree, step }, exact) }
}

export const bandOf = (degree: Degree, band: number | undefined): DegreeBand | undefined =>
  band === undefined ? undefined : degree.bands?.[band - 1]
