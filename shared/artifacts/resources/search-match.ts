// How well a thing fits a search.
import { foldAccents } from '@quendal/kit/fold-accents'

/** The points for a field that equals the search, for one that begins with it, and for one that contains it. */
const SEARCH_MATCH_WEIGHTS = {
  title: [10_000, 5000, 2000],
  subtitle: [2000, 1000, 500],
  body: [1000, 600, 400],
  tag: [500, 400, 300],
  meta: [200, 150, 100],
  id: [100, 75, 50],
} as const satisfies Readonly<Record<string, Points>>

type Points = readonly [exact: number, startsWith: number, includes: number]

export interface SearchField<Item> {
  /** Answers a text or a list of texts. */
  get(item: Item): unknown
  /** "body" where it is left out. */
  readonly weight?: keyof typeof SEARCH_MATCH_WEIGHTS | 'custom'
  /** The points of a custom field. */
  readonly exact?: number
  readonly startsWith?: number
  readonly includes?: number
}

const LEAST_ID_QUERY = 3

function pointsOf({ weight = 'body', exact, startsWith = 0, includes = 0 }: SearchField<never>): Points {
  return weight === 'custom' || exact !== undefined ? [exact ?? 0, startsWith, includes] : SEARCH_MATCH_WEIGHTS[weight]
}

function scoreText(value: unknown, query: string, [exact, startsWith, includes]: Points): number {
  if (typeof value !== 'string') return 0
  const text = foldAccents(value)
  if (text === query) return exact
  if (text.startsWith(query)) return startsWith
  return text.includes(query) ? includes : 0
}

/** 0 when nothing of the item fits. */
export function scoreSearchMatch<Item extends object>(
  item: Item,
  query: string,
  fields: readonly SearchField<Item>[],
): number {
  const wanted = foldAccents(query).trim()
  if (wanted === '') return 0
  const scores = fields.map((field, place) => {
    const value = field.get(item)
    const points = pointsOf(field)
    const score = Math.max(0, ...[value].flat().map((text) => scoreText(text, wanted, points)))
    // Of two fields that fit alike, the first one counts more.
    return score > 0 ? score + fields.length - place : 0
  })
  const searchesId = wanted.length >= LEAST_ID_QUERY && !fields.some(({ weight }) => weight === 'id')
  const idScore = searchesId && 'id' in item ? scoreText(item.id, wanted, SEARCH_MATCH_WEIGHTS.id) : 0
  return scores.reduce((sum, score) => sum + score, idScore)
}

export const matchesSearch = <Item extends object>(...search: Parameters<typeof scoreSearchMatch<Item>>): boolean =>
  scoreSearchMatch(...search) > 0
