import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { createIdGiver, rowsOf, textsOf } from '../guide/values'
import { shownText } from '../shown-text'
import { matchesSearch, type SearchField } from './search-match'

export interface ResourceItem {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly url: string
  /** "other" where none was given. */
  readonly type: string
  readonly difficulty: string
  readonly duration: string
  /** Out of 5; 0 where there is none. */
  readonly rating: number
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

export function readResourceCollection(value: unknown): ResourceCollection | undefined {
  if (!isRecord(value) || !Array.isArray(value.categories)) return undefined
  const [categoryId, resourceId] = [createIdGiver(), createIdGiver()]
  return {
    title: shownText(value.title),
    description: shownText(value.description),
    categories: rowsOf(value.categories, 'name').map((category, place) => ({
      id: categoryId(category.id, `category-${place + 1}`),
      name: shownText(category.name),
      description: shownText(category.description),
      resources: rowsOf(category.resources, 'title').map((resource, resourcePlace) => ({
        id: resourceId(resource.id, `${place + 1}-${resourcePlace + 1}`),
        title: shownText(resource.title),
        description: shownText(resource.description),
        url: shownText(resource.url),
        type: shownText(resource.type).trim() || 'other',
        difficulty: shownText(resource.difficulty),
        duration: shownText(resource.duration),
        rating: isFiniteNumber(resource.rating) ? resource.rating : 0,
        tags: textsOf(resource.tags),
      })),
    })),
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
