// The rules as a caller meets them: what a door sends, or in which words it refuses before it sends anything.
import { describe, expect, test } from 'vitest'
import type { Db } from '../../connection/db'
import type { Where } from '../../rest/client'
import { consoleLines } from '../../testing/console'
import { type ScriptedOptions, scriptedDb, tableWith } from '../../testing/scripted-db'
import type { TableDoor } from '../declarations'
import { archive, count, insert, listAll, page, read, remove, update, updateWhere } from '../table'
import type { PageWindow, ReadOptions } from '../table/options'
import { assertDoor, type DoorOperation } from './open-doors'
import { isSecretColumn } from './secret-columns'

type Facts = Partial<TableDoor>

/**
 * The unknown reader has no signedOut at all. Rules that need certainty, such as leaving out the
 * filter on deleted_at, do not take it for a visitor, while the ordering rule allows for its being
 * one.
 */
const READERS = {
  person: { signedOut: () => false },
  visitor: { signedOut: () => true },
  unknown: {},
  service: { role: 'service' },
} satisfies Record<string, ScriptedOptions>
type Reader = keyof typeof READERS

/** The query of the door's first request, or the message of its refusal. */
async function outcome(reader: Reader, open: (db: Db) => unknown): Promise<string | undefined> {
  // Every request is answered with an empty list, since these tests look at what is sent and not
  // at what comes back.
  const { db, sent } = scriptedDb(() => [], READERS[reader])
  try {
    await open(db)
    // Undefined when the door sent nothing and did not throw, which is how an open door shows in
    // the assertDoor cases.
    return sent[0]?.query
  } catch (refusal) {
    // A refusal has to come before the first request. A door that sent something and then threw
    // fails here, whatever its message says.
    expect(sent).toEqual([])
    return (refusal as Error).message
  }
}

// The last entry is the reason for the refusal, or undefined where the door opens. The pairs show
// how far a rule reaches: readOnly stops a person but not the service, and deletesRefused stops a
// remove but not an archive, which only writes state columns.
test.for<[Facts, Reader, DoorOperation, string | undefined]>([
  [{ type: 'deprecated' }, 'service', 'read', 'the table is deprecated — no door opens on it'],
  [{ kind: 'materialized_view' }, 'service', 'insert', 'a materialized view is read-only'],
  [{ type: 'ledger' }, 'person', 'insert', undefined],
  [{ type: 'ledger' }, 'person', 'update', 'a ledger table opens only read, insert doors to a client'],
  [{ type: 'system', readOnly: true }, 'service', 'update', undefined],
  [{ type: 'reference' }, 'person', 'insert', 'a reference table opens only read doors to a client'],
  [{ readOnly: true }, 'person', 'archive', 'the table is read-only to clients (client_read_only)'],
  [{ deletesRefused: true }, 'person', 'remove', 'clients may not delete from this table (client_deletes_refused)'],
  [{ deletesRefused: true }, 'person', 'archive', undefined],
])('on %j a %s opens %s', async ([facts, reader, operation, reason]) => {
  const refusal = await outcome(reader, (db) => assertDoor(db, tableWith(facts), operation))
  // An open door stays undefined; a reason gets the door's name in front, as in "update app.notes:
  // a ledger table opens only read, insert doors to a client".
  expect(refusal).toBe(reason && `${operation} app.notes: ${reason}`)
})

test('secrets are told by their names', () => {
  const secret = ['token', 'credentials', 'api_key', 'webhook_secret', 'invite_token', 'my_refresh_token', 'pin_hash']
  // Near misses: a secret word inside a longer name, at the other end of it, or in another case
  // must not make the column secret.
  const open = ['entity_token', 'token_count', 'Password', 'secretary', 'my_credentials', 'file_hash', 'valid_token']
  // Comparing the filtered list with the secret names checks both directions at once: none is
  // missed and no open name is caught.
  expect([...secret, ...open].filter((column) => isSecretColumn('app.notes', column))).toEqual(secret)
  // The verdict depends on the table as well: `token` counts as secret in app.notes, but not here.
  expect(isSecretColumn('platform.entity_types', 'token')).toBe(false)
})

/**
 * A person may read three columns and a visitor one. As api_key is also secret by its name,
 * withoutSecrets leaves a person only id and name.
 */
