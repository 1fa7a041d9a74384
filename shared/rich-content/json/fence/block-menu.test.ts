/*
 * Pins down which entries a JSON block's menu offers, in which order, and what text their actions
 * hand over. Each test builds a block from a text with the real detectors, then runs entries
 * against mocked actions, so no page or clipboard is needed.
 */
import { expect, test, vi } from 'vitest'
import { detectSchemaDocument } from '../schema'
import { JsonDocument } from '../viewer/document'
import { detectTabular } from '../viewer/rows'
import { type JsonBlockActions, jsonBlockMenuItems } from './block-menu'

/**
 * Written without spaces, so on its own it counts as minified. Inside the wrapper below, with its
 * spaces and line break, the whole text matches no form.
 */
const SCHEMA = '{"type":"object","properties":{"id":{"type":"string","description":"Which one"}}}'

/**
 * Actions that a test doesn't name do nothing. Converting to a Shape is never passed by default,
 * which is why its entry is missing from the expected lists.
 */
function menuOf(text: string, actions: Partial<JsonBlockActions> = {}, portableSchema?: unknown) {
  const document = new JsonDocument(text)
  const { value } = document
  const block = { document, schemaDoc: detectSchemaDocument(value), tabular: detectTabular(value), portableSchema }
  return jsonBlockMenuItems(block, { copy() {}, applyFormat() {}, ...actions })
}

const FORMS = ['format-expanded', 'format-condensed', 'format-minified']
const COPIES = ['copy-minified', 'copy-condensed']

// Each row holds a text, the keys in menu order, and the keys that are disabled. The list inside
// "items" can be saved as a table but not as NDJSON, which needs an array at the top.
test.for<[string, string[], string[]]>([
  ['42', [...COPIES, ...FORMS], ['format-minified']],
  [
    '[{"a":1,"b":2},{"a":3}]',
    [...COPIES, ...FORMS, 'save-to-table', 'download-ndjson', 'download-csv', 'download-xlsx'],
    ['format-minified'],
  ],
  [
    '{"items": [{"a": 1}]}',
    [...COPIES, ...FORMS, 'save-to-table', 'download-csv', 'download-xlsx'],
    ['format-condensed'],
  ],
  [SCHEMA, [...COPIES, 'copy-without-descriptions', ...FORMS], ['format-minified']],
  [
    `{"name": "order",\n"schema": ${SCHEMA}}`,
    [...COPIES, 'copy-inner-schema', 'copy-without-descriptions', ...FORMS],
    [],
  ],
])('the menu of %s', ([text, keys, disabled]) => {
  // Given for every row, so a missing 'save-to-table' is due to the text and not to a missing
  // action.
  const items = menuOf(text, { saveToTable() {} })
  expect(items.map(({ key }) => key)).toEqual(keys)
  expect(items.filter((item) => item.disabled).map(({ key }) => key)).toEqual(disabled)
})

test('the schema as it is sent is offered once providers were asked', () => {
  const copy = vi.fn()
  const items = menuOf(SCHEMA, { copy }, { type: 'object' })
  void items.find(({ key }) => key === 'copy-as-sent')?.action?.()
  expect(copy).toHaveBeenCalledWith('{\n  "type": "object"\n}', 'Copied the schema as sent')
})

// A trip through plain JavaScript values would fail here: the long number would become
// 12345678901234567000, 1.50 would become 1.5, and the key "1" would move ahead of "b".
test('copies and rewritten texts keep every digit and the order of members', () => {
  const copy = vi.fn()
  const applyFormat = vi.fn()
  const items = menuOf('{"b": 12345678901234567890, "1": 1.50}', { copy, applyFormat })
  // Runs every entry. The first recorded calls are the minified copy and the expanded rewrite,
  // because those entries lead their groups.
  for (const item of items) void item.action?.()
  expect(copy.mock.calls[0]?.[0]).toBe('{"b":12345678901234567890,"1":1.50}')
  expect(applyFormat.mock.calls[0]?.[0]).toBe('{\n  "b": 12345678901234567890,\n  "1": 1.50\n}')
})

test.for([
  '{"name": "n", "schema": %}',
  '{"type": "json_schema", "json_schema": {"name": "n", "schema": %}}',
  '{"name": "n", "input_schema": %}',
])('the schema in %s is copied as it is written', (wrapper) => {
  const copy = vi.fn()
  const schema = '{"type": "object", "properties": {"b": {}, "1": {"maximum": 1.50}}}'
  const items = menuOf(wrapper.replace('%', schema), { copy })
  void items.find(({ key }) => key === 'copy-inner-schema')?.action?.()
  // The copy is written in expanded form, so white space is taken out of both sides. What remains
  // must match in digits and in order.
  expect(copy.mock.calls[0]?.[0].replace(/\s+/g, '')).toBe(schema.replaceAll(' ', ''))
})

// Only the number that would lose digits turns into a text. 1.5 stays a number, and "9" stays the
// text it was.
test('a table takes long numbers as texts, and is named after the member that holds it', () => {
  const saveToTable = vi.fn()
  const items = menuOf(' {"order_items": [{"id": 12345678901234567890, "n": 1.5, "t": "9"}]}\n', { saveToTable })
  void items.find(({ key }) => key === 'save-to-table')?.action?.()
  const value = { order_items: [{ id: '12345678901234567890', n: 1.5, t: '9' }] }
  expect(saveToTable).toHaveBeenCalledWith({ value, title: 'Order Items' })
})
