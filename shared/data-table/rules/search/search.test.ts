/*
 * Runs the search over small tables and compares what is found, in order, with what each case
 * expects. Most searches go both without and with a fresh index, because the two read rows along
 * different paths that have to agree. Around them stand tests of the parts that feed or accompany
 * a search: the roles behind ranks and scopes, the note on how much was searched, and the keys of
 * filters. Formats, zone and clock are shared state, so the tests that set them put them back at
 * their end.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'
import { setComputerFormats, setDisplaySettings } from '@quendal/kit/format-time'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type CoverageInput, coverageNote } from './coverage-note'
import { fieldRole } from './field-role'
import { columnFilterKey } from './filter-key'
import { type RankedSearchOptions, rankedSearch } from './ranked-search'
import { searchScopes } from './search-fields'
import { createSearchIndex, type SearchIndex } from './search-index'

// Keys are brought to lower case with underscores first: "customerName" becomes "customer_name"
// and "job title" becomes "job_title", and both are then names by their endings.
test.for([
  ['customerName', 'name'],
  ['parent_id', 'id'],
  ['UUID', 'id'],
  ['Notes', 'description'],
  ['job title', 'name'],
  ['total', 'other'],
  ['constructor', 'other'],
] as const)('%s is a field of the role %s', ([key, role]) => expect(fieldRole(key)).toBe(role))

interface Item {
  readonly id: string
  readonly name?: string
  readonly summary?: string
  readonly colour?: string
  readonly amount?: number
}
const ITEMS: Item[] = [
  { id: '1', colour: 'red car' },
  { id: '2', summary: 'a car in Red' },
  { id: '3', name: 'Redwood' },
  { id: '4', name: 'red' },
  { id: '5', name: 'car', colour: 'Red' },
  { id: '6', colour: 'redcar', amount: 12_345 },
  { id: '7f3a9c1e5b2d4a6f8091', name: 'x' },
  { id: 'order-ab-7f3a9c1e5b2d4a6f8092' },
  { id: '9', name: 'Café Émile', amount: 1379.5 },
]
/**
 * `id` and `summary` have no column here. They are still searched, as members of the rows whose
 * keys have the roles of an id and a description.
 */
const COLUMNS: TableColumn<Item>[] = ['name', 'colour', 'amount'].map((accessorKey) => ({ accessorKey }))

const WHOLE: RankedSearchOptions<Item> = { matchMode: 'whole_words' }

// The first case shows the ranks: 4 is named exactly "red", 3 has it within its name, 2 in its
// description, and 1, 5 and 6 in a colour, where they keep the order of the rows. "1.379,50 €"
// finds 9 only after being rewritten twice, to "1,379.50" and then to "1,379.5", as a column
// without a format shows it.
test.for<[string, RankedSearchOptions<Item>, string]>([
  ['red', {}, '4 3 2 1 5 6'],
  [' RED car ', WHOLE, '2 1 5'],
  ['12,345', {}, '6'],
  ["12'345", {}, '6'],
  ['1 379,5', {}, '9'],
  ['1379,5', {}, '9'],
  ['1.379,50 €', {}, '9'],
  ['EUR 1.379,5', {}, '9'],
  ['-1.379,50', {}, '9'],
  ['13,79', {}, ''],
  ['3a9c1e5b', {}, ''],
  ['7f3a9c', {}, '7f3a9c1e5b2d4a6f8091'],
  ['emile', {}, '9'],
  ['cafe émile', WHOLE, '9'],
  ['ab', {}, 'order-ab-7f3a9c1e5b2d4a6f8092'],
  ['red', { scope: 'description' }, '2'],
  ['red', { scope: 'look', scopes: [{ id: 'look', label: 'Look', fields: ['colour'] }] }, '1 5 6'],
  ['told car', { ...WHOLE, extraText: ({ id }) => (id === '5' ? 'told' : null) }, '5'],
  ['', {}, ITEMS.map(({ id }) => id).join(' ')],
])('the search "%s" %j finds %s', ([query, options, ids]) => {
  const found = (more: RankedSearchOptions<Item>) =>
    rankedSearch(ITEMS, COLUMNS, query, { ...options, ...more })
      .map(({ id }) => id)
      .join(' ')
  expect(found({})).toBe(ids)
  // With an index, rows are matched by their joined texts; without one, a plain "contains" search
  // tests field by field. Both have to give the same ids in the same order.
  expect(found({ index: createSearchIndex() })).toBe(ids)
})