const GRANTED = { readColumns: ['id', 'name', 'api_key'], anonColumns: ['id'] }
const BOTH_STATES = { softDelete: true, archive: 'archived_at' } as const
/**
 * The embed cases need a table that the generated maps know, because the maps say whether a
 * relation brings one row or many.
 */
const ORGANIZATIONS = { schema: 'iam', name: 'organizations' }
const NOT_READABLE = 'not readable by a signed-in person (column grants)'
const NO_COLUMN = 'is not a column name'
const NO_EMBED = 'is not a relation expression like "note_tags(id,label)"'

// An explicit `archived` wins over includeArchived, and a table without state columns gets no
// condition in either view. An organization brings many memberships, so the archived ones are
// hidden through the embed's key, as `all.deleted_at`. In the other direction a membership points
// at one organization, which comes whatever its state, so nothing is added.
test.for<[Facts, Reader, ReadOptions, string]>([
  [GRANTED, 'person', {}, 'select=id,name,api_key'],
  [GRANTED, 'visitor', {}, 'select=id'],
  [GRANTED, 'service', {}, 'select=*'],
  [GRANTED, 'person', { columns: ['id', 'email'] }, `read app.notes: email is ${NOT_READABLE}`],
  [GRANTED, 'visitor', { columns: ['name', 'email'] }, `read app.notes: name, email are ${NOT_READABLE}`],
  [GRANTED, 'person', { withoutSecrets: true }, 'select=id,name'],
  [{ openColumns: ['id'] }, 'person', { withoutSecrets: true }, 'select=id'],
  [{}, 'person', { withoutSecrets: true }, 'select=*'],
  [{}, 'person', { withoutSecrets: true, columns: ['password'] }, 'read app.notes: every column asked holds a secret'],
  [BOTH_STATES, 'person', {}, 'select=*&deleted_at=is.null&archived_at=is.null'],
  [BOTH_STATES, 'person', { includeDeleted: true }, 'select=*'],
  [
    BOTH_STATES,
    'person',
    { archived: 'archived', includeArchived: true },
    'select=*&or=(deleted_at.not.is.null,archived_at.not.is.null)',
  ],
  [{ archive: 'is_archived' }, 'person', {}, 'select=*&is_archived=not.is.true'],
  [{ archive: 'is_archived' }, 'person', { archived: 'archived' }, 'select=*&or=(is_archived.is.true)'],
  [{}, 'person', { archived: 'archived' }, 'select=*'],
  [
    ORGANIZATIONS,
    'person',
    { embed: { all: ' memberships!x(id) ' } },
    'select=*,all:memberships!x(id)&all.deleted_at=is.null',
  ],
  [ORGANIZATIONS, 'person', { embed: { all: 'memberships(id)' }, archived: 'all' }, 'select=*,all:memberships(id)'],
  [
    { schema: 'iam', name: 'memberships' },
    'person',
    { embed: { of: 'organizations(*)' } },
    'select=*,of:organizations(*)',
  ],
  [{}, 'person', { embed: { a: 'b(c(d(e)))' } }, 'select=*,a:b(c(d(e)))'],
  [{}, 'person', { columns: ['id,password'], withoutSecrets: true }, `read app.notes: column id,password ${NO_COLUMN}`],
  [{}, 'person', { columns: ['x:password'] }, `read app.notes: column x:password ${NO_COLUMN}`],
  [
    {},
    'person',
    { embed: { a: 'b!b_fkey!inner(*,x:c::text,d->>e,f(count))' } },
    'select=*,a:b!b_fkey!inner(*,x:c::text,d->>e,f(count))',
  ],
  [{}, 'person', { embed: { a: 'b(c,,d)' } }, `read app.notes: embed a:b(c,,d) ${NO_EMBED}`],
  [{}, 'person', { embed: { a: 'b(c&d)' } }, `read app.notes: embed a:b(c&d) ${NO_EMBED}`],
  [{}, 'person', { embed: { a: 'b(c(d e))' } }, `read app.notes: embed a:b(c(d e)) ${NO_EMBED}`],
  [{}, 'person', { embed: { a: 'b(c' } }, `read app.notes: embed a:b(c ${NO_EMBED}`],
  [{}, 'person', { embed: { a: 'b(c),d(e)' } }, `read app.notes: embed a:b(c),d(e) ${NO_EMBED}`],
])('a read of %j by a %s with %j', async ([facts, reader, options, expected]) => {
  const asked = await outcome(reader, (db) => read(db, tableWith(facts), 1, options))
  // Each case reads row 1, so the key's filter is taken out before comparing. A refusal does not
  // contain it and stays as it is.
  expect(asked?.replace('&id=eq.1', '')).toBe(expected)
})

