import { describe, expect, test } from 'vitest'
import { readSavedView, type ViewDocument, viewCompareForm } from './view-document'

const VIEW: ViewDocument = {
  __kind: 'orvek-table-view',
  version: 1,
  query: {
    pageSize: 25,
    search: '',
    anyOf: '',
    columnFilters: { status: { kind: 'select', value: 'Open' } },
    sort: null,
  },
  columns: { order: ['name', 'status'], hidden: ['id', 'at'] },
}

const changed = (part: string, change: object) => ({ ...VIEW, [part]: { ...Reflect.get(VIEW, part), ...change } })

describe('a stored value', () => {
  test.for<[what: string, value: unknown]>([
    ['nothing', null],
    ['a later version', { ...VIEW, version: 2 }],
    ['another kind', { ...VIEW, __kind: 'view' }],
    ['a column twice', changed('columns', { order: ['name', 'name'] })],
    ['a width of 0', changed('columns', { widths: { name: 0 } })],
    ['half a row', changed('query', { pageSize: 2.5 })],
    ['one filter that is none', changed('query', { columnFilters: { a: { kind: 'date', preset: 'soon' } } })],
    [
      'a layer without a field',
      changed('query', { layeredFilters: [{ id: '1', field: '', operator: 'word', value: '' }] }),
    ],
    ['a sort without a direction', changed('query', { sort: { id: 'name' } })],
  ])('with %s is no view', ([, value]) => {
    expect(readSavedView(value)).toBeUndefined()
  })

  test('that is a view gives what a view holds, and no more', () => {
    const stored = JSON.parse(`{
      "__kind": "orvek-table-view", "version": 1, "more": 1,
      "query": { "pageSize": 0, "search": "a", "anyOf": "", "sort": { "id": "x", "direction": "asc", "more": 1 },
        "columnFilters": { "gone": null, "constructor": { "kind": "text", "value": "a", "more": 1 },
          "__proto__": { "kind": "boolean", "value": true } } },
      "columns": { "order": [], "hidden": [], "kept": [], "widths": { "__proto__": 80 } },
      "grouping": { "columnId": null, "collapsed": ["a"], "more": 1 },
      "style": { "version": 1, "more": 1 },
      "custom": { "drill": { "by": [] }, "constructor": 1 }
    }`)
    expect(JSON.stringify(readSavedView(stored), null, 1)).toMatchInlineSnapshot(`
      "{
       "__kind": "orvek-table-view",
       "version": 1,
       "grouping": {
        "columnId": null,
        "collapsed": [
         "a"
        ]
       },
       "custom": {
        "drill": {
         "by": []
        },
        "constructor": 1
       },
       "query": {
        "pageSize": 0,
        "search": "a",
        "anyOf": "",
        "columnFilters": {
         "constructor": {
          "kind": "text",
          "value": "a"
         },
         "__proto__": {
          "kind": "boolean",
          "value": true
         }
        },
        "sort": {
         "id": "x",
         "direction": "asc"
        }
       },
       "columns": {
        "order": [],
        "hidden": [],
        "widths": {
         "__proto__": 80
        }
       }
      }"
    `)
  })
})

test.for<[what: string, other: object, isSame: boolean]>([
  ['hidden columns in another order', changed('columns', { hidden: ['at', 'id'] }), true],
  [
    'defaults that are written out',
    changed('query', { searchMatchMode: 'contains', searchScope: 'all', layeredFilters: [] }),
    true,
  ],
  ['settings that say nothing', { ...VIEW, custom: { lane: '' }, style: { version: 1 } }, true],
  ['members in another order', Object.fromEntries(Object.entries(VIEW).reverse()), true],
  ['columns in another order', changed('columns', { order: ['status', 'name'] }), false],
  ['another filter', changed('query', { columnFilters: { status: { kind: 'select', value: 'Done' } } }), false],
  ['a setting of the host', { ...VIEW, custom: { lane: 0 } }, false],
])('views with %s are the same: %s', ([, other, isSame]) => {
  expect(viewCompareForm(other as ViewDocument) === viewCompareForm(VIEW)).toBe(isSame)
})