/**
 * "evening" is still 30 December in UTC but 0:30 on the 31st in Berlin, so it tells whether days
 * are taken in the display zone.
 */
const VISITS = [
  { id: 'day', on: '2026-12-30' },
  { id: 'evening', on: '2026-12-30T23:30:00.000Z' },
  { id: 'next', on: '2026-12-31' },
  { id: 'note', on: 'moved from 30.12.2026' },
  { id: 'short', on: 'see 30.12.' },
  { id: 'order', on: '301226' },
]

// The format decides which number is the day. "30.12.2026" finds "day" by its date and "note" by
// its letters, while "30.12." finds only the texts that hold it.
test.for([
  ['30.12.2026', 'de-DE', 'day note'],
  ['30.12.', 'de-DE', 'note short'],
  ['30/12/2026', 'en-GB', 'day'],
  ['12/30/2026', 'en-US', 'day'],
  ['30 Dec 2026', 'en-US', 'day'],
  ['Dec 31, 2026', 'de-DE', 'evening next'],
  ['31.12.2026 0:30', 'de-DE', ''],
  ['301226', 'de-DE', 'order'],
] as const)('whoever searches "%s" with the formats of %s finds %s', ([query, days, ids], { onTestFinished }) => {
  // Formats and zone outlive a single case, so without this they would carry over into the tests
  // that follow.
  onTestFinished(() => {
    setComputerFormats({})
    setDisplaySettings({ zone: null })
  })
  setComputerFormats({ days })
  setDisplaySettings({ zone: 'Europe/Berlin' })
  const columns: TableColumn<(typeof VISITS)[number]>[] = [{ accessorKey: 'on' }]
  const found = (index?: SearchIndex) => rankedSearch(VISITS, columns, query, { index }).map(({ id }) => id)
  expect([found().join(' '), found(createSearchIndex()).join(' ')]).toEqual([ids, ids])
})

test('the next letter reads no row again, and a changed row is read alone', () => {
  const index = createSearchIndex()
  // Copies, because a row is changed in place below and ITEMS serves other tests.
  const rows = ITEMS.map((item) => ({ ...item }))
  rankedSearch(rows, COLUMNS, 'r', { index })
  expect(index.builds).toBe(rows.length)
  // Hosts make their columns anew at each draw.
  rankedSearch(rows, [...COLUMNS.map((column) => ({ ...column }))], 're', { index })
  // The index compares the ids and settings of columns, not the column objects, so equal copies
  // don't make it forget its rows.
  expect(index.builds).toBe(rows.length)
  // The row stays the same object, so the index can notice the change only by comparing the values
  // it has read.
  Object.assign(rows[0] ?? {}, { colour: 'blue' })
  expect(rankedSearch(rows, COLUMNS, 'blue', { index })).toEqual([rows[0]])
  expect(index.builds).toBe(rows.length + 1)
})

test('scopes are offered where there is something to find', () => {
  const labels = (...given: Parameters<typeof searchScopes>) => searchScopes(...given).map(({ label }) => label)
  // `body` has the role "other", for which there is no scope, so only `title` adds one.
  expect(labels([{ title: 'x', body: 'y' }], [])).toEqual(['All', 'Name'])
  const hostScopes = [
    { id: 'look', label: 'Look', fields: ['colour'] },
    { id: 'none', label: 'None', fields: [] },
    { id: 'all', label: 'Everything', fields: ['colour'] },
  ]
  // The given role overrides the one read from the key, which makes `colour` an id. Of the host's
  // scopes, "none" drops out for having no fields and "all" because its id is taken.
  expect(labels([], [{ accessorKey: 'colour' }], { colour: 'id' }, hostScopes)).toEqual(['All', 'ID', 'Look'])
})

