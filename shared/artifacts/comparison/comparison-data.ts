import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isFiniteNumber, isRecord, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import { parseFencedJson } from '../guide/fenced-json'
import { coerceCost, isPriceLevel } from './cost'

export type CriterionValue = number | boolean | string

export interface ComparisonCriterion {
  readonly name: string
  /** "rating", "cost", "boolean" or "text"; any other word reads as text, and counts for nothing. */
  readonly type: string
  /** One for each item. */
  readonly values: readonly CriterionValue[]
  readonly weight: number
  /** Counts for costs alone. */
  readonly higherIsBetter: boolean
}

export interface ComparisonData {
  readonly title: string
  readonly description?: string
  /** The names of what is compared. */
  readonly items: readonly string[]
  readonly criteria: readonly ComparisonCriterion[]
}

const LEAST_RATING = 1
const BEST_RATING = 5
const TRUE_WORDS = ['true', 'yes', '1', 'on', 'enabled', 'available', 'supported']

const isRating = (value: unknown) => isFiniteNumber(value) && value >= LEAST_RATING && value <= BEST_RATING
const isAmount = (value: unknown) => typeof value === 'string' && /\$\d/.test(value)

export function inferCriterionType(values: readonly unknown[]): string {
  if (values.length === 0) return 'text'
  if (values.every((value) => typeof value === 'boolean')) return 'boolean'
  if (values.every((value) => typeof value === 'number')) return values.every(isRating) ? 'rating' : 'text'
  return values.every(isPriceLevel) || values.some(isAmount) ? 'cost' : 'text'
}

function booleanOf(value: unknown): boolean {
  if (typeof value === 'string') return TRUE_WORDS.includes(value.trim().toLowerCase())
  return typeof value === 'number' ? value > 0 : value === true
}

function ratingOf(value: unknown): number {
  const rating = typeof value === 'string' ? Number.parseFloat(value) : value
  return isFiniteNumber(rating) ? Math.min(BEST_RATING, Math.max(LEAST_RATING, rating)) : LEAST_RATING
}

function costOf(value: unknown): CriterionValue {
  if (typeof value === 'string') return coerceCost(value)
  return typeof value === 'number' || typeof value === 'boolean' ? value : textValue(value)
}

const textValue = (value: unknown): string => (value === null || value === undefined ? '' : textOf(value))

export function coerceCriterionValues(values: readonly unknown[], type: string): CriterionValue[] {
  const coerce = { boolean: booleanOf, rating: ratingOf, cost: costOf }[type] ?? textValue
  return values.map(coerce)
}

const defaultHigherIsBetter = (type: string): boolean => type !== 'cost'

function normalizeCriterion(criterion: unknown, width: number): ComparisonCriterion | undefined {
  const { name, type: given, values: written, weight, higherIsBetter } = isRecord(criterion) ? criterion : {}
  const values: readonly unknown[] = Array.isArray(written) ? written : []
  if (values.length !== width) return undefined
  const type = stringOrEmpty(given) || inferCriterionType(values)
  return {
    name: textValue(name),
    type,
    values: coerceCriterionValues(values, type),
    weight: Number(weight) || 1,
    higherIsBetter: typeof higherIsBetter === 'boolean' ? higherIsBetter : defaultHigherIsBetter(type),
  }
}

/** Reads a comparison from its text or its value. Nothing unless each criterion has one value for each item. */
export function parseComparison(source: unknown): ComparisonData | undefined {
  const value = typeof source === 'string' ? nullIfThrown(() => parseFencedJson(source)) : source
  if (!isRecord(value)) return undefined
  const { title, description, items, criteria: written } = value
  if (!title || !Array.isArray(items) || !Array.isArray(written)) return undefined
  const criteria = written.flatMap((criterion) => normalizeCriterion(criterion, items.length) ?? [])
  if (criteria.length < written.length) return undefined
  return {
    title: textOf(title),
    ...(typeof description === 'string' && { description }),
    items: items.map(textValue),
    criteria,
  }
}
