/*
 * Pins down the rules for context values as tables of cases: how the layers decide, how saved
 * rules are looked up, how values are measured and written, and how a receipt is compared and
 * shown. Most cases build a row with `rowOf` and change one thing, so the expected result shows
 * the effect of that change alone. Several use keys such as '__proto__', which plain object access
 * would get wrong.
 */
import { expect, test } from 'vitest'
import {
  applyReceiptToRows,
  attachmentContextKey,
  buildContextWire,
  type ContextReceipt,
  type ContextRow,
  type ContextRuleLayers,
  compareReceipt,
  contextValueChars,
  contextValueWire,
  formatChars,
  hasNothingToSend,
  isServerResolved,
  judgeContextReceipt,
  lookupSavedRuleFor,
  receiptRowToResolved,
  resolveContextRow,
  resolveContextRule,
  type SavedRules,
  sentReceiptRows,
  serverDefaultMax,
  systemRowsToResolved,
  withheldKeys,
} from '.'

const ID = '0123abcd-0000-4000-8000-000000000001'
const declared = { declared: true }

// Cases without `chars` have an unknown size, so an included row ends as 'on_request' there, as
// with the agent that wants it. The first case sits exactly on the limit, 200 of 200, and is still
// inline. A person's limit of -1 is no valid one, and the default of 200 stays.
test.each<[string, ContextRuleLayers, [include: boolean, by: string, limit: number, by: string, delivery: string]]>([
  ['nothing said', { chars: 200 }, [true, 'default', 200, 'default', 'inline']],
  ['an unknown size', { chars: null }, [true, 'default', 200, 'default', 'on_request']],
  [
    'a tie of page and agent',
    { chars: 9, agent: { ...declared, max_inline_chars: 50 }, surface: { max_inline_chars: 50 } },
    [true, 'default', 50, 'agent', 'inline'],
  ],
  [
    'a smaller limit of the page',
    { chars: 9, agent: { ...declared, max_inline_chars: 50 }, surface: { max_inline_chars: 5 } },
    [true, 'default', 5, 'page', 'on_request'],
  ],
  [
    'delivery by request',
    { chars: 9, surface: { delivery: 'on-request' } },
    [true, 'default', 0, 'page', 'on_request'],
  ],
  ['a page that holds back', { surface: { ...declared, auto_context: false } }, [false, 'page', 200, 'default', 'off']],
  [
    'an agent that wants it',
    { agent: declared, surface: { ...declared, auto_context: false } },
    [true, 'agent', 200, 'default', 'on_request'],
  ],
  ['an agent that wants nothing', { agent: { kill_switch: true } }, [false, 'agent', 200, 'default', 'off']],
  ["the page's own", { surface: { own: true }, user: { include: true } }, [false, 'page', 200, 'default', 'off']],
  ['a person who says no', { user: { include: false, max_inline_chars: -1 } }, [false, 'you', 200, 'default', 'off']],
  [
    'a person who wants no text',
    { chars: 1, user: { max_inline_chars: 0 } },
    [true, 'default', 0, 'you', 'on_request'],
  ],
  [
    'a value that says who asks',
    { identity: true, chars: 1, agent: { kill_switch: true }, surface: { own: true, delivery: 'on_request' } },
    [true, 'default', 200, 'default', 'inline'],
  ],
])('a row with %s', (_what, layers, expected) => {
  const { include, max_inline_chars: limit, delivery, decided_by: by } = resolveContextRule(layers)
  expect([include, by.include, limit, by.max_inline_chars, delivery]).toEqual(expected)
})

test('a limit above the highest one is cut', () => {
  expect(resolveContextRule({ default_max: 60_000 })).toMatchObject({ max_inline_chars: 50_000, clamped: true })
})

test("a person's rules count on their surface, on its page, or everywhere", () => {
  // Parsed from text because '__proto__' in an object literal would set the prototype instead of
  // making a key.
  const rules: SavedRules = JSON.parse(
    '{"_default":{"a":{"include":true,"max_inline_chars":5},"__proto__":{"include":false}},"notes":{"a":{"include":false}}}',
  )
  const ruleOf = (page: string | undefined, row: string, key: string) => lookupSavedRuleFor(rules, page, row, key)
  // The first result is merged field by field: the no comes from the page 'notes', and the 5 from
  // the rule for everywhere. A row that belongs to 'tasks' isn't touched by the rule for 'notes'.
  // The last lookup uses names that every object inherits, and must find nothing.
  expect([
    ruleOf('notes', '_default', 'a'),
    ruleOf('notes', 'tasks', 'a'),
    ruleOf(undefined, '_default', '__proto__'),
    ruleOf('constructor', '_default', 'toString'),
  ]).toEqual([
    { include: false, max_inline_chars: 5 },
    { include: true, max_inline_chars: 5 },
    { include: false },
    null,
  ])
})

