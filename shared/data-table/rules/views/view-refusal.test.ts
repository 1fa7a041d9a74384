import { expect, test } from 'vitest'
import type { ViewDocument } from './view-document'
import { hiddenInView, viewRefusal } from './view-refusal'

const VIEW: ViewDocument = {
  __kind: 'orvek-table-view',
  version: 1,
  query: { pageSize: 25, search: '', anyOf: '', columnFilters: {}, sort: null },
  columns: { order: ['name', 'size'], hidden: ['size'] },
}
const layer = { id: '1', operator: 'contains', value: 'a' } as const
const queried = (query: Partial<ViewDocument['query']>) => ({ ...VIEW, query: { ...VIEW.query, ...query } })

test.for<[what: string, view: ViewDocument, refusal: RegExp | undefined]>([
  ['known columns', VIEW, undefined],
  ['a scope of the search', queried({ searchScope: 'id' }), undefined],
  ['another scope', queried({ searchScope: 'gone' }), /^This saved view uses a search field that is no longer avail/],
  ['all fields', queried({ searchScope: 'all' }), undefined],
  [
    'columns that are gone, one of them twice',
    {
      ...queried({
        columnFilters: { b: { kind: 'text', value: '' } },
        sort: { id: 'c', direction: 'asc' },
        layeredFilters: [{ ...layer, field: 'f' }],
      }),
      columns: { order: ['name', 'b'], hidden: ['a'] },
      grouping: { columnId: 'd', thenColumnIds: ['e', 'name'], collapsed: [] },
    },
    /unavailable columns: b, a, c, d, e, f\. The current table was left unchanged\.$/,
  ],
  ['no group', { ...VIEW, grouping: { columnId: null, collapsed: [] } }, undefined],
])('a view with %s', ([, view, refusal]) => {
  const table = { hasColumn: (id: string) => ['name', 'size'].includes(id), hasScope: (id: string) => id === 'id' }
  const told = viewRefusal(view, table)
  if (refusal) expect(told).toMatch(refusal)
  else expect(told).toBeUndefined()
})

test('columns that are newer than the view begin as they say', () => {
  const defaults = { order: ['name', 'size', 'new', 'secret'], hidden: new Set(['name', 'secret']) }
  expect([...hiddenInView(VIEW.columns, defaults)]).toEqual(['size', 'secret'])
})
