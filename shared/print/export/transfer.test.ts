/*
 * Runs payloads through capture and projection, and checks what is left, which omissions are noted
 * and which error codes come out. The helper project joins the two steps as a caller would, so the
 * tests cover rules, columns and limits together. Registrations, pointers and artifacts are tested
 * directly.
 */
import { exactNumber } from '@quendal/rich-content/json-text/format/exact-numbers'
import { expect, test } from 'vitest'
import {
  applyProjection,
  captureSnapshot,
  checkRegistrations,
  freezeArtifact,
  readPointer,
  type TransferColumn,
  type TransferLimits,
  type TransferPayload,
  type TransferRule,
} from '.'

/**
 * The path follows from the id, so a test states one only where the value lies elsewhere.
 */
const column = (id: string, more: Partial<TransferColumn> = {}): TransferColumn => ({
  id,
  label: id,
  path: `/${id}`,
  visible: true,
  ...more,
})

function project(payload: TransferPayload, rules: readonly TransferRule[] = [], limits?: TransferLimits) {
  return applyProjection(captureSnapshot(payload, { limits }).snapshot, { rules })
}

const excluded = (path: string) => ({ path, reason: 'excluded' })

// The typed cell of salary is held twice, at /typed through its column and under its own key in
// the row. That of pin has no column at all and is found by its key.
test('a withheld column leaves with all that repeats its value', () => {
  const { payload, omissions } = project({
    kind: 'rows',
    columns: [
      column('name'),
      column('salary', { classification: 'secret' }),
      column('salary:sheet-cell', { path: '/typed', visible: false }),
      column('pin', { exportable: false }),
    ],
    rows: [
      { name: 'Ada', salary: 900, typed: { t: 'n', v: 900 }, 'salary:sheet-cell': 900, pin: 1, 'pin:sheet-cell': 1 },
      { name: 'Ben' },
    ],
  })
  expect(payload).toEqual({ kind: 'rows', columns: [column('name')], rows: [{ name: 'Ada' }, { name: 'Ben' }] })
  // The order is that of the keys in the first row. The second row holds none of these places, so
  // it adds nothing.
  const paths = ['/salary', '/typed', '/salary:sheet-cell', '/pin', '/pin:sheet-cell']
  expect(omissions).toEqual(paths.map(excluded))
})

// Here the rule names the place and the column itself may leave. It therefore stays in the list,
// but without its schema.
test('a rule for a field takes its typed cell and its schema along', () => {
  const { payload } = project(
    {
      kind: 'rows',
      columns: [column('pay', { path: '/a/pay', schema: { max: 900 } }), column('pay:sheet-cell', { path: '/cell' })],
      rows: [{ a: { pay: 900, 'pay:sheet-cell': 900, role: 'cook' }, cell: 900 }],
    },
    [{ target: 'row', path: '/a/pay' }],
  )
  expect(payload).toMatchObject({ rows: [{ a: { role: 'cook' } }] })
  // Searching the whole text also covers the columns, where the schema's max would give the value
  // away.
  expect(JSON.stringify(payload)).not.toContain('900')
})

// List positions count before anything is removed: without /1, the list 1, 2, 3 becomes 1, 3. The
// empty path stands for the whole value.
test.for<[TransferPayload, string, unknown]>([
  [{ kind: 'text', text: 'a', language: ' py ' }, '', { kind: 'text', text: '', language: 'py' }],
  [{ kind: 'json', value: [1, 2, 3] }, '/1', { kind: 'json', value: [1, 3] }],
  [{ kind: 'json', value: 1 }, '', { kind: 'json', value: null }],
  [
    { kind: 'registered', format: 'x', value: { 'a/b': 1, c: 2 } },
    '/a~1b',
    { kind: 'registered', format: 'x', value: { c: 2 } },
  ],
])('%j without "%s"', ([payload, path, projected]) => {
  expect(project(payload, [{ target: 'payload', path }])).toMatchObject({
    payload: projected,
    omissions: [excluded(path)],
  })
  // Both statements are needed to let a place through; one alone would still withhold it.
  const shown = { target: 'payload', path, exportable: true, classification: 'ordinary' } as const
  expect(project(payload, [shown]).omissions).toEqual([])
})