// A bare value fits a key of one column, and an empty key falls back to `id`. With several columns
// the filters follow the order of the key, not that of the object: { b: 2, a: 1 } still sends a
// before b.
test.for([
  [['token'], 'a', 'select=*&token=eq.a'],
  [[], 'a', 'select=*&id=eq.a'],
  [['a', 'b'], { b: 2, a: 1 }, 'select=*&a=eq.1&b=eq.2'],
  [['a', 'b'], { a: 1 }, 'app.notes: the key names no value for b'],
  [[], { id: 1 }, 'app.notes has no key of its own: address one row by its id, not by key columns'],
] as const)('the key %j addressed by %j', async ([pk, id, expected]) => {
  expect(await outcome('person', (db) => read(db, tableWith({ pk }), id))).toBe(expected)
})

// The tiebreak takes the direction of the whole read: with orderBy b and ascending false, a is
// descending too. A direction set on a single ordering stays with it, so after x descending both a
// and b are ascending.
test.for<[Partial<PageWindow>, string]>([
  [{}, 'order=a.asc,b.asc'],
  [{ orderBy: 'b', ascending: false }, 'order=b.desc,a.desc'],
  [{ orderBy: [{ column: 'x', ascending: false, nullsFirst: false }] }, 'order=x.desc.nullslast,a.asc,b.asc'],
  [{ orderBy: 'x', tiebreakByKey: false }, 'order=x.asc'],
  [{ orderBy: 'x->>y' }, 'order=x->>y.asc,a.asc,b.asc'],
  [{ orderBy: 'x.desc,secret' }, `page app.notes: column x.desc,secret ${NO_COLUMN}`],
  [{ tiebreakByKey: false }, 'page app.notes: tiebreakByKey: false needs an orderBy'],
])('the order of a page with %j', async ([window, expected]) => {
  // Both ends of the window are included, so 2 to 4 becomes offset 2 and limit 3.
  const asked = await outcome('person', (db) => page(db, tableWith({ pk: ['a', 'b'] }), { from: 2, to: 4, ...window }))
  // Keeps only the order of a sent query. A refusal does not match the pattern and passes through
  // whole.
  expect(asked?.replace(/^select=\*&(.*)&offset=2&limit=3$/, '$1')).toBe(expected)
})

// An expected text that starts with "column" is a refusal, any other is part of the query. A path
// may go into an embed or a JSON column, and `tags.limit` is refused because the last part of a
// path is checked for request settings too.
test.for<[Where, string]>([
  [(rows) => rows.eq('tags.label', 1).match({ 'a->>b c': 1 }).or('x.eq.1'), 'tags.label=eq.1&a->>b c=eq.1&or=(x.eq.1)'],
  [(rows) => rows.eq('a)', 1), `column a) ${NO_COLUMN}`],
  [(rows) => rows.match({ 'a&b': 1 }), `column a&b ${NO_COLUMN}`],
  // The database's service takes these for something else than a filter, and would so give or change every row.
  [(rows) => rows.eq('on_conflict', 1), 'column on_conflict cannot be filtered by'],
  [(rows) => rows.eq('tags.limit', 1), 'column tags.limit cannot be filtered by'],
])('a filter by %s sends or says %s', async ([where, expected]) => {
  const window = { from: 0, to: 0, count: 'none' } as const
  // A where reaches the doors as an argument, in the window, as a piece of anyOf or among the
  // options. Each way has to lead through the same check, and the refusal has to name the door
  // that was called.
  const doors: [string, (db: Db) => unknown][] = [
    ['listAll', (db) => listAll(db, tableWith(), where, { limit: 1 })],
    ['page', (db) => page(db, tableWith(), { ...window, where })],
    ['page', (db) => page(db, tableWith(), { ...window, anyOf: [where] })],
    ['updateWhere', (db) => updateWhere(db, tableWith(), where, {})],
    ['update', (db) => update(db, tableWith(), 1, {}, { where })],
  ]
  for (const [door, open] of doors) {
    const asked = await outcome('person', open)
    // A refusal is compared whole, but a query only in part, because each door adds parameters of
    // its own.
    if (expected.startsWith('column')) expect(asked).toBe(`${door} app.notes: ${expected}`)
    else expect(asked).toContain(expected)
  }
})

