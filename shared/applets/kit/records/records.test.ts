/*
 * These Vitest cases pin down how a record's raw values are shown as text, typed into inputs, and
 * turned into table columns that sort, filter, sum and edit. Each case builds small column
 * descriptions with the `column` helper and passes them, with plain row objects, to the functions
 * under test. The time zone and the display locale are shared by the whole run: they are set once
 * before the tests, and the one test that changes the locale puts it back when it finishes.
 */
import type { DataPortRow } from '@quendal/data/entity'
import { sortValueOf } from '@quendal/data-table/rules/columns/read-column'
import { columnMetric } from '@quendal/data-table/rules/sums/column-metric'
import { sortRows } from '@quendal/design-system/rows/sort-rows'
import { setDisplaySettings } from '@quendal/kit/format-time'
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import type { AppletColumn } from '../../contract'
import { archivedLine } from './archived'
import { inputKindOf } from './column-types'
import { shownMoment, storedMoment } from './moments'
import { tableColumnMaker } from './table-columns'
import { rowTitleOf, valueText } from './value-text'

// Expected texts such as '€12.50' and 'Mar 5, 2026' hold only under a fixed locale, so neither may
// depend on the machine that runs the tests.
beforeAll(() => {
  vi.stubEnv('TZ', 'America/New_York')
  setDisplaySettings({ locale: 'en-US' })
})

/**
 * `more` is spread last, so a case can override any default. The label equals the key unless
 * overridden.
 */
const column = (key: string, type: string, more: Partial<AppletColumn> = {}): AppletColumn => ({
  ...{ key, label: key, type, origin: 'custom', required: false, multi: false, readOnly: false },
  ...more,
})
const CHOICES = [
  { value: 'a', label: 'Open' },
  { value: 'b', label: 'Packed' },
]
const ada = { token: 'record', id: '1', label: 'Ada' }
const hidden = { token: 'record', id: '2', label: null }

// The select cases show the order of lookup: 'b' is a current choice, 'c' is found only among
// `formerChoices`, and 'gone' is in neither list, so its raw value is shown. A link whose label is
// null reads 'Untitled'.
test.for<[value: unknown, column: AppletColumn, text: string]>([
  [[ada, hidden], column('buyers', 'relation'), 'Ada, Untitled'],
  ['b', column('state', 'select', { choices: CHOICES }), 'Packed'],
  ['c', column('state', 'select', { choices: CHOICES, formerChoices: [{ value: 'c', label: 'Lost' }] }), 'Lost'],
  [['a', 'gone'], column('states', 'multi_select', { choices: CHOICES }), 'Open, gone'],
  [12.5, column('fee', 'currency', { format: { id: 'currency', options: { currency: 'EUR' } } }), '€12.50'],
  [false, column('paid', 'checkbox'), 'No'],
  [null, column('note', 'text'), ''],
  [{ width: 3 }, column('size', 'json'), '{"width":3}'],
])('%j reads as its column says', ([value, at, text]) => {
  expect(valueText(value, at)).toBe(text)
})

test('a row without a title column has no title, whatever its members are called', () => {
  expect(rowTitleOf({ name: 'Tea' }, undefined)).toBe('Untitled')
  // Every plain object inherits `constructor`, so a bare `row[key]` lookup would find a function
  // here; the row holds no such value of its own, and the title must stay 'Untitled'.
  expect(rowTitleOf({ name: 'Tea' }, column('constructor', 'text'))).toBe('Untitled')
})

// The type alone doesn't settle the kind: two `datetime` columns differ only by their format id,
// and `multi` goes with the plural kinds.
test.for<[column: AppletColumn, kind: string]>([
  [column('buyer', 'relation'), 'link'],
  [column('buyers', 'member', { multi: true }), 'links'],
  [column('due', 'datetime', { format: { id: 'date' } }), 'date'],
  [column('sent', 'datetime', { format: { id: 'datetime' } }), 'datetime'],
  [column('state', 'status', { choices: CHOICES }), 'choice'],
  [column('tags', 'multi_select', { multi: true, choices: CHOICES }), 'choices'],
  [column('fee', 'money'), 'number'],
  [column('paid', 'boolean'), 'boolean'],
  [column('note', 'rich_text'), 'long_text'],
  [column('mail', 'email'), 'text'],
])('$0.key is typed in as $1', ([at, kind]) => {
  expect(inputKindOf(at)).toBe(kind)
})

test('a moment is typed as the clock on the wall shows it, and a day stays a day', () => {
  const zone = 'America/New_York'
  // New York is five hours behind UTC on this date, so 01:30 on the 5th shows as 20:30 on the 4th,
  // and storing adds the five hours back.
  expect(shownMoment('2026-03-05T01:30:00Z', zone)).toBe('2026-03-04T20:30')
  expect(storedMoment('2026-03-04T20:30', zone)).toBe('2026-03-05T01:30:00.000Z')
  // A bare day has no time to shift. Read as UTC midnight, it would slip to the 4th in New York.
  expect([shownMoment('2026-03-05', zone), storedMoment('2026-03-05', zone)]).toEqual(['2026-03-05', '2026-03-05'])
  expect([shownMoment(null, zone), storedMoment(null, zone)]).toEqual([null, null])
})

