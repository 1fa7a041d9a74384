/*
 * Tests the functions that read envelopes and the kinds in them: rebuilding the whole value,
 * reading partial markers, listing problems, finding kinds, and mapping to older forms and other
 * names. Helpers build the input from just the members that a case needs, over a root that is
 * otherwise valid. Several cases use odd input, such as members of the wrong type or names like
 * `constructor`, to pin that it is passed over without a throw.
 */
import { expect, test, vi } from 'vitest'
import { applyDiscriminatorAliases, expandDiscriminatorAliases } from './aliases'
import type { IrEnvelope, IrNode, IrRoot } from './envelope'
import { envelopeProblems, hasErrorProblem, kindSlugsInValue, strayKindSlugs } from './envelope-problems'
import { valueFromEnvelope } from './envelope-value'
import { isTableKindSlug, titleCaseLabel } from './kind-slugs'
import { isStructuredAnswerBlock, parseKindlessAnswer } from './kindless-answers'
import { createLegacyBridge } from './legacy-bridge'
import { readPartialKind } from './partial-kind'

const extra = (members: object) => ({ extra: { ...members }, optionalMissing: null, notices: null })
/**
 * The cast lets cases leave out members, such as the root's value, that the type demands.
 * `nodeIndex` is absent, not undefined, when it isn't given.
 */
const envelopeOf = (root: Partial<IrRoot>, nodeIndex?: Record<string, Partial<IrNode>>) =>
  ({
    v: 1,
    engine: 'x',
    fingerprint: '',
    root: { role: 'structured', kind: 'quiz_set', kindState: 'resolved', status: 'complete', residue: null, ...root },
    ...(nodeIndex && { nodeIndex }),
  }) as IrEnvelope

test('the whole value has what its schemas do not know', () => {
  // `dotted.name` is a single key here, while the root's residue brings in a `dotted` with a
  // `name` inside. The node's `c` must land in the former, so its place has to be found before the
  // root's residue is put back.
  const value = { questions: [{ a: 1 }, { a: 2 }], 'dotted.name': {}, scalar: 1 }
  const envelope = envelopeOf(
    { value, residue: extra({ dotted: { name: {} }, x: [1] }) },
    {
      'questions.1': { residue: extra({ b: 3 }) },
      'dotted.name': { residue: extra({ c: 4 }) },
      'questions.7': { residue: extra({ lost: 1 }) },
      'scalar.x': { residue: extra({ lost: 1 }) },
    },
  )
  const before = structuredClone(envelope)
  // The second question gains `b`. Entries whose path leads nowhere, past the list's end or into a
  // number, are dropped.
  expect(valueFromEnvelope(envelope)).toEqual({
    questions: [{ a: 1 }, { a: 2, b: 3 }],
    'dotted.name': { c: 4 },
    scalar: 1,
    dotted: { name: {} },
    x: [1],
  })
  expect(envelope).toEqual(before)
  // An index or a residue that isn't an object counts as none.
  expect(
    valueFromEnvelope({ ...envelope, nodeIndex: 'odd' as never, root: { ...envelope.root, residue: 1 as never } }),
  ).toEqual(value)
})

const PARTIAL = {
  v: 1,
  engine: 'x',
  seq: 3,
  state: 'partial',
  root: {
    role: 'structured',
    kind: 'quiz',
    kindState: 'speculative',
    discriminator: { format: 'json', key: '__kind' },
    path: ['a', 1],
    status: 'streaming',
    value: {},
    residue: null,
  },
}
const retracted = {
  v: 1,
  engine: 'x',
  seq: 1,
  state: 'retracted',
  kind: 'a',
  reason: 'b',
  becameKind: null,
  becameBlockType: null,
}
/**
 * Replaces single members of the root, so that a case differs from a valid marker in one place.
 */
const withRoot = (root: object) => ({ ...PARTIAL, root: { ...PARTIAL.root, ...root } })

