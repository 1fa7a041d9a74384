import { setDisplaySettings } from '@quendal/kit/format-time'
import { beforeAll, expect, test } from 'vitest'
import {
  currencyCodeFor,
  fieldValueText,
  formatForField,
  formatForFieldWith,
  jsonValueOf,
  type ShownField,
  specialValueText,
  valueHasTime,
  valueSummary,
} from '.'

beforeAll(() => setDisplaySettings({ locale: 'en-US', zone: 'UTC' }))

const ZONED = { display_format: { id: 'datetime', options: { businessZone: 'Europe/Lisbon' } } }
const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'

test.for<[string, ShownField, unknown]>([
  [
    'a rating keeps its options',
    { type: 'range', format: 'rating', display_format: { id: 'rating', options: { icon: 'heart' } } },
    { id: 'rating', options: { icon: 'heart', ratingMax: 5 } },
  ],
  [
    'a rating shown as a number',
    { type: 'range', format: 'rating', display_format: { id: 'number' } },
    { id: 'number' },
  ],
  ['a choice', { type: 'list', display_format: { id: 'number' } }, undefined],
  ['a formula’s look', { type: 'text', display_format: { id: 'formula' } }, undefined],
  ['a look from a stranger', { type: 'text', display_format: { id: 'constructor' } }, undefined],
  ['years', { type: 'range', label: 'Year founded' }, { id: 'number', options: { useGrouping: false } }],
  ['a length of time', { type: 'range', format: 'duration' }, undefined],
  ['a word that only begins so', { type: 'range', label: 'Years' }, { id: 'number' }],
  ['money', { type: 'range', format: 'currency', unit: 'CA$' }, { id: 'currency', options: { currency: 'CAD' } }],
  ['a day', { type: 'range', config: { kind: 'date' } }, { id: 'date' }],
  ['when it was made', { type: 'formula', config: { system: 'created_time' } }, { id: 'datetime' }],
])('the look of %s', ([, field, look]) => expect(formatForField(field)).toEqual(look))

test('a moment is shown in the organization’s zone', () => {
  const field = { type: 'range', config: { kind: 'datetime' }, ...ZONED }
  expect(formatForFieldWith(field, { id: 'datetime' })?.options).toEqual({ businessZone: 'Europe/Lisbon' })
  expect(['', '€', 'cad', 'C$', '¥', null].map(currencyCodeFor)).toEqual(['USD', 'EUR', 'CAD', 'CAD', 'JPY', 'USD'])
  expect(['2026-03-05T00:00:00.000', '2026-03-05T09:00', '2026-03-05', 5].map(valueHasTime)).toEqual([
    false,
    true,
    false,
    true,
  ])
})

test.for<[KindText: string, ShownField, unknown, string | undefined]>([
  ['duration', { type: 'range', format: 'duration' }, -90, '-0:01:30'],
  ['address', { type: 'text', format: 'address' }, { city: 'Porto', country: 'Portugal' }, 'Porto, Portugal'],
  ['address', { type: 'text', format: 'address' }, { city: 'Porto', planet: 'Earth' }, undefined],
  [
    'agent',
    { type: 'formula', config: { system: 'created_by' } },
    { actor: 'agent', name: 'Sales' },
    'Agent for Sales',
  ],
  ['person', { type: 'formula', config: { system: 'created_by' } }, { id: 'x' }, 'Not in this organization'],
  ['a day', { type: 'text', format: 'rich_text' }, '2027. 1. 4. 회의\n1. 인쇄', '2027. 1. 4. 회의 · 인쇄'],
  ['text', { type: 'text', format: 'rich_text' }, '# Notes\n\n- **one**\n- *two* [x](y)', 'Notes · one · two x'],
  ['rating', { type: 'range', format: 'rating' }, '3', '3 / 5'],
])('%s: %j', ([, field, value, text]) => expect(specialValueText(field, value)).toBe(text))

test.for<[ShownField, unknown, string]>([
  [{ type: 'text' }, null, '—'],
  [{ type: 'range' }, 1234.5, '1,234.5'],
  [{ type: 'range', unit: 'kg' }, 12, '12 kg'],
  [{ type: 'range', format: 'percent' }, 12, '12%'],
  [{ type: 'range', label: 'Vintage', display_format: { id: 'number' } }, 1987, '1987'],
  [{ type: 'range', config: { kind: 'date' } }, '2026-03-05', 'Mar 5, 2026'],
  [{ type: 'formula', config: { via: 'x' } }, '2026-03-05', 'Mar 5, 2026'],
  [{ type: 'relation' }, [ID, { id: ID, label: 'Ada' }], 'Loading…, Ada'],
  [{ type: 'relation' }, { __kind: 'relation', token: 'record', _record_id: ID }, 'Loading…'],
  [{ type: 'boolean' }, false, 'No'],
  [{ type: 'text', format: 'json' }, { __kind: 'x', name: 'Box', width: 1, height: 2 }, 'Box · 2 more fields'],
])('%j of %j reads %s', ([field, value, text]) => expect(fieldValueText(field, value)).toBe(text))

test('choices and linked records read by their words', () => {
  const words = (_: ShownField, id: string) => (id === 'open' ? 'Open' : undefined)
  expect(fieldValueText({ type: 'list' }, ['open', 'late'], { words })).toBe('Open, late')
  expect(fieldValueText({ type: 'relation' }, ID, { words, loading: '…' })).toBe('…')
})

test.for<[object, string]>([
  [[1, 'b', true], '1, b, true'],
  [[1, 2, 3, 4], '4 items · 1, 2, 3…'],
  [
    [
      { firstName: 'A', age: 1 },
      { city: 'B', zip: 1 },
    ],
    '2 items · first name, age, city…',
  ],
  [[{ name: 'A' }], '1 item · A'],
  [[null, {}], '2 items'],
  [{ size: { width: 1, height: 2 }, tags: ['x'], more: 1 }, 'Size: width, height · Tags: x · +1'],
])('%j in short: %s', ([value, text]) => expect(valueSummary(value)).toBe(text))

test('JSON is found inside a text', () => {
  expect(jsonValueOf('```json\n{"a":1}\n```')?.data).toEqual({ a: 1 })
  expect(['```json\n{"a":1}', '12', '{a}', '['.repeat(600_000), new Date()].map(jsonValueOf)).toEqual(Array(5))
})