// Each case gives the input, the scope with its count, the notice and the badge. A total of -1
// counts as unknown.
test.for<[CoverageInput, string, string, string]>([
  [{ loaded: 50, total: 50 }, 'all 50', '', ''],
  [{ loaded: 25, matched: 80, answeredBy: 'source' }, 'all 80', '', ''],
  [
    { loaded: 500, cap: 500, total: 9000 },
    'capped 500',
    'This filter searched the first 500 rows only. 9,000 rows in this table; the rest were not looked at.',
    'Partial',
  ],
  [
    { loaded: 1, cap: 1, noun: 'order' },
    'capped 1',
    'This filter searched the first 1 order only. Anything past that was not looked at.',
    'Partial',
  ],
  [
    { loaded: 50, total: 2500 },
    'loaded 50',
    'Filtering the 50 rows loaded so far, not all 2,500 rows in this table.',
    'Partial',
  ],
  [
    { loaded: 50, total: 2500, answeredBy: 'source' },
    'all 50',
    'Showing the 50 rows loaded so far out of 2,500 rows in this table.',
    'Partial',
  ],
  [
    { loaded: 50, total: -1, noun: 'company' },
    'loaded 50',
    'Showing the 50 companies loaded so far. The total number of companies in this table is not known.',
    'Total unknown',
  ],
])('coverage of %j', ([input, counted, notice, badge]) => {
  const note = coverageNote(input)
  expect([`${note.scope} ${note.count.value}`, note.notice, note.badge]).toEqual([counted, notice, badge])
  // An empty notice and complete coverage have to go together: there is a notice exactly when
  // something may be left out.
  expect(note.complete).toBe(notice === '')
})

// The first pair differs in the order of its values and in a `negated` that is left out, the
// second in the order of its keys and in the offset: 02:00 at +02:00 is 00:00 UTC.
test.for<[ColumnFilter, ColumnFilter]>([
  [
    { kind: 'select', value: '', values: ['b', 'a'] },
    { kind: 'select', value: '', values: ['a', 'b'], negated: false },
  ],
  [
    { kind: 'date', since: '2026-01-01T02:00:00+02:00' },
    { since: '2026-01-01T00:00:00Z', kind: 'date' },
  ],
])('%j asks the same as %j', ([one, other]) => expect(columnFilterKey(one)).toBe(columnFilterKey(other)))

test('numbers and dates are found by what the column shows, in a search for words too', () => {
  const columns: TableColumn<{ total: number; due: string }>[] = [
    { accessorKey: 'total', format: { id: 'currency' } },
    { accessorKey: 'due', format: { id: 'date' } },
  ]
  const rows = [
    { total: 1200, due: '2026-03-05' },
    { total: 5, due: '2026-11-20' },
  ]
  const found = (query: string) => rankedSearch(rows, columns, query).map(({ total }) => total)
  // "march cat" finds nothing, as no sample month holds "cat" and the dates are therefore not even
  // formatted. "$" has no letters to rule a column out, so both amounts are formatted and found.
  expect(['nov', 'mar 5', '$1,200', 'march cat', '$'].map(found)).toEqual([[5], [1200], [1200], [], [1200, 5]])
})

test('after a flight, times are found by what the column shows now', () => {
  // Only the date is faked; real timers go on working.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllEnvs()
  })
  const columns: TableColumn<{ at: string }>[] = [{ accessorKey: 'at', format: { id: 'datetime' } }]
  const rows = [{ at: '2027-01-01T16:51:00Z' }]
  const isFoundIn = (zone: string) => {
    vi.stubEnv('TZ', zone)
    vi.advanceTimersByTime(1000)
    return rankedSearch(rows, columns, '5:51 am').length > 0
  }
  // 16:51 UTC is 5:51 pm in Madrid but 5:51 am of the next day in Auckland, so the same row is
  // found only after the zone has changed.
  expect(['Europe/Madrid', 'Pacific/Auckland'].map(isFoundIn)).toEqual([false, true])
})