// Each emoji takes two UTF-16 units, so a limit of 3 that counted units would cut the second one
// in half. Three whole emoji have to stay.
test('limits cut by whole characters and rows, and say so', () => {
  const rows = Array.from({ length: 5 }, () => ({ a: '😀😀😀😀', b: [1, 2, 3], c: { d: { e: 1 } } }))
  const limits = { maxRows: 2, maxStringChars: 3, maxArrayItems: 1, maxDepth: 2 }
  const { payload, omissions, coverage } = project({ kind: 'rows', columns: [], rows }, [], limits)
  // The row itself counts as depth 0, so c is at 1, d at 2, and e at 3 goes beyond the limit and
  // becomes null.
  expect(payload).toEqual({
    kind: 'rows',
    columns: [],
    rows: Array(2).fill({ a: '😀😀😀', b: [1], c: { d: { e: null } } }),
  })
  // The counts tell what was lost: 5 - 2 rows, 4 - 3 characters and 3 - 1 items. Only the start of
  // the list is compared, since the second row is cut in the same way.
  expect(omissions.slice(0, 4)).toEqual([
    { path: '/rows', reason: 'truncated', count: 3 },
    { path: '/rows/0/a', reason: 'truncated', count: 1 },
    { path: '/rows/0/b', reason: 'truncated', count: 2 },
    { path: '/rows/0/c/d/e', reason: 'truncated' },
  ])
  expect(coverage).toEqual({ status: 'partial', included: 2, total: 5, reason: 'Source export limit applied' })
  // An exact number is an object in memory but counts as a plain value, so even a depth of 0
  // leaves it whole.
  expect(project({ kind: 'json', value: exactNumber('12345678901234567890') }, [], { maxDepth: 0 }).omissions).toEqual(
    [],
  )
})

// The first case has a rule for rows on a JSON payload: pointers are checked before rules are
// sorted by target. The casts to never let wrong shapes past the type checker to reach the checks
// at run time. In the last case the getter isn't enumerable and must be found all the same.
test.for<[string, () => unknown]>([
  ['invalid-path', () => project({ kind: 'json', value: 1 }, [{ target: 'row', path: 'a' }])],
  ['invalid-path', () => project({ kind: 'rows', columns: [column('a', { path: '/~2' })], rows: [] })],
  ['invalid-row', () => project({ kind: 'rows', columns: [], rows: [[] as never] })],
  ['invalid-limit', () => project({ kind: 'json', value: 1 }, [], { maxRows: 1.5 })],
  ['invalid-payload', () => project({ kind: 'other' } as never)],
  ['duplicate-registration', () => project({ kind: 'rows', columns: [column('a'), column('a')], rows: [] })],
  ['duplicate-registration', () => checkRegistrations([{ id: ' ' }])],
  ['unsupported-registration-metadata', () => checkRegistrations([{ id: 'a', at: new Date() }])],
  [
    'unsupported-registration-metadata',
    () => checkRegistrations([Object.defineProperty({ id: 'a' }, 'b', { get: () => 1 })]),
  ],
])('%s', ([code, run]) => {
  expect(run).toThrow(expect.objectContaining({ code }))
})

// Inherited members such as toString don't count as values, and a pointer that goes on below a
// number finds nothing.
test.for<[string, unknown]>([
  ['', { 'a/b': [{ '~': 1 }] }],
  ['/a~1b/0/~0', 1],
  ['/toString', undefined],
  ['/a~1b/0/~0/x', undefined],
])('the value at "%s" is %j', ([pointer, value]) => {
  expect(readPointer({ 'a/b': [{ '~': 1 }] }, pointer)).toEqual(value)
})

test('who reads the bytes of a file can not change them', () => {
  const given = new Uint8Array([1, 2])
  const file = { filename: 'a', mime: 'b', bytes: given }
  const artifact = freezeArtifact({ snapshotId: '', draftRevision: 0, format: '', plainText: '', file, omissions: [] })
  // Changes the source after freezing, then a copy that was read. The next read must show neither.
  given[0] = 9
  artifact.file?.bytes.fill(7)
  expect(artifact.file?.bytes).toEqual(new Uint8Array([1, 2]))
})