test.for<[string, object, boolean]>([
  ['partial', PARTIAL, true],
  ['in a fence', withRoot({ discriminator: { format: 'fence', language: 'quiz' } }), true],
  [
    'with notices',
    withRoot({ residue: { extra: null, optionalMissing: ['a'], notices: [{ code: 'a', message: 'b' }] } }),
    true,
  ],
  ['superseded', { v: 1, engine: 'x', seq: 1, state: 'superseded', kind: 'a' }, true],
  ['retracted', retracted, true],
  ['of another version', { ...PARTIAL, v: 2 }, false],
  ['without a finite number', { ...PARTIAL, seq: Number.POSITIVE_INFINITY }, false],
  ['in another state', { ...PARTIAL, state: 'x' }, false],
  ['of a resolved kind', withRoot({ kindState: 'resolved' }), false],
  ['with another key', withRoot({ discriminator: { format: 'json', key: 'kind' } }), false],
  ['with half a residue', withRoot({ residue: { extra: null, optionalMissing: null } }), false],
  ['retracted without what it became', { ...retracted, becameBlockType: undefined }, false],
])('a marker %s', ([, marker, isWhole]) => {
  // The surplus `more` must be gone from the result, and a marker with a root gains an empty
  // fingerprint.
  const read = readPartialKind({ __ir_partial: { ...marker, more: 1 } })
  expect(read).toEqual(isWhole ? { ...marker, ...('root' in marker && { fingerprint: '' }) } : null)
})

test('problems are listed from the outside in', () => {
  const nodes = { 'items.0': { kind: 'a', kindState: 'raw', residue: extra({ x: 1, y: 2 }) } } as const
  const notices = [{ code: 'degrade_data_rescued', message: 'kept' }]
  const residue = { extra: null, optionalMissing: null, notices }
  const problems = envelopeProblems(envelopeOf({ status: 'error', kindState: 'raw', residue }, nodes), {
    by: 'generic',
    key: 'generic_structured',
    reason: 'inactive',
  })
  expect(problems.map(({ code, severity, path }) => [code, severity, path])).toEqual([
    ['region_error', 'error', undefined],
    ['degraded_raw', 'error', undefined],
    ['degrade_data_rescued', 'warning', undefined],
    ['nested_degraded_raw', 'error', 'items.0'],
    ['unknown_keys', 'warning', 'items.0'],
    ['component_inactive', 'warning', undefined],
  ])
  expect(problems[4]?.message).toBe("Keys not in this shape's schema (kept, not lost): x, y")
  expect([hasErrorProblem(problems), envelopeProblems(null, null)]).toEqual([true, []])
  // Neither entry is a notice, and `constructor` is only an inherited name in the table of routes,
  // so nothing is reported.
  const odd = { extra: null, optionalMissing: null, notices: [{ code: 1 }, null] } as never
  const route = { by: 'generic', key: 'x', reason: 'constructor' as never } as const
  expect(envelopeProblems(envelopeOf({ residue: odd }), route)).toEqual([])
})

test('kinds in a value are found from the outside in, as far as that is worth it', () => {
  // Wraps the object in as many lists as the depth says, so it lies at that level.
  const nested = (depth: number): unknown => (depth === 0 ? { __kind: 'deep' } : [nested(depth - 1)])
  expect([kindSlugsInValue(nested(8)).length, kindSlugsInValue(nested(9)).length]).toEqual([1, 0])
  expect(kindSlugsInValue(Array.from({ length: 6 }, () => ({ __kind: ' a ' })))).toHaveLength(5)
  // The list and its 2000 zeros use up all 2001 visits, so the last item isn't reached.
  expect(kindSlugsInValue([...new Array(2000).fill(0), { __kind: 'late' }])).toEqual([])
  const envelope = envelopeOf({}, { a: { kind: 'known' } })
  // The root and `a` match the envelope, and the blank kind under `constructor` names nothing,
  // which leaves `b`.
  const value = { __kind: 'quiz_set', a: { __kind: 'known' }, b: { __kind: 'stray' }, constructor: { __kind: ' ' } }
  expect(strayKindSlugs(value, envelope)).toEqual([{ slug: 'stray', path: 'b' }])
})