test('the table compares numbers as numbers, and finds a row by each of its links', () => {
  const rows = [
    { fee: 9, buyers: [ada, hidden], state: 'b' },
    { fee: 10, buyers: [], state: 'a' },
  ]
  const columns = [
    column('fee', 'currency'),
    column('buyers', 'relation'),
    column('state', 'select', { choices: CHOICES }),
  ]
  // A spec is a bare key or an object with overrides. 'x' matches no column, yet still yields one
  // labelled with its own field name.
  const specs = [
    'fee',
    { field: 'buyers', label: 'Bought by', sortable: false },
    'state',
    { field: 'x', filter: false },
  ] as const
  const [fee, buyers, state, unknown] = tableColumnMaker()(specs, columns, rows)
  // Compared as text, '10' would come before '9'.
  expect(rows.map((row) => fee?.accessorFn?.(row))).toEqual([9, 10])
  expect(buyers).toMatchObject({ header: 'Bought by', filter: 'select', sortable: false })
  expect(rows.map((row) => buyers?.filterValue?.(row))).toEqual([['Ada', 'Untitled'], []])
  // The accessor and the filter option both use the label 'Packed' rather than the stored 'b', so
  // a picked filter matches the row.
  expect([state?.accessorFn?.(rows[0] as never), state?.filterOptions?.[1]]).toEqual([
    'Packed',
    { value: 'Packed', label: 'Packed' },
  ])
  expect(unknown).toMatchObject({ id: 'x', label: 'x', filter: false })
})

test('a sum of worked-out amounts is that of the numbers, however the computer writes them', () => {
  setDisplaySettings({ locale: 'de-DE' })
  // Registered before any assertion, so the locale is restored even when one fails; later tests
  // expect English dates.
  onTestFinished(() => setDisplaySettings({ locale: 'en-US' }))
  const rows = [{ worth: 1280 }, { worth: 2500.5 }]
  for (const [type, format] of [
    ['count', { id: 'number' }],
    ['formula', { id: 'currency', options: { currency: 'EUR' } }],
  ] as const) {
    const columns = [column('worth', type, { format, readOnly: true })]
    const [worth] = tableColumnMaker()([{ field: 'worth', total: 'sum' }], columns, rows)
    // The sum must come from the raw numbers: German writes 1280 as 1.280, which JavaScript would
    // parse as 1.28.
    expect(worth?.kpi && columnMetric(worth.kpi, worth, rows).value).toBe(3780.5)
    expect(rows.map((row) => worth?.cell?.(row, 0))).toEqual(rows.map((row) => valueText(row.worth, columns[0])))
  }
})

test('rows are sorted by when they were made, and not by the names of months', () => {
  // The rows run from newest to oldest, so ascending order is their exact reverse. Sorted by month
  // name, April would come first, then August, then March.
  const rows = ['2026-04-01T09:00:00Z', '2026-03-05T09:00:00Z', '2025-08-01T09:00:00Z'].map((made) => ({ made }))
  const columns = [column('made', 'created_time', { format: { id: 'datetime' }, readOnly: true })]
  const [made] = tableColumnMaker()(['made'], columns, rows)
  const sorted = made && sortRows(rows, (row) => sortValueOf(row, made), 'asc')
  expect(sorted).toEqual(rows.toReversed())
})

test('a choice that nobody can choose any more names its rows, and is offered in no others', () => {
  const formerChoices = [{ value: 'c', label: 'Lost' }]
  const columns = [column('state', 'select', { choices: CHOICES, formerChoices })]
  const [state] = tableColumnMaker()(['state'], columns, [], { isEditable: true })
  expect(state?.editOptions).toContain(formerChoices[0])
  // `editOptions` keeps the former choice so that it can be named, while `editOptionsFor` adds it
  // only for the row already holding 'c'.
  expect(['a', 'c'].map((held) => state?.editOptionsFor?.({ state: held }))).toEqual([
    CHOICES,
    [...CHOICES, ...formerChoices],
  ])
})

// The name is trimmed. A date that can't be parsed and a blank name each drop out of the line,
// leaving just 'Archived'.
test.for([
  [{ _archived_at: '2026-03-05T12:00:00Z', _archived_by_name: ' Ada ' }, 'Archived Mar 5, 2026 by Ada'],
  [{ _archived_at: 'once', _archived_by_name: ' ' }, 'Archived'],
])('%j is told in a line', ([row, line]) => {
  expect(archivedLine(row as unknown as DataPortRow)).toBe(line)
})
