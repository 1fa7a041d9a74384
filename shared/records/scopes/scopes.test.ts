import { createHash } from 'node:crypto'
import { KERNEL_TABLE_IDS } from '@quendal/data/types'
import { expect, test, vi } from 'vitest'
import {
  completeWholeTexts,
  referenceFence,
  scopeFieldOf,
  scopeFieldSpecOf,
  scopeOf,
  scopeTypeOf,
  scopeValueOf,
  systemFieldOf,
  type ValueToWrite,
  valueKindOf,
  valueWriteOf,
} from '.'

/**
 * Has to be a well-formed UUID, because a bare string in a reference value counts as an id only
 * then.
 */
const ID = 'aaaaaaaa-0000-4000-8000-000000000001'
/**
 * A relation to the file table, whose kind depends on `multi`: one file is a document, several are
 * a reference.
 */
const files = { type: 'relation', relation_target: KERNEL_TABLE_IDS.File }

test('sparse rows are filled with their defaults', () => {
  expect(scopeTypeOf({ id: 't', name: 'Client', sort_order: '3' })).toMatchObject({
    label_singular: 'Client',
    label_plural: 'Client',
    icon: 'folder',
    sort_order: 3,
    default_variable_keys: [],
    created_by: null,
  })
  expect(scopeOf({ id: 's', settings: null })).toMatchObject({
    name: '',
    slug: null,
    parent_scope_id: null,
    settings: {},
  })
  // The key stands in for the missing label, and a policy that is not known falls back to
  // "include". The stored sort is not passed through as it is: 5 comes out as 3 here, and 1 as 0
  // below.
  expect(scopeFieldOf({ data: { key: 'tone', sort: 5, context_policy: 'whenever' } })).toMatchObject({
    label: 'tone',
    kind: 'string',
    type: 'text',
    sort: 3,
    context_policy: 'include',
    sensitivity: 'internal',
    max_items: 1,
    version: 1,
    allowed_scope_type_ids: null,
  })
  expect(scopeFieldOf({ data: { sort: 1 } }).sort).toBe(0)
  expect(systemFieldOf({ key: 'tags', value_type: 'array' }, 4)).toMatchObject({
    label: 'tags',
    type: 'system',
    multi: true,
    sort: 4,
    sensitivity: 'public',
    source: 'system',
    max_items: 0,
    version: 0,
    organization_id: '',
  })
})

// The first two rows show that a carried kind wins only if it is a known one. Later rows set hints
// against each other: a date in `config` beats the percent format, `multi` beats json, and a list
// ignores its email format.
test.each([
  [{ type: 'boolean' }, { as_text: true, value_type: 'currency' }, 'currency'],
  [{ type: 'boolean' }, { as_text: true, value_type: 'unknown' }, 'boolean'],
  [files, null, 'document'],
  [{ ...files, multi: true }, null, 'reference'],
  [{ type: 'range', config: { kind: 'date' }, format: 'percent' }, null, 'date'],
  [{ type: 'range', format: 'percent' }, null, 'percent'],
  [{ format: 'json' }, null, 'object'],
  [{ format: 'json', multi: true }, null, 'array'],
  [{ format: 'long', display_format: { id: 'markdown' } }, null, 'markdown'],
  [{ type: 'list', format: 'email' }, null, 'string'],
])('%j carrying %j holds a %s', (field, carried, kind) => expect(valueKindOf(field, carried)).toBe(kind))

test('a reference value lists what it points at', () => {
  // Six items give three references. The bare UUID takes the type "file" from the field, "dataset"
  // is renamed to "table", and the label "Deals" from the row's `labels` beats the item's own
  // "Old". The string that is no UUID, the 7 and the null have no id and are dropped.
  const row = {
    field: { data: { ...files, multi: true } },
    value: [
      ID,
      'no id',
      { id: 't', token: 'dataset', label: 'Old' },
      { id: 'n', token: 'note', label: 'Note' },
      7,
      null,
    ],
    labels: { t: 'Deals' },
    files: { [ID]: 'file-1' },
  }
  expect(scopeValueOf(row).references).toStrictEqual([
    { id: ID, type: 'file', file_id: 'file-1' },
    { id: 't', type: 'table', label: 'Deals' },
    { id: 'n', type: 'note', label: 'Note' },
  ])
  // With `as_text` set, the same row lists no references at all, whatever its value holds.
  expect(scopeValueOf({ ...row, field: { ...row.field, carried: { as_text: true } } }).references).toEqual([])
})

