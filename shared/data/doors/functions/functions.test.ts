/*
 * Tests `call`, `callAll` and `callPaged` against a scripted database that records what is sent
 * and answers as each test tells it. The tests cover refusals made before sending, the choice of
 * organization, shared reads, full pages, repeats and the query of a paged read. `fn` supplies the
 * declaration, and each test changes only the facts it is about.
 */
import { expect, test } from 'vitest'
import type { Db } from '../../connection/db'
import { consoleLines } from '../../testing/console'
import { refusal, type ScriptedOptions, scriptedDb } from '../../testing/scripted-db'
import type { FunctionDoor } from '../declarations'
import { call } from './call'
import { callAll, callPaged } from './paged'

/**
 * With no `mayWrite`, `returnsSet` or `organizationArg` by default, the branches for them stay off
 * until a test sets them.
 */
const fn = (facts: Partial<FunctionDoor> = {}): FunctionDoor => ({
  schema: 'app',
  name: 'f',
  roles: ['authenticated', 'service_role'],
  registered: true,
  ...facts,
})

const VISITOR = { signedOut: () => true }
const SIGNED_OUT = 'needs a session: the visitor is signed out (it runs for signed-in callers only)'
const creating = fn({ organizationArg: 'p_org' })

// Each row holds a part of the expected message, the call, and options for the connection. Without
// options it acts as a signed-in user.
test.for<[string, (db: Db) => Promise<unknown>, ScriptedOptions?]>([
  [`call app.f: ${SIGNED_OUT}`, (db) => call(db, fn(), {}), VISITOR],
  ['call app.f: not executable by authenticated (executable by: nobody)', (db) => call(db, fn({ roles: [] }), {})],
  [
    'call app.f: not executable by service_role (executable by: anon, authenticated)',
    (db) => call(db, fn({ roles: ['anon', 'authenticated'] }), {}),
    { role: 'service' },
  ],
  [
    'call app.f: it may write, so it is never sent as a read',
    (db) => call(db, fn({ mayWrite: true }), {}, { read: true }),
  ],
  ['or the call names p_org with its reason', (db) => call(db, creating, { p_org: null })],
  ['call app.f: a service call names its p_org', (db) => call(db, creating, {}), { role: 'service' }],
  [`callAll app.f: ${SIGNED_OUT}`, (db) => callAll(db, fn(), {}, { order: [] }), VISITOR],
  [
    'a paged read needs an order ending on a key (or "function": its own ORDER BY)',
    (db) => callAll(db, fn(), {}, { order: [] }),
  ],
  ['column a;b is not a column name', (db) => callAll(db, fn(), {}, { order: 'function', columns: ['a;b'] })],
  ['embed a:b is not a relation expression', (db) => callAll(db, fn(), {}, { order: 'function', embed: { a: 'b' } })],
  ['limit is a count of rows (1 or more)', (db) => callAll(db, fn(), {}, { order: 'function', limit: 0 })],
  ['callPaged app.f: range is row offsets, to >= from >= 0', (db) => callPaged(db, 'app', 'f', {}, { range: [5, 4] })],
  ['callPaged app.f: range is row offsets', (db) => callPaged(db, 'app', 'f', {}, { range: [0, 1.5] })],
])('refused before the wire: %s', async ([words, open, options]) => {
  const { db, sent } = scriptedDb(undefined, options)
  await expect(open(db)).rejects.toMatchObject({ name: 'DoorRefusedError', message: expect.stringContaining(words) })
  // Nothing recorded shows that the refusal came before any request, not from the response.
  expect(sent).toEqual([])
})

test('a function for visitors runs for everybody', async () => {
  // `anon` is the only role listed, yet the signed-in connection may run the function as well.
  for (const options of [VISITOR, {}])
    expect(await call(scriptedDb(() => 1, options).db, fn({ roles: ['anon'] }), {})).toBe(1)
})

test('a creating call that names no organization gets the active one', async () => {
  const { db, sent } = scriptedDb(undefined, { organization: () => 'active' })
  // The empty string counts as no organization and is replaced; `named` goes out unchanged.
  for (const p_org of ['', 'named']) await call(db, creating, { p_org })
  expect(sent.map(({ body }) => body)).toEqual([{ p_org: 'active' }, { p_org: 'named' }])
})

test('reads join while their arguments fit in an address; longer ones go as POST, with one warning', async () => {
  const warnings = consoleLines('warn')
  const { db, sent } = scriptedDb()
  // The array `[1]` adds 3 characters as JSON, so the lengths are 4,000 twice and 4,001 twice. The
  // first pair shares one GET, and the second goes out as two separate POSTs.
  const asks = [3997, 3997, 3998, 3998].map((length) =>
    call(db, fn(), { a: 'x'.repeat(length), b: [1] }, { read: true }),
  )
  await Promise.all(asks)
  // Sorted, so that the test does not depend on the order of sending.
  expect(sent.map(({ method }) => method).sort()).toEqual(['GET', 'POST', 'POST'])
  expect(warnings).toEqual([[expect.stringMatching(/^call app.f: its arguments are too long for an address/)]])
})

test('a full response may be cut off, so it is refused', async () => {
  // Answers with as many zeros as the `rows` argument asks for.
  const { db } = scriptedDb(({ body }) => Array(Reflect.get(Object(body), 'rows')).fill(0))
  expect(await call(db, fn({ returnsSet: true }), { rows: 999 })).toHaveLength(999)
  // Without `returnsSet` the array is a single value, so its length says nothing about a cut-off.
  expect(await call(db, fn(), { rows: 1000 })).toHaveLength(1000)
  await expect(call(db, fn({ returnsSet: true }), { rows: 1000 })).rejects.toThrow(
    '1000 rows may be a cut-off set; use callAll',
  )
  await expect(call(db, fn({ returnsSet: true, mayWrite: true }), { rows: 1000 })).rejects.toThrow(
    'it ran and saved its changes',
  )
})

test('a refusal of the visitor is asked again when a session has arrived meanwhile', async () => {
  // The first request has index 0, which is falsy, so it gets the refusal; the second is answered
  // with its index, 1.
  const { db } = scriptedDb((_, index) => index || refusal(401, '42501', 'Permission denied for function f'))
  expect(await call(db, fn(), {})).toBe(1)
})

test('with `askAgain: false`, a rollback is returned at once', async () => {
  const { db, sent } = scriptedDb(() => refusal(500, '40001'))
  await expect(call(db, fn(), {}, { askAgain: false })).rejects.toMatchObject({ code: '40001', status: 500 })
  await expect(callPaged(db, 'app', 'f', {}, { range: [0, 1], askAgain: false })).rejects.toMatchObject({
    code: '40001',
  })
  // Two requests for two calls: neither door repeated its own.
  expect(sent).toHaveLength(2)
})

test("the first rows of a set in the function's own order, with an embed", async () => {
  const { db, sent } = scriptedDb()
  // No columns are named, so `*` is put before the embed. A `limit` of 5 asks for one window from
  // offset 0, and no count is needed for it.
  await callAll(db, fn(), {}, { order: 'function', embed: { a: 'b(c)' }, limit: 5, where: (rows) => rows.eq('d', 1) })
  expect(sent).toMatchObject([{ query: 'select=*,a:b(c)&d=eq.1&offset=0&limit=5' }])
  expect(sent[0]?.headers.prefer).not.toContain('count')
})