const reference = (type: string) => ({ envelope: 'resource_ref', resource_type: type, resource_id: ID })

// The type of a reference is trimmed before it is looked up. A source sets the limit only while
// the content is missing or null: with 'x' as content the same kind of file has no usual limit.
test.each<[unknown, number | null]>([
  ['text', null],
  [{ a: 1 }, null],
  [reference(' file '), 50_000],
  [reference('task'), 0],
  [{ content: 'x', default_max_inline_chars: 7 }, 7],
  [{ content: 'x', source: { kind: 'file' } }, null],
  [{ source: { kind: 'url' } }, 6000],
  [{ source: { kind: 'record', extra: { resource_type: 'task' } } }, 0],
  [{ content: null, source: { kind: 'processed_document' } }, 50_000],
])('the usual limit of %j is %j', (value, limit) => expect(serverDefaultMax(value)).toBe(limit))

// An id is recognised in capitals, with spaces, in braces and with the `urn:uuid:` prefix. The key
// matters as well: the same id under 'project' is a plain value.
test.each<[string, unknown, boolean]>([
  ['project_id', ` {urn:uuid:${ID.toUpperCase()}} `, true],
  ['project_id', ' ', false],
  ['project', ID, false],
  ['task', { content: { __kind: 'resource_ref' } }, true],
])('the service looks up "%s" with %j: %s', (key, value, isResolved) => {
  expect(isServerResolved(key, value)).toBe(isResolved)
})

// The emoji counts once although it takes two UTF-16 units. The object counts 12 because it is
// measured as JSON indented by two spaces; without them it would be 7. A bigint is included
// because `JSON.stringify` throws on it.
test.each<[unknown, number]>([
  ['a💧', 2],
  [{ a: 1 }, 12],
  [null, 0],
  [10n, 2],
])('the size of %s is %i', (value, chars) => expect(contextValueChars(value)).toBe(chars))

// The number 0 is a value and must be sent, unlike a blank text or an empty object. Empty content
// is fine if a source is named from which it can come.
test.each<[unknown, boolean]>([
  [' ', true],
  [[], true],
  [{}, true],
  [{ content: ' ' }, true],
  [{ content: '', source: { kind: 'file' } }, false],
  [{ __kind: 'x' }, false],
  [0, false],
])('%j has nothing to send: %s', (value, isEmpty) => expect(hasNothingToSend(value)).toBe(isEmpty))

// The page's limit replaces the value's own 9, but -1 is invalid and leaves it. One unfamiliar
// field, `more`, means that the object is no envelope, so it is wrapped whole. Reserved keys and
// ids travel bare, without label or limit.
test.each<[string, unknown, number | undefined, unknown]>([
  ['note', 'x', 5, { content: 'x', type: 'text', label: 'Note', max_inline_chars: 5 }],
  [
    'note',
    { content: 'x', max_inline_chars: 9, label: 'Own' },
    5,
    { content: 'x', type: 'text', label: 'Own', max_inline_chars: 5 },
  ],
  [
    'note',
    { content: 'x', max_inline_chars: 9 },
    -1,
    { content: 'x', type: 'text', label: 'Note', max_inline_chars: 9 },
  ],
  ['note', { content: 'x', more: 1 }, undefined, { content: { content: 'x', more: 1 }, type: 'text', label: 'Note' }],
  ['window_forms', ['x'], 5, ['x']],
  ['project_id', ID, 5, ID],
])('the value of "%s" %j with the limit %s travels as %j', (key, value, pageLimit, wire) => {
  // The field is left out, not set to undefined, so the case without a limit really has none.
  const limit = pageLimit === undefined ? {} : { pageLimit }
  expect(contextValueWire(key, value, { label: 'Note', type: 'text', ...limit })).toEqual(wire)
})

/**
 * Unchanged, this is an included row of 5 characters with the usual limit of 200, thus 'inline'.
 */
const rowOf = (row: Partial<ContextRow>, rules: SavedRules = {}, cap?: number) =>
  resolveContextRow({ key: 'note', label: 'Note', origin: 'page', value: 'Hello', ...row }, rules, cap)