// The names of warned tables are kept for as long as the module lives. If an earlier test here had
// dropped a key column of app.notes, the warning would be used up and this test would fail.
test('who may be a visitor neither orders nor filters by a column outside their grant, and is warned once', async () => {
  const warnings = consoleLines('warn')
  // The grant leaves out both the key `id` and `deleted_at`, so one table shows the rule for
  // ordering and the rule for filtering.
  const table = tableWith({ anonColumns: ['name'], softDelete: true })
  const listed = (reader: Reader) =>
    outcome(reader, (db) => listAll(db, table, undefined, { orderBy: 'name', limit: 1 }))
  // A known visitor loses both the filter on deleted_at and the tiebreak on id.
  expect(await listed('visitor')).toBe('select=name&order=name.asc&offset=0&limit=1')
  // Without certainty the filter stays, because rows that are not hidden would be the worse
  // mistake, but the tiebreak goes.
  expect(await listed('unknown')).toBe('select=*&deleted_at=is.null&order=name.asc&offset=0&limit=1')
  expect(await listed('person')).toBe('select=*&deleted_at=is.null&order=name.asc,id.asc&offset=0&limit=1')
  // Two of the three reads dropped id, yet there is one warning.
  expect(warnings).toEqual([
    ['app.notes: a visitor has no grant on id, so ties are not ordered; give the read an orderBy on a unique column'],
  ])
})

test('a known visitor gets no rows of a table for members, without a request', async () => {
  const { db, sent } = scriptedDb(undefined, READERS.visitor)
  const table = tableWith({ anonRead: false })
  const window = { from: 0, to: 9 }
  // Each door has its own form of nothing: null for a row, an empty list, a count of 0, and a page
  // whose total is 0 if counted and null if not.
  const answers = [read(db, table, 1), listAll(db, table), count(db, table), page(db, table, window)]
  expect(await Promise.all([...answers, page(db, table, { ...window, count: 'none' })])).toEqual([
    null,
    [],
    0,
    { rows: [], total: 0 },
    { rows: [], total: null },
  ])
  expect(sent).toEqual([])
})

