/*
 * Pins down how stored values, rows and settings become the words of a portal, from a single value
 * up to headlines, lines, details, search and sign-in ways. Most cases are tables of an input and
 * the exact text expected, and they call the functions directly, with no database or page. The
 * `field` helper builds the fields for them, so a case states only what differs from a plain text
 * field. The expected dates depend on the zone given in the case.
 */
import { describe, expect, test } from 'vitest'
import { cleanTableName, singularOf } from '../../site-model/table-names'
import { appointmentTables } from './appointment-tables'
import { detailRows, isHidden } from './details'
import { recordHeadline } from './headline'
import { signInWays } from './portal-heading'
import { currencyLabelled, labelledValue, recordLine, stageLabel } from './record-line'
import { matchesSearch, searchWords } from './search'
import type { ShownField } from './shown-field'
import { valueText } from './value-text'

const ID = '0b0c1d6e-3f0e-4b8a-9d64-0a5e2b9c41f7'
/**
 * Chosen so that the zone changes the day: 03:30 UTC on March 5 is 22:30 on March 4 in New York,
 * five hours behind.
 */
const MOMENT = '2025-03-05T03:30:00Z'

/**
 * The label repeats the key unless a case overrides it, which matters wherever words are matched
 * against both.
 */
const field = (key: string, more: Partial<ShownField> = {}): ShownField => ({
  key,
  label: key,
  type: 'text',
  editable: false,
  format: null,
  zone: null,
  ...more,
})

const inNewYork = { type: 'timestamptz', zone: 'America/New_York' }

// Each row holds a name, a value, what differs in the field, and the text. A format of 'date'
// bypasses the step that applies the zone, so the same moment reads March 5 there and March 4 as a
// full moment. In the list, null, the object and the empty string each give no text and are
// dropped before joining, which leaves "a, 2".
test.for<[string, unknown, Partial<ShownField>, string]>([
  ['an id', ID, { format: { id: 'text' } }, ''],
  ['ids', [ID, ID.toUpperCase()], { type: 'relation' }, ''],
  ['no ids', [], { type: 'relation' }, ''],
  ['a linked record', { id: ID, value: ID }, { format: { id: 'currency' } }, ''],
  ['a moment in the zone of the organization', MOMENT, inNewYork, 'Mar 4, 2025, 10:30 PM EST'],
  ['the same as a day', MOMENT, { ...inNewYork, format: { id: 'date' } }, 'Mar 5, 2025'],
  ['a moment in an unknown zone', MOMENT, { ...inNewYork, zone: 'Mars/Base' }, 'Mar 5, 2025, 3:30 AM'],
  ['a day', '2025-03-05', { type: 'date', zone: 'Pacific/Auckland' }, 'Mar 5, 2025'],
  ['a day in a field of moments', '2025-03-05', { format: { id: 'datetime' }, zone: 'Asia/Tokyo' }, 'Mar 5, 2025'],
  ['a day in a column of moments', '2025-03-05', inNewYork, 'Mar 5, 2025'],
  ['words in a field of dates', 'soon', { type: 'date' }, 'soon'],
  ['a number', 12345.5, {}, '12,345.5'],
  ['a list', ['a', null, 2, { x: 1 }, ''], {}, 'a, 2'],
  ['a truth value', false, {}, 'false'],
  ['nothing', null, { format: { id: 'number' } }, ''],
])('the text of %s', ([, value, more, text]) => {
  expect(valueText(value, field('a', more))).toBe(text)
})