test('rows are written by their keys, and what is kept back is named once', () => {
  const off = { surface: { own: true } }
  // 'b' is held back on two surfaces and must still be named once. 'empty' has no value, so it
  // counts neither as sent nor as held back.
  const rows = [
    rowOf({}),
    rowOf({ key: '__proto__', value: 1 }),
    rowOf({ key: 'b', layers: off }),
    rowOf({ key: 'b', layers: off, surfaceKey: 'x' }),
    rowOf({ key: 'empty', value: undefined, layers: off }),
  ]
  // Compared as entries, since an expected object literal with '__proto__' wouldn't have that key.
  expect(Object.entries(buildContextWire(rows))).toEqual([
    ['note', { content: 'Hello', label: 'Note' }],
    ['__proto__', { content: 1, label: 'Note' }],
  ])
  expect(withheldKeys(rows)).toEqual(['b'])
})

/**
 * Agrees in every field with what `rowOf({})` resolves to, so each override below is the only
 * difference.
 */
const RECEIPT_ROW = { key: 'note', include: true, max_inline_chars: 200, delivery: 'inline', chars: 5 }
const unknownAgent = { layers: { agent: { unknown: true } } }

// Fields of the wrong type count as not told, so they raise nothing. A vanished value is reported
// once, without its odd limit of 1, because limits of consumed values aren't compared. The longer
// text raises nothing either: 500 is over 200, so 'on_request' is right for the size that the
// service counted.
test.each<[string, Partial<ContextRow>, object | null, ContextReceipt, [field: string, actual: unknown][]]>([
  ['the same', {}, {}, {}, []],
  ['nothing', {}, null, {}, [['missing', null]]],
  ['no fields', {}, { include: null, max_inline_chars: '5', delivery: 7, chars: null }, {}, []],
  [
    'less',
    {},
    { include: false, delivery: 'off' },
    {},
    [
      ['include', false],
      ['delivery', 'off'],
    ],
  ],
  ["the agent's no", unknownAgent, { include: false, decided_by: { include: 'agent' } }, {}, []],
  ['a value that vanished', {}, { consumed_as: 'unaccounted', max_inline_chars: 1 }, {}, [['missing', 'unaccounted']]],
  [
    'an empty expansion',
    {},
    { consumed_as: 'expanded', consumed_into: [] },
    {},
    [['missing', 'expanded_into_nothing']],
  ],
  ['another limit', {}, { max_inline_chars: 100 }, {}, [['max_inline_chars', 100]]],
  ['the limit of a held copy', {}, { max_inline_chars: 100, delivery: 'held_copy' }, {}, []],
  ['a block', {}, { blocked_by: 'self_check', delivery: 'off' }, {}, [['delivery', 'off']]],
  ['a longer text', {}, { chars: 500, delivery: 'on_request' }, {}, []],
  ['a model without context', {}, { delivery: 'off' }, { model_reads_context: false }, []],
  ['a rule of the person', {}, { user_rule: { include: true, other: 1 } }, {}, [['user_rule', { include: true }]]],
])('the receipt tells of %s', (_what, row, told, receipt, expected) => {
  // For the case without a row, the receipt still holds a null and a row whose key is a number.
  // Both must be passed over, and the page's row is then missing.
  const rows = told ? [{ ...RECEIPT_ROW, ...told }] : [null, { key: 5 }]
  const { mismatches } = compareReceipt([rowOf(row)], { rows, ...receipt })
  expect(mismatches.map(({ field, actual }) => [field, actual])).toEqual(expected)
})

test('a limit that was cut may be cut again by the service', () => {
  // 900 is asked for and cut to 500, so the row is marked as clamped.
  const row = rowOf({ layers: { default_max: 900 } }, {}, 500)
  const compare = (limit: number) =>
    compareReceipt([row], { cap: 700, rows: [{ ...RECEIPT_ROW, max_inline_chars: limit }] }).mismatches.length
  // Both ends of the range from 500 to 700 fit, and one step outside either end is a mismatch.
  expect([500, 700, 499, 701].map(compare)).toEqual([0, 0, 1, 1])
})

test('each row of the receipt answers for one row, best on its own surface', () => {
  // The first two rows find their own surfaces, 'b' and 'a'. The third has no partner on the
  // default surface and takes the first one left, 'c', so only 'd' remains for the service.
  const rows = [rowOf({ surfaceKey: 'b' }), rowOf({ surfaceKey: 'a' }), rowOf({})]
  const told = ['a', 'b', 'c', 'd'].map((surface) => ({ ...RECEIPT_ROW, surface_key: surface, label: surface }))
  const { mismatches, systemRows } = compareReceipt(rows, { rows: told })
  expect([mismatches, systemRows.map(({ label }) => label)]).toEqual([[], ['d']])
  // A receipt row without a surface belongs to the default one, which is where the third row
  // lives.
  expect(applyReceiptToRows(rows, { rows: [{ key: 'note', delivered: { chars: 3 } }] })[2]?.delivered).toEqual({
    chars: 3,
  })
})