test('answers without a kind', () => {
  // Of these, just the lone object with a blank kind passes. A named kind, a list, and text behind
  // the object are refused.
  const texts = [' {"__kind":" "} ', '{"__kind":"a"}', '[{}]', '{"a":1} b']
  expect(texts.map(parseKindlessAnswer)).toEqual([{ __kind: ' ' }, null, null, null])
  const blocks = [
    { outputSchema: { a: 1 } },
    { outputSchema: {} },
    { metadata: { structured_answer: true } },
    { serverData: { structured_answer: 1 } },
  ]
  expect(blocks.map(isStructuredAnswerBlock)).toEqual([true, false, true, false])
})

test('a bridge maps each envelope once, and only when its value is ready', () => {
  const map = vi.fn((value: unknown) => ({ old: value }))
  const bridge = createLegacyBridge('quiz_set', map)
  const envelope = envelopeOf({ value: { a: 1 } })
  expect([bridge(envelope), bridge(envelope)]).toEqual([{ old: { a: 1 } }, { old: { a: 1 } }])
  // Has to come before the provisional bridge below, which calls the same mock again.
  expect(map).toHaveBeenCalledOnce()
  const streaming = envelopeOf({ status: 'streaming', value: {} })
  expect(bridge(streaming)).toBeUndefined()
  expect(createLegacyBridge('quiz_set', map, { provisional: true })(streaming)).toEqual({ old: {} })
  const fails = () => {
    throw new Error('no')
  }
  // Another bridge has already mapped this envelope, yet its result isn't used here: each bridge
  // goes by its own map.
  expect(createLegacyBridge('quiz_set', fails)(envelope)).toBeUndefined()
})

test('slugs of tables, and labels', () => {
  // The letter at the end matters, since the upper-case id would otherwise be the same text.
  const id = '00000000-0000-4000-8000-00000000000a'
  expect([`table:${id}`, `table:${id.toUpperCase()}`, id].map(isTableKindSlug)).toEqual([true, false, false])
  expect(titleCaseLabel('quiz_set')).toBe('Quiz Set')
})

test('a kind is known by other names, and so are its fields', () => {
  const aliased = ['done', 'completed'].map((name) =>
    applyDiscriminatorAliases({ [name]: true, text: 'a' }, 'checklist_item'),
  )
  expect(aliased).toEqual([
    { checked: true, title: 'a' },
    { checked: true, title: 'a' },
  ])
  // The field's own name wins over an alias, and the alias is dropped even though its value
  // differs.
  expect(applyDiscriminatorAliases({ done: true, checked: false }, 'checklist_item')).toEqual({ checked: false })
  const other = { done: true }
  // The same object comes back, not a copy, when the kind has no aliases.
  expect(applyDiscriminatorAliases(other, 'constructor')).toBe(other)

  const seen: string[] = []
  const definitions = expandDiscriminatorAliases([
    {
      kind: 'checklist_item',
      schema: { kind: 'checklist_item', fields: { checked: { type: 'boolean', required: true } } },
      discriminatorAliases: ['platform_record', 'todo'],
      toLegacyServerData: ({ root }) => seen.push(root.kind),
    },
    { kind: 'list', schema: { kind: 'list', fields: { items: { type: 'array', itemKinds: ['checklist_item'] } } } },
  ])
  expect(definitions.map(({ kind, schema }) => [kind, schema])).toEqual([
    [
      'checklist_item',
      {
        kind: 'checklist_item',
        fields: { checked: { type: 'boolean' }, done: { type: 'boolean' }, completed: { type: 'boolean' } },
      },
    ],
    ['todo', { kind: 'todo', fields: { checked: { type: 'boolean', required: true } } }],
    ['list', { kind: 'list', fields: { items: { type: 'array', itemKinds: ['checklist_item', 'todo'] } } }],
  ])
  // The alias's definition hands the shared function an envelope with the main kind's name.
  definitions[1]?.toLegacyServerData?.(envelopeOf({ kind: 'todo' }))
  expect(seen).toEqual(['checklist_item'])
})