describe('the headline', () => {
  // The only field is a relation, which never gives a headline, so each case falls through to the
  // table's name and the day of creation. That field still matters, because the zone is taken from
  // the first field.
  const created = (more: object, zone: string | null = null) =>
    recordHeadline({ ...more }, [field('to', { type: 'relation', zone })], { tableName: ' Open Invoices ' })

  // '2025-99-99' has the shape of a day but is no real one, so the headline ends at the table's
  // name. 'Ada' stays out because `to` is a relation.
  test.for<[string, object, string | null, string]>([
    ['in UTC', { _created_at: MOMENT }, null, 'Open Invoice · Mar 5, 2025'],
    ['in the zone of the organization', { created_at: MOMENT }, 'America/New_York', 'Open Invoice · Mar 4, 2025'],
    ['in an unknown zone', { created_at: MOMENT }, 'Mars/Base', 'Open Invoice · Mar 5, 2025'],
    ['of a plain day', { created_at: '2025-03-05' }, 'Pacific/Auckland', 'Open Invoice · Mar 5, 2025'],
    ['that is no date', { created_at: '2025-99-99', to: 'Ada' }, null, 'Open Invoice'],
  ])('is the table’s with the day of its creation %s', ([, document, zone, text]) => {
    expect(created(document, zone)).toEqual({ key: null, text })
  })

  test('is the first value but the skipped one, else a file’s name', () => {
    const fields = [field('stage'), field('name'), field('note')]
    const options = { skip: 'stage', tableName: 'Repairs', fileName: ' plan.pdf ' }
    // In the first row `stage` is skipped and `name` is blank, so `note` wins. In the last, `due`
    // is skipped as a headline but is still read for the date behind the table's name.
    expect([
      recordHeadline({ stage: 'Done', note: 'Leaks', name: ' ' }, fields, options),
      recordHeadline({ stage: 'Done' }, fields, options),
      recordHeadline({ due: '2025-03-05' }, [field('due', { type: 'date' })], { skip: 'due', tableName: 'Repairs' }),
    ]).toEqual([
      { key: 'note', text: 'Leaks' },
      { key: null, text: 'plan.pdf' },
      { key: null, text: 'Repair · Mar 5, 2025' },
    ])
  })
})

const date = { type: 'date' }

// Date labels lose the whole words "date" and "time": "Date of birth" leaves "Of birth", "Time on"
// leaves a lone "on" that is dropped too, and "Update" stays since "date" is only part of it.
// Other fields get their label only when the entire text is a number or a yes or no, so "Oslo 12"
// stands alone.
test.for<[string, Partial<ShownField>, string, string | null]>([
  ['Due date', date, 'Mar 4', 'Due Mar 4'],
  ['Date', date, 'Mar 4', 'Mar 4'],
  ['Date of birth', date, 'Mar 4', 'Of birth Mar 4'],
  ['Time on', { format: { id: 'datetime' } }, 'Mar 4', 'Mar 4'],
  ['Update', date, 'Mar 4', 'Update Mar 4'],
  ['Total ', { format: { id: 'currency' } }, '$4', 'Total $4'],
  ['Paid', {}, 'Yes', 'Paid Yes'],
  ['Rooms', {}, '-1,200.5', 'Rooms -1,200.5'],
  ['Length', {}, '1:30', 'Length 1:30'],
  ['', {}, '12', '12'],
  ['Town', {}, 'Oslo 12', 'Oslo 12'],
  ['Status', {}, ' To Do ', null],
  ['Town', {}, ' ', null],
])('a field "%s" %j with "%s" reads "%s"', ([label, more, text, words]) => {
  expect(labelledValue(field('a', { label, ...more }), text)).toBe(words)
})

test('a row’s line has its stage as a chip, and no word of what has not begun', () => {
  const fields = [field('name'), field('stage'), field('count', { label: 'Count' }), field('empty')]
  const texts: Record<string, string> = { name: 'A', stage: 'Ready', count: '3', empty: '' }
  const line = (stage: string) =>
    recordLine(fields, ({ key }) => (key === 'stage' ? stage : (texts[key] ?? '')), { skip: 'name', stageKey: 'stage' })
  const count = { key: 'count', text: 'Count 3', isChip: false }
  expect([line('Ready'), line('todo')]).toEqual([[{ key: 'stage', text: 'Ready', isChip: true }, count], [count]])
})

test('only an amount of money gets its label in a headline', () => {
  const total = field('total', { label: ' Total ', format: { id: 'currency' } })
  expect([currencyLabelled(total, '$4'), currencyLabelled(total, ''), currencyLabelled(field('a'), '4')]).toEqual([
    'Total $4',
    '',
    '4',
  ])
})

// Stages match by key or label, trimmed and in any case. Nested `value` objects are unwrapped
// until a plain value is left, so the number 2 becomes "2" and finds the key '2'. Unknown text is
// kept as it is, and a list gives nothing.
test.for<[unknown, string]>([
  [' IN_WORK ', 'At work'],
  ['at work', 'At work'],
  [{ value: { value: 2 } }, 'Two'],
  ['else', 'else'],
  [null, ''],
  [['in_work'], ''],
])('the stage %j is "%s"', ([value, label]) => {
  const stages = [
    { key: 'in_work', label: 'At work' },
    { key: '2', label: 'Two' },
  ]
  expect(stageLabel(value, stages)).toBe(label)
})

