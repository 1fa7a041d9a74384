import { expect, test } from 'vitest'
import {
  cachedCollator,
  caselessCollator,
  displayId,
  escapeRegExp,
  type FieldLabelOptions,
  fieldLabel,
  formatText,
  hasLongUnbrokenRun,
  humanizeLabel,
  type InitialsOptions,
  initialsOf,
  isLowerCaseUuid,
  isRfcUuid,
  isTrimmedUuid,
  isUuid,
  labelOr,
  numericCollator,
  type TextCaseOptions,
} from '.'

const UUID = '123e4567-e89b-12d3-a456-42661417400f'

test.for([
  ['first_name', 'First Name'],
  ['userId', 'User ID'],
  ['api_urls', 'API URLs'],
  ['imageURLs', 'Image URLs'],
  ['HTMLParser', 'HTML Parser'],
  ['ga4_clicks', 'GA4 Clicks'],
  ['x-request-id', 'X Request ID'],
  ['file.size', 'File Size'],
  ['already spaced text', 'Already spaced text'],
  ['Mixed Case words', 'Mixed Case words'],
  [undefined, ''],
])('label of %s', ([key, label]) => {
  expect(humanizeLabel(key)).toBe(label)
})

test.for<[string, FieldLabelOptions, string]>([
  ['created_at', { dropUnit: true }, 'Created'],
  ['bytes', { dropUnit: true }, 'Bytes'],
  ['Created At', { dropUnit: true }, 'Created At'],
  ['api_keys_count', {}, 'API keys count'],
  ['org_urls', {}, 'Org URLs'],
  ['user_is_active', {}, 'User is active'],
  ['table_name', { drop: new Set(['table']) }, 'Name'],
  ['table_ms', { drop: new Set(['table']), dropUnit: true }, 'Table'],
])('field label of %s %j', ([key, options, label]) => {
  expect(fieldLabel(key, options)).toBe(label)
})

test('a written label wins unless it only repeats the key', () => {
  const labels = ['', ' first_name ', ' Given name '].map((label) => labelOr(label, 'first_name'))
  expect([...labels, labelOr(null, '__')]).toEqual(['First Name', 'First Name', 'Given name', '__'])
})

test.for<[string, TextCaseOptions, string]>([
  ['user_id', {}, 'User ID'],
  ['apiKey', {}, 'API Key'],
  ['the_quick_fox', {}, 'the Quick Fox'],
  ['nodejs-on-k8s eg macos', {}, 'Node.js on Kubernetes e.g. macOS'],
  ['HELLO_world', { textCase: 'sentence' }, 'Hello world'],
  ['a_b', { textCase: 'upper' }, 'a B'],
  ['_Keep  this', { textCase: 'none', trim: false }, ' Keep this'],
  ['cats vs. dogs vs birds etc.', {}, 'Cats vs. Dogs vs. Birds etc.'],
  ['élan añadir', {}, 'Élan Añadir'],
  ['price in c++', { wordReplacements: { price: '$&', 'c++': 'Cpp' } }, '$& In Cpp'],
])('text %s %j', ([text, options, formatted]) => {
  expect(formatText(text, options)).toBe(formatted)
})

test.for<[unknown, InitialsOptions, string]>([
  ['Ada King Lovelace', {}, 'AL'],
  ['ada', {}, 'A'],
  ['Jane Doe (Design)', {}, 'JD'],
  ['(Team)', {}, 'T'],
  ['Jane (née Roe', {}, 'JR'],
  ['“émile” 李', {}, 'É李'],
  ['Dr. Jane Doe', {}, 'DD'],
  ['Dr. Jane Doe', { dropHonorifics: true }, 'JD'],
  ['jane.doe@x.example', { splitHandles: true }, 'JD'],
  [' - ', {}, '?'],
  [null, { fallback: '' }, ''],
])('initials of %s %j', ([name, options, initials]) => {
  expect(initialsOf(name, options)).toBe(initials)
})

test.for([
  [UUID, [true, true, true, true]],
  [UUID.toUpperCase(), [true, true, false, true]],
  [` ${UUID}`, [false, true, false, false]],
  ['00000000-0000-0000-0000-000000000000', [true, true, true, false]],
  [UUID.replace('-12d3', '-72d3'), [true, true, true, false]],
  [[UUID], [false, false, false, false]],
])('which tests take %j for a UUID', ([value, verdicts]) => {
  expect([isUuid, isTrimmedUuid, isLowerCaseUuid, isRfcUuid].map((check) => check(value))).toEqual(verdicts)
})

test('only long ids are shortened, unless asked otherwise', () => {
  expect([UUID, 'x'.repeat(16), 'x'.repeat(17)].map((id) => displayId(id).length)).toEqual([8, 16, 8])
  expect([displayId('invoice-2024', 'short'), displayId(UUID, 'full')]).toEqual(['invoice-', UUID])
})

test('an escaped text matches only itself', () => {
  const text = 'a.b*c+?^$(){}|[]\\-'
  expect(new RegExp(`^${escapeRegExp(text)}$`, 'u').test(text)).toBe(true)
  expect(escapeRegExp('a.b*c')).toBe('a\\.b\\*c')
})

test('a run is too long from 1,001 characters on', () => {
  const texts = [` ${'a'.repeat(1000)}`, 'a'.repeat(1001), `${'a'.repeat(600)}\u00a0${'a'.repeat(600)}`]
  expect(texts.map((text) => hasLongUnbrokenRun(text))).toEqual([false, true, false])
})

test('comparers', () => {
  expect(['item10', 'item2'].sort(numericCollator.compare)).toEqual(['item2', 'item10'])
  expect(caselessCollator.compare('a', 'A')).toBe(0)
  expect(() => caselessCollator.compare(5 as never, 'a')).toThrow(TypeError)
  const collator = cachedCollator('de', { numeric: true, sensitivity: 'base' })
  expect(cachedCollator('de', { sensitivity: 'base', numeric: true })).toBe(collator)
  expect(cachedCollator('de', { sensitivity: 'base' })).not.toBe(collator)
})
