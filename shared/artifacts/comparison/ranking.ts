// Which item comes first: by its score, in the order that a person has chosen, and among what they search for.
import { withDecimalPoints } from '@quendal/kit/decimal-sign'
import { foldAccents } from '@quendal/kit/fold-accents'
import { bestRating, type ComparisonCriterion, type ComparisonData, type CriterionValue } from './comparison-data'
import { costAmount } from './cost'

/** By the name of the item. Items of one name share one. */
export type ItemScores = Readonly<Record<string, number>>

/** A word counts anywhere in a text, and praise is looked for first. */
const PRAISE = ['excellent', 'great', 'good', 'high', 'fast', 'easy', 'yes']
const BLAME = ['poor', 'bad', 'low', 'slow', 'hard', 'difficult', 'no']

function textScore(value: CriterionValue | undefined): number {
  if (typeof value !== 'string') return 0
  const text = value.toLowerCase()
  if (PRAISE.some((word) => text.includes(word))) return 80
  return BLAME.some((word) => text.includes(word)) ? 20 : 50
}

/** The amount of each item; nothing for one that says none. */
const amountsIn = ({ values }: ComparisonCriterion) => withDecimalPoints(values).map(costAmount)

type ScoreAt = (item: number) => number

function costScores(criterion: ComparisonCriterion): ScoreAt {
  const { higherIsBetter } = criterion
  const all = amountsIn(criterion)
  let [least, most] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const amount of all) if (amount !== undefined) [least, most] = [Math.min(least, amount), Math.max(most, amount)]
  return (item) => {
    const amount = all[item]
    if (amount === undefined || most <= least) return 0
    return ((higherIsBetter ? amount - least : most - amount) / (most - least)) * 100
  }
}

/** The score of each item, from 0 to 100. What all items share is worked out once. */
function criterionScores(criterion: ComparisonCriterion): ScoreAt {
  const { type, values } = criterion
  switch (type) {
    case 'rating': {
      const best = bestRating(criterion)
      return (item) => {
        const value = values[item]
        const rating = typeof value === 'string' ? Number.parseFloat(value.replace(',', '.')) : Number(value)
        return Number.isNaN(rating) ? textScore(value) : Math.min(100, (rating / best) * 100)
      }
    }
    case 'cost':
      return costScores(criterion)
    case 'boolean':
      return (item) => {
        const value = values[item]
        return typeof value === 'boolean' ? Number(value) * 100 : textScore(value)
      }
    case 'text':
      return (item) => textScore(values[item])
    default:
      return () => 0
  }
}

export function scoreItems({ items, criteria }: ComparisonData): ItemScores {
  const weights = criteria.reduce((sum, { weight }) => sum + weight, 0)
  const counted = criteria.map((criterion) => ({ weight: criterion.weight, scoreOf: criterionScores(criterion) }))
  const scoreAt = (item: number) => counted.reduce((sum, { weight, scoreOf }) => sum + scoreOf(item) * weight, 0)
  return Object.fromEntries(items.map((name, item) => [name, weights > 0 ? Math.round(scoreAt(item) / weights) : 0]))
}

/** The best items, by their places in the list. */
export interface TopThree {
  readonly winner?: number
  readonly runnerUp?: number
  readonly third?: number
}

/** `named` is the one that the answer calls the best, whatever our scores say. */
export function rankTopThree(scores: ItemScores, items: readonly string[], named?: string): TopThree {
  const isNamed = (name: string) => Number(name === named)
  const ranked = Object.entries(scores).toSorted(
    ([one, scoreOfOne], [other, scoreOfOther]) => isNamed(other) - isNamed(one) || scoreOfOther - scoreOfOne,
  )
  const [winner, runnerUp, third] = ranked.map(([name]) => items.indexOf(name))
  return {
    ...(winner !== undefined && { winner }),
    ...(runnerUp !== undefined && { runnerUp }),
    ...(third !== undefined && { third }),
  }
}

export interface ItemSort {
  /** "name", "score" or the name of a criterion; null leaves the items as they were written. */
  readonly sortBy: string | null
  readonly sortDirection: 'asc' | 'desc' | null
}

/** Numbers before texts: else 2, 10 and "1a" would go round in a circle. */
function compareValues(one: CriterionValue | undefined, other: CriterionValue | undefined): number {
  const [rank, otherRank] = [typeof one === 'string', typeof other === 'string'].map(Number) as [number, number]
  if (rank !== otherRank) return rank - otherRank
  if (rank === 0) return Number(one) - Number(other)
  return String(one).toLowerCase().localeCompare(String(other).toLowerCase())
}

export function sortItemIndices(
  { items, criteria }: ComparisonData,
  scores: ItemScores,
  { sortBy, sortDirection }: ItemSort,
): number[] {
  const indices = items.map((_, index) => index)
  if (!sortBy || !sortDirection) return indices
  const criterion = criteria.find(({ name }) => name === sortBy)
  const amounts = criterion?.type === 'cost' ? amountsIn(criterion) : []
  const valueAt = (index: number): CriterionValue | undefined => {
    const name = items[index] ?? ''
    if (sortBy === 'name') return name
    if (sortBy === 'score') return scores[name]
    const value = criterion?.values[index]
    return amounts[index] ?? value
  }
  const sign = sortDirection === 'asc' ? 1 : -1
  return indices.toSorted((one, other) => sign * compareValues(valueAt(one), valueAt(other)))
}

export function filterItemIndices(
  { items, criteria }: ComparisonData,
  order: readonly number[],
  searchText: string,
): readonly number[] {
  if (searchText === '') return order
  const wanted = foldAccents(searchText)
  const holds = (value: unknown) => foldAccents(String(value)).includes(wanted)
  return order.filter((index) => holds(items[index]) || criteria.some(({ values }) => holds(values[index])))
}

/** Up, then down, then as the items were written. */
export function nextSort({ sortBy, sortDirection }: ItemSort, pressed: string): ItemSort {
  if (sortBy !== pressed || !sortDirection) return { sortBy: pressed, sortDirection: 'asc' }
  return sortDirection === 'asc' ? { sortBy, sortDirection: 'desc' } : { sortBy: null, sortDirection: null }
}
