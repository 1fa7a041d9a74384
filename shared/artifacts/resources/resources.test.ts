import { expect, test } from 'vitest'
import { distinctValues, readResourceCollection, shownCategories } from './resources-data'
import { type SearchField, scoreSearchMatch } from './search-match'

const collection = readResourceCollection({
  title: 'Sailing',
  categories: [
    {
      name: 'Begin',
      resources: [
        { id: 'res-1', title: 'Knots', description: 'Eight of them', type: ' Video ', difficulty: 'beginner' },
        { id: 'res-1', title: 'Tides', tags: ['moon', 'harbour'], difficulty: 'advanced' },
      ],
    },
    { name: 'Go on', resources: ['Night sailing'] },
    { name: 'Empty' },
  ],
})
if (!collection) throw new Error('It could not be read.')
const resources = collection.categories.flatMap((category) => category.resources)

test('resources have their words under whichever names', () => {
  const { categories } = readResourceCollection({
    sections: [
      { category: 'Books', items: [{ name: 'Mole', link: 'https://a.example', author: 'Hale', level: 'easy' }] },
    ],
  }) ?? { categories: [] }
  expect(categories).toMatchObject([
    {
      name: 'Books',
      resources: [{ title: 'Mole', url: 'https://a.example', description: 'Author: Hale', difficulty: 'easy' }],
    },
  ])
  expect(readResourceCollection({ links: ['Almanac'] })?.categories).toMatchObject([
    { resources: [{ title: 'Almanac' }] },
  ])
})

test.for([
  [4, { rating: 4 }],
  [4.5, { rating: 4.5, ratingText: '4.5' }],
  ['4.8/5', { rating: 4.8, ratingText: '4.8/5' }],
  ['8 von 10', { rating: 4, ratingText: '8 von 10' }],
  ['very good', { rating: 0, ratingText: 'very good' }],
  [undefined, { rating: 0 }],
] as const)('the rating %j is %j', ([rating, expected]) => {
  const read = readResourceCollection({ links: [{ title: 'Almanac', rating }] })?.categories[0]?.resources[0]
  expect({ rating: read?.rating, ratingText: read?.ratingText }).toEqual({ ratingText: undefined, ...expected })
})

const shown = (filter: object) =>
  shownCategories(collection, { searchText: '', type: 'all', level: 'all', ...filter }).flatMap((category) =>
    category.resources.map(({ title }) => title),
  )

test.for([
  [{}, ['Knots', 'Tides', 'Night sailing']],
  [{ searchText: '  ' }, ['Knots', 'Tides', 'Night sailing']],
  [{ searchText: 'EIGHT' }, ['Knots']],
  [{ searchText: 'moo' }, ['Tides']],
  [{ searchText: 'res' }, ['Knots', 'Tides']],
  [{ searchText: 're' }, []],
  [{ type: 'Video' }, ['Knots']],
  [{ type: 'other', level: 'advanced' }, ['Tides']],
] as const)('%j lets through %j', ([filter, titles]) => {
  expect(shown(filter)).toEqual(titles)
})

test('each resource has an id of its own, and the choices come as they stand', () => {
  expect(resources.map(({ id }) => id)).toEqual(['res-1', 'res-1 (2)', '2-1'])
  expect([distinctValues(resources, 'type'), distinctValues(resources, 'difficulty')]).toEqual([
    ['Video', 'other'],
    ['beginner', 'advanced'],
  ])
  expect(readResourceCollection({ title: 'Sailing' })).toBeUndefined()
})

const SAIL = { a: 'Sail', id: 'sails' }

test('an exact title beats a beginning, an earlier field a later one, and own points count', () => {
  const score = (query: string, ...fields: SearchField<{ a: string }>[]) => scoreSearchMatch(SAIL, query, fields)
  const get = ({ a }: { a: string }) => a
  expect(score('sail', { get, weight: 'title' })).toBe(10_000 + 1 + 75)
  expect(score('sa', { get }, { get, weight: 'custom', includes: 9, startsWith: 7 })).toBe(600 + 2 + 7 + 1)
  expect(score('sa', { get, exact: 5 })).toBe(0)
  expect(score(' ', { get })).toBe(0)
})