test('a verdict drops what does not matter, and tells a late rule from a wrong one', () => {
  // The first row also differs in delivery, 'on_request' against 'inline'. That is dropped,
  // because the receipt doesn't say that the model reads context.
  const receipt = {
    rows: [
      { ...RECEIPT_ROW, delivery: 'on_request', user_rule: { include: true } },
      { key: 'x', client_sent_excluded: true },
    ],
    rules_error: 'unreadable',
  }
  // The person's rule is unknown to the page and so counts as late, not wrong. The other two
  // findings come from the receipt itself: 'x' has no row here, and '*' stands for all rules.
  expect(judgeContextReceipt([rowOf({})], receipt)).toEqual({
    mismatches: [
      { key: 'x', field: 'include', expected: false, actual: 'sent' },
      { key: '*', field: 'user_rule', expected: 'read', actual: 'unreadable' },
    ],
    ruleLag: [{ key: 'note', field: 'user_rule', expected: null, actual: { include: true } }],
  })
  expect(judgeContextReceipt(null, {})).toEqual({ mismatches: [], ruleLag: [] })
})

test('rows of the receipt show what the model got', () => {
  const organization = { key: 'organization', include: true, delivered: { chars: 10 }, delivery: 'server' }
  const blocks = [{ id: 'organization_catalog', delivered: { chars: 30 } }, { id: 'other' }]
  // 10 of the row and 30 of its catalog make 40. The block 'other' belongs to no row and isn't
  // counted.
  expect(receiptRowToResolved(organization, blocks)).toMatchObject({
    chars: 40,
    origin: 'system',
    deliveredBlocks: [blocks[0]],
  })
  const [own] = applyReceiptToRows([rowOf({ key: 'organization' })], { rows: [organization], blocks })
  // Only the total size includes the block; `delivered` stays as the service told it.
  expect(own).toMatchObject({ chars: 40, delivered: { chars: 10 } })
  const file = { key: 'attached_file_1', origin: 'client', surface_key: 'notes' }
  // The same row is shown in two ways: by its surface it is the page's, but among the rows that
  // the page didn't send, the prefix of its key makes it an attachment.
  expect([receiptRowToResolved(file).origin, systemRowsToResolved([file])[0]?.origin]).toEqual(['page', 'attached'])
  // The last row has a size but tells nothing of what was delivered. Since another row does, it is
  // dropped.
  expect(sentReceiptRows([organization, { ...organization, delivery: 'off' }, { key: 'x', chars: 5 }])).toEqual([
    organization,
  ])
})

// A round trip: the layers rebuilt from a receipt go through the rules again and must give the
// same inclusion, limit and deciders. Delivery isn't compared, as the layers hold no size.
test.each<[Record<string, unknown>]>([
  [{ include: false, delivery: 'off', decided_by: { include: 'page', max_inline_chars: 'page' }, max_inline_chars: 7 }],
  [{ include: true, decided_by: { include: 'agent', max_inline_chars: 'agent' }, max_inline_chars: 9 }],
  [{ include: false, decided_by: { include: 'agent', max_inline_chars: 'default' }, max_inline_chars: 9 }],
])('the layers of a shown row lead to its decision again: %j', (told) => {
  const { layers = {}, include, max_inline_chars: limit, decided_by: by } = receiptRowToResolved({ key: 'k', ...told })
  expect(resolveContextRule(layers)).toMatchObject({ include, max_inline_chars: limit, decided_by: by })
})

test('a key for any two texts, and sizes for people', () => {
  // Characters outside the plain set become the hex of their UTF-8 bytes, so 'ü' gives two groups.
  // The separator between the two texts is escaped as `_3a`, which a colon within a text would
  // need as well.
  expect(attachmentContextKey('a/ü', 'B-1')).toBe('attached_resource_a_2f_c3_bc_3aB-1')
  // An unknown size shows a dash, while 0, a negative number and NaN all show as 0. From the
  // thousands on, one decimal is kept, as in 1.2k.
  expect([undefined, null, 0, -5, Number.NaN, 900, 1200].map(formatChars)).toEqual([
    '—',
    '—',
    '0',
    '0',
    '0',
    '900',
    '1.2k',
  ])
})
