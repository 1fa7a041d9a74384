/*
 * Checks the steps that make kind values out of documents, without a port: reading a binding,
 * filling it from a document with words and linked records, reading those linked records, and
 * placing contained children. One binding, parsed when the module loads, serves the first three
 * tests. The last two use fields of their own, with no binding.
 */
import type { RecordValues, TableField } from '@quendal/data/types'
import { expect, test } from 'vitest'
import {
  assembleKindValue,
  type KindBinding,
  kindBindingOf,
  kindValueOf,
  missingKeyLabels,
  readLinkedDocuments,
  recordAsKindValue,
} from '.'

/**
 * The id differs from the key, so a test fails where the code mistakes one for the other.
 */
const field = (key: string, more: Partial<TableField> = {}): TableField => ({ id: `${key}-id`, key, ...more })

const FIELDS = [
  field('name', { label: 'Name' }),
  field('crew', { type: 'relation', relation_target: 'people' }),
  field('any', { type: 'relation', config: { allowed_types: ['task'] } }),
]

/**
 * The input is untidy on purpose: a kind with spaces around it, a blank problem, __kind among the
 * required keys, a link through a field without a target table, and a key with a leading
 * underscore.
 */
const BINDING = kindBindingOf({
  fields: FIELDS,
  kind_binding: {
    kind: ' boat ',
    required: ['__kind', 'title', 'length'],
    problem: ' ',
    fields: {
      title: 'name',
      sailors: 'crew',
      about: 'any',
      ages: { link: 'crew', field: 'age' },
      lost: { link: 'any', field: 'x' },
      ref: { record_id: true },
      _own: 'name',
    },
  },
}) as KindBinding

test('a binding is read with its links', () => {
  // The kind is trimmed and the blank problem becomes null. Both __kind and _own are dropped, and
  // so is lost, because its link field any has no table to read from. The entry ref stands apart,
  // since it takes the record's id and not a field.
  expect(BINDING).toEqual({
    kind: 'boat',
    fields: { title: 'name', sailors: 'crew', about: 'any' },
    required: ['title', 'length'],
    problem: null,
    links: { crew: 'crew-id', any: null },
    through: { ages: { link: 'crew', field: 'age', table_id: 'people' } },
    record_id_fields: ['ref'],
  })
  // The key title is filled from the field name and gets that field's label. No field fills
  // length, so the key itself stands in.
  expect(missingKeyLabels(BINDING, ['title', 'length'], FIELDS)).toEqual(['Name', 'length'])
  // A blank kind, fields given as a list, and a binding that is itself a list each count as no
  // binding.
  const none = [{ kind: ' ', fields: {} }, { kind: 'k', fields: [] }, []]
  expect(none.map((kind_binding) => kindBindingOf({ kind_binding }))).toEqual([null, null, null])
})

test.for<[RecordValues, string[], object]>([
  [{ name: '', crew: [] }, [], {}],
  [{ name: 0, crew: 'a' }, [], { title: 0, sailors: 'Ann', ages: 30 }],
  [{ crew: ['a', 'b', 'c'] }, [], { sailors: 'Ann, Linked record, Linked record', ages: [30, 40] }],
  [{ name: 'x', crew: 'a', any: { token: 'task', id: 'a' } }, ['name', 'crew'], { about: 'Linked record' }],
])('%j without %j', ([document, hidden, expected]) => {
  const linked = { crew: { a: { age: 30 }, b: { age: [] }, c: { age: 40 } } }
  expect(kindValueOf(BINDING, document, hidden, { 'crew-id': { a: 'Ann' } }, linked, 'r')).toEqual({
    value: { __kind: 'boat', ref: 'r', ...expected },
    missing: 'title' in expected ? ['length'] : ['title', 'length'],
  })
})

test('linked records come without what they hide, and a link that fails or is hidden is left out', async () => {
  const documents = [{ crew: 'a' }]
  // The document still carries pay beside the hidden entry for it, so the reader itself has to
  // drop the value.
  const read = async () => [{ id: 'a', document: { age: 1, pay: 2 }, hidden: { pay: {} } }]
  expect(await readLinkedDocuments(BINDING, documents, read)).toEqual({ crew: { a: { age: 1 } } })
  expect(await readLinkedDocuments(BINDING, documents, read, ['crew'])).toEqual({})
  expect(await readLinkedDocuments(BINDING, documents, () => Promise.reject(new Error('no')))).toEqual({})
})

test("a record's own fields, with and without a kind", () => {
  const fields = [
    field('a', { kind_key: 'A', holds_json: true }),
    field('b'),
    field('c', { kept_by: 'agent_output' }),
    field('d', { kind_key: '__kind' }),
  ]
  const document = { a: '[1]', b: 2, c: 3, d: 'other', loose: 4, _op_id: 5 }
  const table = { id: 't', fields }
  // Without a kind, fields keep their own keys and the JSON stays text. The withheld b and d are
  // gone, as is _op_id, while loose, which no field declares, is kept.
  expect(recordAsKindValue(table, document, { withheld: ['b', 'd'] })).toEqual({
    __kind: 'table:t',
    a: '[1]',
    c: 3,
    loose: 4,
  })
  // With a kind, a is renamed to A and parsed. The field kept by agent_output and the loose value
  // fall away, and d cannot overwrite __kind.
  expect(recordAsKindValue(table, document, { kind: 'k' })).toEqual({ __kind: 'k', A: [1], b: 2 })
})

test('children stand by position: all of a field of many, else the first', () => {
  const fields = [field('many', { kind_many: true }), field('one')]
  // The children come in the order 2, 1, so the expected results hold only if the position decides
  // and not the order of arrival.
  const children = ['many', 'one'].flatMap((key) => [2, 1].map((at) => [key, at, { at }] as const))
  expect(assembleKindValue({}, children, fields)).toEqual({ many: [{ at: 1 }, { at: 2 }], one: { at: 1 } })
  expect(() => assembleKindValue({}, [['x', 0, {}]], fields)).toThrow(
    "a contained record names 'x', which is no Field of this table",
  )
})