describe('writes', () => {
  const plain = tableWith()
  const versioned = tableWith({ versioned: true })
  // Three columns are locked but the case writes two, so the refusal must name a and c and leave
  // out b.
  const locked = tableWith({ readOnlyColumns: ['a', 'b', 'c'] })
  const byId: Where = (rows) => rows.eq('id', 1)
  const NO_FILTER = 'updateWhere app.notes: an update needs at least one filter; nothing was written'
  // Contains letters, so that a test can change its case, or swap the first `a` for a `b` and get
  // a second valid id.
  const RUN = '0a000000-0000-4000-8000-00000000000a'

  // Some cases turn on values that are easily taken for absent. Version 0 is compared like any
  // other, and a read-only column is refused even when its value is undefined. An empty match, a
  // blank `or`, a filter without a column and a match on undefined all count as no filter, and so
  // does the door's own condition on deleted_at. An empty `in` list does count: it is sent, and
  // matches no row.
  test.for<[string, (db: Db) => unknown, Reader?]>([
    [
      'update app.notes: expectedVersion on a table that is not versioned',
      (db) => update(db, plain, 1, {}, { expectedVersion: 1 }),
    ],
    [
      'remove app.notes: a versioned table takes { expectedVersion } or { overwrite: true }',
      (db) => remove(db, versioned, 1),
    ],
    ['id=eq.1&select=*', (db) => update(db, versioned, 1, {}, { overwrite: true })],
    [
      'id=eq.1&owner=eq.me&select=*&version=eq.0',
      (db) => remove(db, versioned, 1, { expectedVersion: 0, where: (rows) => rows.eq('owner', 'me') }),
    ],
    ['update app.notes: read-only to clients: a, c', (db) => update(db, locked, 1, { c: 1, a: undefined })],
    ['id=eq.1&select=*', (db) => update(db, locked, 1, { a: 1 }), 'service'],
    ['restore app.notes: the table has no archive column', (db) => archive(db, plain, 1, { restore: true })],
    [
      'updateWhere app.notes: a versioned table takes { overwrite: true } (no per-row version)',
      (db) => updateWhere(db, versioned, byId, {}),
    ],
    [NO_FILTER, (db) => updateWhere(db, tableWith({ softDelete: true }), (rows) => rows, {})],
    [NO_FILTER, (db) => updateWhere(db, plain, (rows) => rows.match({}).or(' ').filter('', 'eq', 1), {})],
    [NO_FILTER, (db) => updateWhere(db, plain, (rows) => rows.match({ id: undefined }), {})],
    ['id=in.()&select=*', (db) => updateWhere(db, plain, (rows) => rows.in('id', []), {})],
    ['listAll app.notes: limit 2.5: not a count', (db) => listAll(db, plain, undefined, { limit: 2.5 })],
    ['listAll app.notes: pageSize 0: not a count', (db) => listAll(db, plain, undefined, { pageSize: 0 })],
    ['insert app.notes: test_run_id Nope is not a uuid', (db) => insert(db, plain, { test_run_id: 'Nope' })],
    [
      'insert app.notes: one test run per insert',
      (db) => insert(db, plain, [{ test_run_id: RUN }, { test_run_id: RUN.replace('a', 'b') }]),
    ],
    [
      'insert app.notes: a service insert names its organization_id',
      (db) => insert(db, tableWith({ org: { rule: 'binding' } }), {}),
      'service',
    ],
  ])('%s (case %#)', async ([expected, open, reader = 'person']) => {
    expect(await outcome(reader, open)).toBe(expected)
  })

  test('a filter on deleted_at is named as a mistake, and the write goes on', async () => {
    const errors = consoleLines('error')
    // Returns a function of the connection, the form that outcome takes, so both writes differ
    // only in includeDeleted.
    const write = (includeDeleted: boolean) => (db: Db) =>
      updateWhere(
        db,
        tableWith({ softDelete: true }),
        (rows) => rows.not('deleted_at', 'is', null),
        {},
        { includeDeleted },
      )
    // The caller asks for deleted rows while the door adds its condition for live ones. Both are
    // sent and no row can meet both, which is why the mistake is logged.
    expect(await outcome('person', write(false))).toBe('deleted_at=not.is.null&deleted_at=is.null&select=*')
    // With includeDeleted the door adds no condition, and the caller's filter works alone.
    expect(await outcome('person', write(true))).toBe('deleted_at=not.is.null&select=*')
    expect(errors).toEqual([[expect.stringMatching(/^updateWhere app.notes: the where filters deleted_at/)]])
  })

  test('an archive and a restore set every state column', async () => {
    const { db, sent } = scriptedDb()
    const table = tableWith({ softDelete: true, archive: 'is_archived' })
    await archive(db, table, 1)
    await archive(db, table, 1, { restore: true })
    // A time column takes the moment of archiving and goes back to null, while the flag takes true
    // and then false.
    expect(sent.map(({ body }) => body)).toEqual([
      { deleted_at: expect.stringMatching(/^\d{4}-.+Z$/), is_archived: true },
      { deleted_at: null, is_archived: false },
    ])
  })

  test('an insert stamps only what a row does not name, and declares its test run in a header', async () => {
    const { db, sent } = scriptedDb(undefined, { organization: () => 'active' })
    // The organization comes from a parent here, so a row that names its book_id needs no
    // organization_id of its own.
    const table = tableWith({ org: { rule: 'parent', parent: 'app.books', via: 'book_id' }, createdBy: true })
    // The first row names only its test run, with a space in front and in capitals, to show that
    // the id is tidied before it is sent. The other two name none, which does not clash with "one
    // test run per insert".
    await insert(db, table, [
      { test_run_id: ` ${RUN.toUpperCase()}` },
      { book_id: 1, created_by: 'ben' },
      { organization_id: 'own' },
    ])
    expect(sent[0]?.headers['x-orvek-test-run']).toBe(RUN)
    // The test run is gone from the body. The second row gets no organization because its book
    // decides it, and keeps `ben`; the third keeps `own` and is stamped only with its creator.
    expect(sent[0]?.body).toEqual([
      { organization_id: 'active', created_by: 'ada' },
      { book_id: 1, created_by: 'ben' },
      { organization_id: 'own', created_by: 'ada' },
    ])
  })

  test('an insert whose response has no rows does not count as saved', async () => {
    // The status reports success but the body is empty, so the status alone must not satisfy the
    // insert.
    const { db } = scriptedDb(() => new Response(null, { status: 201 }))
    await expect(insert(db, plain, {})).rejects.toThrow('the client answered null, not the stored rows array')
  })
})
