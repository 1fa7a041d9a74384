import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { createIdGiver, rowsOf, textsOf } from '../guide/values'
import { matchesSearch, type SearchField } from './search-match'

export interface ResourceItem {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly url: string
  /** `OTHER_TYPE` where none was given. */
  readonly type: string
  readonly difficulty: string
  readonly duration: string
  /** Out of 5; 0 where there is none. */
  readonly rating: number
  /** The rating as it was written, where stars alone say less. */
  readonly ratingText?: string
  readonly tags: readonly string[]
}

interface ResourceCategory {
  readonly id: string
  readonly name: string
  readonly description: string
  readonly resources: readonly ResourceItem[]
}

export interface ResourceCollection {
  readonly title: string
  readonly description: string
  readonly categories: readonly ResourceCategory[]
}

const COLLECTION_NAMES = {
  title: ['name', 'topic'],
  description: ['summary'],
  categories: ['sections', 'groups', 'topics'],
  resources: ['items', 'links'],
}
const CATEGORY_NAMES = {
  name: ['title', 'category', 'topic', 'section'],
  description: ['summary'],
  resources: ['items', 'links', 'entries', 'list'],
}
const RESOURCE_NAMES = {
  title: ['name', 'label', 'resource'],
  description: ['summary', 'details', 'text'],
  url: ['link', 'href', 'website'],
  type: ['format', 'kind'],
  difficulty: ['level'],
  duration: ['time', 'length'],
  rating: ['stars'],
  tags: ['keywords'],
}

/** "4.8", "4,8 von 5", "8/10" */
const RATING = /^(\d+(?:[.,]\d+)?)(?:\s*(?:\/|\p{L}+(?: \p{L}+)?)\s*(\d+))?(?!\d)/u
const MOST_STARS = 5

const OTHER_TYPE = 'other'

function ratingOf(written: unknown): Pick<ResourceItem, 'rating' | 'ratingText'> {
  if (isFiniteNumber(written)) {
    return { rating: written, ...(!Number.isInteger(written) && { ratingText: String(written) }) }
  }
  const ratingText = valueInWords(written)
  const [, value = '', most = MOST_STARS] = RATING.exec(ratingText) ?? []
  const rating = (Number(value.replace(',', '.')) / Number(most)) * MOST_STARS
  return { rating: Number.isFinite(rating) ? Math.min(MOST_STARS, rating) : 0, ...(ratingText && { ratingText }) }
}

export function readResourceCollection(value: unknown): ResourceCollection | undefined {
  if (!isRecord(value)) return undefined
  const { fields: collection, rest: more } = readFields(value, COLLECTION_NAMES)
  const { resources: loose, categories = loose && [{ name: 'Resources', resources: loose }] } = collection
  if (!Array.isArray(categories)) return undefined
  const [categoryId, resourceId] = [createIdGiver(), createIdGiver()]

  const readResource = (resource: Fields, place: string): ResourceItem => {
    const { fields, rest } = readFields(resource, RESOURCE_NAMES)
    return {
      id: resourceId(resource.id, place),
      title: valueInWords(fields.title),
      description: withRestInLine(valueInWords(fields.description), rest),
      url: valueInWords(fields.url),
      type: valueInWords(fields.type).trim() || OTHER_TYPE,
      difficulty: valueInWords(fields.difficulty),
      duration: valueInWords(fields.duration),
      ...ratingOf(fields.rating),
      tags: textsOf(fields.tags),
    }
  }
  return {
    title: valueInWords(collection.title),
    description: withRestInLine(valueInWords(collection.description), more),
    categories: rowsOf(categories, 'name').map((category, place) => {
      const { fields, rest } = readFields(category, CATEGORY_NAMES)
      return {
        id: categoryId(category.id, `category-${place + 1}`),
        name: valueInWords(fields.name),
        description: withRestInLine(valueInWords(fields.description), rest),
        resources: rowsOf(fields.resources, 'title').map((resource, resourcePlace) =>
          readResource(resource, `${place + 1}-${resourcePlace + 1}`),
        ),
      }
    }),
  }
}

const SEARCHED: readonly SearchField<ResourceItem>[] = [
  { get: ({ title }) => title, weight: 'title' },
  { get: ({ description }) => description, weight: 'body' },
  { get: ({ tags }) => tags, weight: 'tag' },
]

interface ResourceFilter {
  readonly searchText: string
  /** "all", or a type. */
  readonly type: string
  /** "all", or a difficulty. */
  readonly level: string
}

/** The categories with a resource that the filter lets through, each with those resources. */
export function shownCategories({ categories }: ResourceCollection, { searchText, type, level }: ResourceFilter) {
  const isShown = (resource: ResourceItem) =>
    (searchText.trim() === '' || matchesSearch(resource, searchText, SEARCHED)) &&
    (type === 'all' || resource.type === type) &&
    (level === 'all' || resource.difficulty === level)
  return categories
    .map((category) => ({ category, resources: category.resources.filter(isShown) }))
    .filter(({ resources }) => resources.length > 0)
}

/** What a field of the resources says, each once, in the order in which it comes. */
export const distinctValues = (resources: readonly ResourceItem[], field: 'type' | 'difficulty'): string[] => [
  ...new Set(resources.map((resource) => resource[field]).filter(Boolean)),
]
