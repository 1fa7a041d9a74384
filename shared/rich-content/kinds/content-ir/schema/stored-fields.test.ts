/*
 * Pins down how stored field lists, together with edges that name the child kinds, become the
 * schema of a kind. Accepted lists are compared with the resulting fields, and contradictory ones
 * with the exact message of the error they raise.
 */
import { expect, test } from 'vitest'
import { type KindFieldEdge, type StoredKindField, storedFieldsToKindSchema } from './stored-fields'

const edge = (fieldPath: string, childKind: string, position?: number): KindFieldEdge => ({
  fieldPath,
  childKind,
  ...(position !== undefined && { position }),
})
/**
 * Every case converts under the kind `a`, which is why that name appears in the expected messages.
 */
const convert = (data: readonly StoredKindField[], edges: readonly KindFieldEdge[] = []) =>
  storedFieldsToKindSchema('a', { data, edges })

test('a stored list of fields and its edges become the fields of the kind', () => {
  // The stored traits are loose on purpose: a required of 1 becomes true, a false nullable and a
  // null max vanish, yet a null default is kept.
  const data: StoredKindField[] = [
    { name: 'title', type: 'string', required: 1, nullable: false, description: 'Words', default: null },
    { name: 'count', type: 'number', min: 1, max: null as unknown as number },
    { name: 'tags', type: 'string[]', values: ['x'], open: true },
    { name: 'free', type: 'record', values: 'number' },
    { name: 'who', type: 'union', scalars: ['string'], hasKinds: true },
    { name: 'steps', type: 'array' },
    { name: '__proto__', type: 'inline_object', fields: [{ name: 'to', type: 'object' }] },
    { name: 'later', type: 'hologram' },
  ]
  // The edges of `steps` come in reverse, so the expected order can only stem from their
  // positions. A nested field is addressed by its dotted path.
  const edges = [
    edge('steps', 'second', 2),
    edge('steps', 'first', 1),
    edge('who', 'person'),
    edge('__proto__.to', 'b'),
  ]
  const { fields } = convert(data, edges)
  // Comparing entries also checks the order of the fields and shows `__proto__` as an own key,
  // which a plain object literal would take as its prototype. The field of type `hologram` is left
  // out of the result.
  expect(Object.entries(fields)).toEqual([
    ['title', { type: 'string', required: true, description: 'Words', default: null }],
    ['count', { type: 'number', min: 1 }],
    ['tags', { type: 'string[]', values: ['x'], open: true }],
    ['free', { type: 'record', values: 'number' }],
    ['who', { type: 'union', scalars: ['string'], kinds: ['person'] }],
    ['steps', { type: 'array', itemKinds: ['first', 'second'] }],
    ['__proto__', { type: 'inline_object', fields: { to: { type: 'object', kind: 'b' } } }],
  ])
})

test('one element may stand for the whole value', () => {
  // The `__root` element moves to `root` and leaves the fields empty.
  expect(convert([{ name: '__root', type: 'json' }])).toEqual({ kind: 'a', fields: {}, root: { type: 'json' } })
})

// Each row gives the message, the data and the edges. In the first two rows only the place of
// `__root` differs, and that decides which message is raised.
test.for<[string, StoredKindField[], KindFieldEdge[]]>([
  [
    'kind "a": a "__root" element must be the only data element (found 2).',
    [
      { name: '__root', type: 'json' },
      { name: 'title', type: 'string' },
    ],
    [],
  ],
  [
    'kind "a": "__root" must be the first and only data element.',
    [
      { name: 'title', type: 'string' },
      { name: '__root', type: 'json' },
    ],
    [],
  ],
  [
    'object field "x" must have exactly one edge, found 2.',
    [{ name: 'x', type: 'object' }],
    [edge('x', 'b'), edge('x', 'c')],
  ],
  ['array field "x" must have at least one edge.', [{ name: 'x', type: 'array' }], []],
  [
    'union field "x" declares kind members (hasKinds) but has no edges.',
    [{ name: 'x', type: 'union', scalars: [], hasKinds: true }],
    [],
  ],
  [
    'union field "x" has 1 edge(s) but does not declare hasKinds.',
    [{ name: 'x', type: 'union', scalars: [] }],
    [edge('x', 'b')],
  ],
  ['enum field "x" has no list of values.', [{ name: 'x', type: 'enum' }], []],
])('a list that contradicts itself is refused: %s', ([message, data, edges]) => {
  // Compares the name and the whole message, so any change of wording must be made here too.
  expect(() => convert(data, edges)).toThrow(expect.objectContaining({ name: 'KindStorageError', message }))
})