test('the head of a long text is replaced by the whole only when the file is that text', async () => {
  // The fox is one code point but two UTF-16 units, so this text counts as 7 characters although
  // its `length` is 8. Counting by `length` would make the first cell fail.
  const text = 'whole 🦊'
  const whole = { file_id: 'f', chars: 7, sha256: createHash('sha256').update(text).digest('hex') }
  // Six cells in the order of the expectations below: a good file, a value already whole, a file
  // not saved yet, a wrong count, a wrong digest and a file that cannot be read.
  const wholes = [
    whole,
    { ...whole, in_value: true },
    { chars: 7 },
    { ...whole, chars: 9 },
    { ...whole, sha256: '00' },
    { file_id: 'gone' },
  ]
  const values = wholes.map((whole_value) => scopeValueOf({ value: 'who', whole_value }))
  const read = vi.fn(async (id: string) => (id === 'f' ? text : Promise.reject(new Error('No such file.'))))
  await completeWholeTexts(values, read)
  expect(values.map(({ value, incomplete }) => [value, incomplete?.why])).toEqual([
    [text, undefined],
    ['who', undefined],
    ['who', 'The rest of this text is still being saved.'],
    ['who', 'The file holds 7 characters, not 9.'],
    ['who', "The file's content is not the text the cell points at."],
    ['who', 'No such file.'],
  ])
  // Three cells share the file "f" and cause one read; "gone" causes the other. The cells that are
  // already whole or have no file id never reach the reader.
  expect(read).toHaveBeenCalledTimes(2)

  // Without a reader the cell keeps its head as the value, and `incomplete` carries what a later
  // attempt would need.
  const unread = scopeValueOf({ value: 'who', whole_value: whole })
  await completeWholeTexts([unread])
  expect(unread.incomplete).toEqual({
    head: 'who',
    chars: 7,
    file_id: 'f',
    why: 'This place cannot open the file that holds the whole text.',
  })
})

test('items of a fence name their type only when the types are mixed', () => {
  // Builds the expected block as text, so the order of the keys counts as well as their values.
  const fence = (type: string, items: object[]) =>
    `\`\`\`orvek\n${JSON.stringify({ orvek_version: 1, kind: 'reference', type, items }, null, 2)}\n\`\`\``
  const scope = { id: 's', type: 'scope', label: 'Acme' }
  expect(referenceFence([scope])).toBe(fence('scope', [{ id: 's', label: 'Acme' }]))
  // The file is named by `file_id` alone: its id "r" is dropped, and it carries no type even in a
  // mixed block.
  expect(referenceFence([scope, { id: 'r', type: 'file', file_id: 'f' }])).toBe(
    fence('mixed', [{ id: 's', label: 'Acme', type: 'scope' }, { file_id: 'f' }]),
  )
})

test('a field write sends only what is given', () => {
  // Strict equality also fails on keys that are present but undefined. The sort of 0 and the null
  // category have to survive, since both are real values to write.
  expect(scopeFieldSpecOf({ label: 'Tone', context_policy: 'on_request', sort: 0, category: null })).toStrictEqual({
    display_name: 'Tone',
    fetch_hint: 'on_demand',
    sort_order: 0,
    category: null,
  })
})

// References decide when they are given, so an empty list clears the value despite the "x" beside
// it. Zero and false are values, while an empty date clears. What does not fit its kind, such as
// NaN or the string "true", goes as text.
test.each<[Pick<ValueToWrite, 'kind' | 'value' | 'references'>, object]>([
  [{ kind: 'reference', references: [], value: 'x' }, { value_text: null }],
  [{ kind: 'document', references: [{ id: 's', type: 'scope' }] }, { value_text: expect.stringMatching(/^```orvek/) }],
  [{ kind: 'document', value: 'https://a.test' }, { value_document_url: 'https://a.test' }],
  [{ kind: 'date', value: '' }, { value_text: null }],
  [{ kind: 'percent', value: 0 }, { value_number: 0 }],
  [{ kind: 'number', value: Number.NaN }, { value_text: 'NaN' }],
  [{ kind: 'currency', value: { amount: 1 } }, { value_json: { amount: 1 } }],
  [{ kind: 'boolean', value: false }, { value_boolean: false }],
  [{ kind: 'boolean', value: 'true' }, { value_text: 'true' }],
  [{ kind: 'datetime', value: new Date(0) }, { value_timestamp: '1970-01-01T00:00:00.000Z' }],
  [{ kind: 'array', value: [1] }, { value_json: [1] }],
])('%j is written as %j', (write, member) => {
  // The strict comparison also proves that the absent `source_type` and `change_summary` leave no
  // keys behind.
  expect(valueWriteOf({ scope_id: 's', field_id: 'f', ...write })).toStrictEqual({
    scope_id: 's',
    context_item_id: 'f',
    ...member,
  })
})