// "Status" and "Analysis" end in s without being plurals, and in "Sales Notes " only the last word
// changes.
test.for([
  ['Companies', 'Company'],
  ['Boxes', 'Box'],
  ['Classes', 'Class'],
  ['Branches', 'Branch'],
  ['Status', 'Status'],
  ['Analysis', 'Analysis'],
  ['Sales Notes ', 'Sales Note'],
  ['Staff', 'Staff'],
  ['', ''],
])('one of "%s" is "%s"', ([name, singular]) => {
  expect(singularOf(name as string)).toBe(singular)
})

// A leading "Client" or "family" goes, but not when it is the whole name or only the start of a
// longer word such as "Clientele".
test.for([
  ['Client SOAP Notes', 'SOAP notes'],
  ['Clients', 'Clients'],
  [' family  Visits', 'Visits'],
  ['Clientele Notes', 'Clientele notes'],
  ['2025 A Plans', '2025 a plans'],
])('the table "%s" is called "%s"', ([name, cleaned]) => {
  expect(cleanTableName(name as string)).toBe(cleaned)
})

test.for<[unknown, boolean]>([
  [' PAY  rent ', true],
  [['rent', 'nothing'], true],
  ['rentpay', false],
  ['ada oslo', true],
  ['izmir', true],
  ['hidden', false],
  ['', true],
  [null, true],
])('searching for %j finds the row: %s', ([search, isFound]) => {
  // With `note` searched before `title`, "Rent" stands right before "Pay", so 'rentpay' would
  // match if values were joined without a separator. `other` is not among the searched keys, hence
  // 'hidden' finds nothing.
  const document = {
    title: 'Pay now in İzmir',
    note: 'the Rent',
    who: [{ name: 'Ada', id: 'x' }, 'Oslo'],
    other: 'hidden',
  }
  expect(matchesSearch(document, ['note', 'title', 'who', 'toString'], searchWords(search))).toBe(isFound)
})

test('their details leave out what is linked or kept from them', () => {
  // `rate` has a value and is marked hidden: its row stays with an empty value, while the relation
  // loses its row altogether. 'toString' shows that inherited names do not count as hidden.
  const document = { name: 'Ada', rate: 12, _hidden: { rate: true } }
  const fields = [field('name'), field('team', { type: 'relation' }), field('rate')]
  expect(detailRows(document, fields)).toEqual([
    { key: 'name', label: 'name', value: 'Ada' },
    { key: 'rate', label: 'rate', value: '' },
  ])
  expect([isHidden(document, 'rate'), isHidden(document, 'toString'), detailRows(null, fields)]).toEqual([
    true,
    false,
    [],
  ])
})

test('a table of appointments has a beginning, a service and a status', () => {
  const starts = field('starts_at', { type: 'TIMESTAMPTZ' })
  const fields = [starts, field('service'), field('booking_status')]
  // Puts the given fields in place of the first ones and keeps the rest, so the order in `fields`
  // decides what each case replaces.
  const isTaken = (...replaced: ShownField[]) =>
    appointmentTables(true, [{ tableId: 't', fields: [...replaced, ...fields.slice(replaced.length)] }]).length > 0
  // After the full set, each case breaks one condition: "next" rules out a beginning, a plain date
  // is no moment, "provider" in the key rules out a service, and "estate" holds "state" only
  // inside a word. The last turns appointments off.
  expect([
    isTaken(),
    isTaken(field('next_visit', { type: 'timestamptz' })),
    isTaken(field('starts_on', { type: 'date' })),
    isTaken(starts, field('service_provider')),
    isTaken(starts, fields[1] as ShownField, field('estate')),
    appointmentTables(false, [{ tableId: 't', fields }]).length > 0,
  ]).toEqual([true, false, false, false, false, false])
})

test('a portal’s ways to sign in are those it names', () => {
  // Only real booleans count: 'yes' for google falls back to false, and with no settings at all
  // the password stays on.
  expect([signInWays(null), signInWays({ password: false, google: 'yes', self_signup: true })]).toEqual([
    { password: true, google: false, selfSignup: false },
    { password: false, google: false, selfSignup: true },
  ])
})
