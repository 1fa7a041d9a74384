// Every family of doors against the local platform, faults included.
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import type { Fault } from '@quendal/local-platform/start'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { beforeAll, describe, expect, expectTypeOf, onTestFinished, test } from 'vitest'
import { answered, call, createDb, createTokenClient, type Db, recordSystemError, TEST_RUN_HEADER } from '../calls'
import { dbWithOrganization } from '../connection/db'
import type { Where } from '../rest/client'
import { iam, projects as projectsSchema } from '../tables'
import type { ProjectsRow } from '../tables/projects.generated'
import { consoleLines } from '../testing/console'
import { dbOnPlatform, expiredDb, personDb, restRequests } from '../testing/on-platform'
import { tableWith } from '../testing/scripted-db'
import { LOST_WRITE_SENTENCE } from '../wire/lost-write'
import { answeredCall } from './call-door'
import { functionDoorOf } from './declarations'
import { callAll, callPaged, insert, listAll, page, read, readFirstWhere, readOne, update, updateByKey } from './facade'
import { searchFilterOf } from './search-filter'
import { archive, count, readOneByKey, remove, updateWhere } from './table'
import { ANY_TABLE, onTableWrite } from './table-writes'

const { ada, ben } = DEMO_PEOPLE
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
const { projects } = projectsSchema
const inNorthwind: Where<ProjectsRow> = (rows) => rows.eq('organization_id', northwind.id)
const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id)
const NOBODY = '00000000-0000-4000-8000-000000000000'

const platform = await sharedPlatform()
/** Ada, working in Harbor. Tests write there, so that Northwind keeps its 2,500 projects. */
let db: Db
/** Northwind's projects as the database orders them by name. */
let byName: string[]

beforeAll(async () => {
  // Inserts that name no organization are filed under the one this callback returns, so the rows
  // Ada writes below land in Harbor.
  db = await personDb(platform, ada, { organization: () => harbor.id })
  const { sql } = platform.control
  // The id breaks ties between equal names. Without it the expected order would be undefined for
  // such rows and the comparisons below could fail at random.
  byName = idsOf(
    await sql('select id from projects.projects where organization_id = $1 order by name, id', [northwind.id]),
  )
  await sql(`create function stand_in.numbers(p_last integer) returns table (n integer) language sql stable
    as 'select generate_series(1, p_last)'`)
  await sql(`create function stand_in.echo(p_words text[]) returns text[] language sql stable return p_words`)
  // With no `deleted_at` column, a removal from this table has to be a real delete. The version
  // column lets that delete be guarded all the same.
  await sql('create table stand_in.notes (id integer primary key, version integer not null default 1)')
  await sql('grant all on stand_in.notes to authenticated')
})

const fail = (answer: Fault['answer'], more: Omit<Fault, 'answer'> = {}) =>
  platform.control.addFault({ path: '/rest/v1', answer, ...more })
/**
 * A request that was cut off has no status and reads as `POST null`.
 */
const statuses = async () => (await restRequests(platform)).map(({ method, status }) => `${method} ${status}`)

describe('reads', () => {
  test('a list of 2,500 rows comes whole and in order, in three requests', async () => {
    const rows = await listAll(db, projects, inNorthwind, { columns: ['id'], orderBy: 'name' })
    expectTypeOf(rows).toEqualTypeOf<{ id: string }[]>()
    expect(idsOf(rows)).toEqual(byName)
    // 2,500 rows at 1,000 a window make three requests. The count comes after this check so that
    // its own request is not among them.
    expect(await restRequests(platform)).toHaveLength(3)
    expect(await count(db, projects, inNorthwind)).toBe(2500)
  })

  // The cases ask for more than one window can bring: a limit above 1,000, a limit above the
  // number of rows, and a page size of 2,000. In the second, `slice(0, 9000)` simply yields all
  // 2,500 ids.
  test.for([
    [{ limit: 2200 }, 2200],
    [{ limit: 9000 }, 2500],
    [{ pageSize: 2000 }, 2500],
  ] as const)('%j is not cut off at 1,000 rows', async ([options, length]) => {
    const rows = await listAll(db, projects, inNorthwind, { columns: ['id'], orderBy: 'name', ...options })
    expect(idsOf(rows)).toEqual(byName.slice(0, length))
  })

  test('a server that declines to count still gives the whole list, but no count', async () => {
    // The fault has to last, because the list, the page and the count each send requests of their
    // own. A list and a page can do without a total, but a count has nothing else to give and must
    // reject instead of returning 0 or null.
    await fail({ kind: 'unknown-total' }, { times: 'always' })
    expect(await listAll(db, projects, inNorthwind, { columns: ['id'] })).toHaveLength(2500)
    expect((await page(db, projects, { from: 0, to: 0 })).total).toBeNull()
    await expect(count(db, projects)).rejects.toThrow(
      'count projects.projects: the database answered without a total (COUNT_UNAVAILABLE)',
    )
  })

  test('a list that shrinks to less than its planned windows is read again', async () => {
    const names = ['a', 'b', 'c', 'd', 'e', 'f']
    await insert(
      db,
      projects,
      names.map((name) => ({ name, status: 'shrinking' })),
    )
    // The fault is added after the insert, so `skip: 2` lets two requests of the list pass and
    // holds the third. That is the fourth request in all, counting the insert.
    await fail({ kind: 'hang' }, { skip: 2 })
    const list = listAll(db, projects, (rows) => rows.eq('status', 'shrinking'), {
      columns: ['name'],
      orderBy: 'name',
      pageSize: 3,
    })
    // The rows may be deleted only once the held request is on its way. Deleting earlier would let
    // the list see four rows from the start, and nothing would shrink under it.
    await expect.poll(statuses).toHaveLength(4)
    await platform.control.sql(`delete from projects.projects where status = 'shrinking' and name < 'c'`)
    await platform.control.release()
    // With `a` and `b` gone, four rows are left, and a window that starts beyond them is answered
    // with 416. The list must then start over and return `c` to `f`, not fail or keep the deleted
    // rows.
    expect((await list).map(({ name }) => name)).toEqual(names.slice(2))
    expect(await statuses()).toContain('GET 416')
  })

  test('a long list of ids, read in pieces, gives the same rows as one read', async () => {
    const wanted = byName.filter((_, index) => index % 10 === 0)
    // The ids are sorted by themselves and not by name, so joining the pieces one after another
    // would give the wrong order. The right one appears only if the pieces are merged by the
    // requested column.
    const where: Where<ProjectsRow> = (rows) => rows.in('id', wanted.toSorted())
    expect(await listAll(db, projects, where, { columns: ['id'], orderBy: 'name', limit: 120 })).toEqual(
      wanted.slice(0, 120).map((id) => ({ id })),
    )
    // Both ends of a window are included: 95 to 104 is ten rows, which is `slice(95, 105)` of the
    // reversed list.
    const window = await page(db, projects, { from: 95, to: 104, where, orderBy: 'name', ascending: false })
    expect({ ids: idsOf(window.rows), total: window.total }).toEqual({
      ids: wanted.toReversed().slice(95, 105),
      total: 250,
    })
    expect(await count(db, projects, where)).toBe(250)
    // Three calls made nine requests, which is what three pieces for each call come to with 250
    // ids.
    expect(await restRequests(platform)).toHaveLength(9)
  })

  test('a window over several filters is the window over their union', async () => {
    const window = { from: 3, to: 700, where: inNorthwind, columns: ['id'], orderBy: 'priority' } as const
    // The two filters split the projects between them, so their union is the whole set. Many
    // projects can share a priority, so both ways of reading must also break ties alike to return
    // the same window.
    const anyOf: Where<ProjectsRow>[] = [(rows) => rows.eq('status', 'done'), (rows) => rows.neq('status', 'done')]
    expect(await page(db, projects, { ...window, anyOf })).toEqual(await page(db, projects, window))
  })

  test('a window past the end is empty and knows the total', async () => {
    // `archived: 'all'` counts Old Mill too, which makes three organizations. A window past the
    // end is a normal answer here, unlike in `callPaged` below.
    expect(await page(db, iam.organizations, { from: 50, to: 59, archived: 'all' })).toEqual({ rows: [], total: 3 })
  })

  test('one row by key, by filter or by name; archived ones only on request', async () => {
    const columns = ['slug'] as const
    expect(await read(db, iam.organizations, oldMill.id)).toBeNull()
    expect(await read(db, iam.organizations, oldMill.id, { columns, includeArchived: true })).toEqual({
      slug: 'old-mill',
    })
    expect(await readOneByKey(db, iam.organizations, ` ${harbor.id} `, { columns })).toEqual({ slug: 'harbor' })
    expect(await readFirstWhere(db, iam.organizations, (rows) => rows, { columns })).toEqual({ slug: 'northwind' })
    // More than one organization matches, and PGRST116 is PostgREST's code for a result that is
    // not exactly one row. `readFirstWhere` above accepts the same filter and takes the first.
    await expect(readOne(db, iam.organizations, (rows) => rows)).rejects.toMatchObject({ code: 'PGRST116' })

    // The highest priority is inserted in the middle, so neither the first nor the last row stored
    // would pass for the preferred one.
    await insert(
      db,
      projects,
      [1, 3, 2].map((priority) => ({ name: 'Twin', priority })),
    )
    const prefer = [{ column: 'priority', ascending: false }] as const
    expect(await readOneByKey(db, projects, 'Twin', { prefer })).toMatchObject({ priority: 3 })
  })

  test('an embed brings its live rows only', async () => {
    const retire = (time: string | null) =>
      platform.control.sql('update iam.memberships set deleted_at = $1 where user_id = $2', [time, ben.id])
    await retire('2026-01-01')
    // Later tests work as Ben and need his membership in Northwind, so it is restored even when
    // this test fails.
    onTestFinished(async () => void (await retire(null)))
    const options = { columns: ['slug'], embed: { people: 'memberships(user_id)' } } as const
    expect(await read(db, iam.organizations, northwind.id, options)).toEqual({
      slug: 'northwind',
      people: [{ user_id: ada.id }],
    })
  })

  test('outside text is compared as a value, in lists and in searches', async () => {
    // Each name holds something that a filter could take for syntax: the wildcards `%`, `_` and
    // `*`, or quotes, commas, brackets, a backslash and the word `null`. Read as a pattern, `a*b`
    // would also find `aXb`, and `50%_off` would also find `50 % off`.
    const names = ['50%_off', '50 % off', 'a*b', 'aXb', 'x","aXb', 'back\\slash', '(a,b)', 'null']
    await insert(
      db,
      projects,
      names.map((name) => ({ name, status: 'odd', tags: [name] })),
    )
    const found = async (where: Where<ProjectsRow>) =>
      (await listAll(db, projects, (rows) => where(rows).eq('status', 'odd'))).map(({ name }) => name)
    for (const name of names) {
      expect(await found((rows) => rows.in('name', [name]))).toEqual([name])
      for (const filter of ['contains', 'containedBy', 'overlaps'] as const) {
        expect(await found((rows) => rows[filter]('tags', [name]))).toEqual([name])
      }
    }
    // `aXb` is left out because a search looks for a part of the text, and `x","aXb` rightly
    // contains it as well. The upper-case term checks that a search ignores case.
    for (const name of names.filter((name) => name !== 'aXb')) {
      expect(await found((rows) => rows.or(searchFilterOf(['description', 'name'], name.toUpperCase())))).toEqual([
        name,
      ])
    }
    expect((await answeredCall(db, 'stand_in', 'echo', { p_words: names }, { read: true })).data).toEqual(names)
  })

  test('a visitor whom the host takes for signed in gets no rows and a signed-out refusal, never a fault', async () => {
    const visitor = dbOnPlatform(platform, () => '')
    expect(await read(visitor, projects, NOBODY)).toBeNull()
    expect(await listAll(visitor, projects)).toEqual([])
    expect(await count(visitor, projects)).toBe(0)
    expect(await call(visitor, iam.my_orgs, {})).toEqual([])
    // The refusal carries the signed-out flag, which keeps `answered` from logging it as a door
    // defect.
    await expect(call(visitor, iam.my_organization_choices, {})).rejects.toMatchObject({ signedOut: true })
  })
})

describe('writes', () => {
  test("a row's life, and who hears of it", async () => {
    const logged = consoleLines('error')
    const heard: string[] = []
    const stops = [
      onTableWrite(ANY_TABLE, ({ kind }) => heard.push(kind)),
      onTableWrite('projects.projects', () => JSON.parse('throws')),
    ]
    for (const stop of stops) onTestFinished(stop)

    const row = await insert(db, projects, { name: 'Pi\u0000er' })
    expect(row).toMatchObject({ name: 'Pier', organization_id: harbor.id, created_by: ada.id, version: 1 })
    const { id } = row
    expect(await update(db, projects, id, { priority: 2 }, { expectedVersion: 1 })).toMatchObject({
      status: 'saved',
      row: { priority: 2, version: 2 },
    })
    // The row is at version 2 by now. A save that still expects version 1 changes nothing and gets
    // the current row back, so the caller can show what it would have overwritten.
    expect(await update(db, projects, id, { priority: 3 }, { expectedVersion: 1 })).toMatchObject({
      status: 'conflict',
      currentRow: { priority: 2 },
      currentVersion: 2,
    })
    expect(await remove(db, projects, id, { expectedVersion: 1 })).toEqual({ status: 'conflict', currentVersion: 2 })
    expect(await remove(db, projects, id, { expectedVersion: 2 })).toEqual({ status: 'soft_deleted' })
    expect(await read(db, projects, id)).toBeNull()
    // `overwrite` waives the version check only. A removed row stays out of reach until it is
    // restored, after which the same update finds it.
    expect(await updateWhere(db, projects, (rows) => rows.eq('id', id), { priority: 4 }, { overwrite: true })).toEqual(
      [],
    )
    await archive(db, projects, id, { restore: true, guard: { overwrite: true } })
    expect(
      await updateWhere(db, projects, (rows) => rows.eq('id', id), { priority: 4 }, { overwrite: true }),
    ).toHaveLength(1)
    expect((await updateByKey(db, projects, id, { priority: 5 })).data?.priority).toBe(5)

    // Neither the updates nor the refused removal appear here: only the insert, the removal that
    // took effect and the restoring were announced to listeners.
    expect(heard).toEqual(['insert', 'remove', 'restore'])
    expect(logged[0]?.[0]).toBe('[table-writes] a listener on projects.projects failed after a insert')
  })

  test('an update reaches as many ids as a read does, and says how far it got', async () => {
    const rows = await insert(
      db,
      projects,
      Array.from({ length: 450 }, (_, at) => ({ name: `Many ${at}` })),
    )
    const inAll: Where<ProjectsRow> = (some) => some.in('id', idsOf(rows))
    const updated = await updateWhere(db, projects, inAll, { priority: 7 }, { overwrite: true })
    expect(new Set(idsOf(updated))).toEqual(new Set(idsOf(rows)))

    // The fault counts from here, so the earlier update does not use up its skips. Two pieces of
    // 100 ids pass and the third fails.
    await fail({ kind: 'database-error', code: '23514', message: 'no' }, { skip: 2, method: 'PATCH' })
    await expect(updateWhere(db, projects, inAll, { priority: 8 }, { overwrite: true })).rejects.toMatchObject({
      message: 'updateWhere projects.projects: no (23514)',
      cause: { details: expect.stringContaining('200 rows were written before this.') },
    })
    // Pieces already written are not undone. The error says 200 rows, and the database must agree
    // with it.
    expect(await count(db, projects, (some) => some.eq('priority', 8))).toBe(200)
  })

  test('a table without a state column is deleted from', async () => {
    const notes = tableWith({ schema: 'stand_in', versioned: true })
    await insert(db, notes, { id: 1, version: 4 })
    expect(await remove(db, notes, 1, { expectedVersion: 3 })).toEqual({ status: 'conflict', currentVersion: 4 })
    expect(await remove(db, notes, 1, { expectedVersion: 4 })).toEqual({ status: 'deleted' })
    // The same call as the one before it: once the row is gone there is no version to compare, so
    // the answer is `not_found` and not a conflict.
    expect(await remove(db, notes, 1, { expectedVersion: 4 })).toEqual({ status: 'not_found' })
  })

  test('a column that only some rows name keeps its default in the others', async () => {
    // Rows inserted together share one list of columns. PostgREST would fill the gap in the second
    // row with null unless asked for the default, which is `active`.
    const rows = await insert(db, projects, [{ name: 'Named', status: 'done' }, { name: 'Left open' }])
    expect(rows.map(({ status }) => status)).toEqual(['done', 'active'])
  })

  test('a write that changed nothing is never called saved', async () => {
    const { id } = await insert(db, projects, { name: 'Not for Ben' })
    const asBen = await personDb(platform, ben)
    // Ben cannot see this Harbor row, so his update matches nothing without any database error.
    // The doors must report that as `not_found`, or as code 02000, SQL's code for no data.
    expect(await update(asBen, projects, id, { name: 'Mine' }, { expectedVersion: 1 })).toEqual({ status: 'not_found' })
    expect((await updateByKey(asBen, projects, id, { name: 'Mine' })).error?.code).toBe('02000')
    await expect(insert(asBen, projects, { name: 'Nowhere' })).rejects.toMatchObject({
      code: 'organization_context_required',
    })
    await expect(
      insert(
        dbWithOrganization(db.client, () => oldMill.id),
        projects,
        { name: 'Late' },
      ),
    ).rejects.toThrow('archived')
  })

  // A repeat is right only where the answer proves that nothing was stored, such as a
  // serialization failure (40001) or a rejected token. A cancelled statement (57014) is tried once
  // more and then given up. After a cut connection the row may exist, and here it does, so a
  // repeat would store it twice.
  test.for<[Fault['answer'], number, string[], number]>([
    // The fault, how often it comes, the requests, and how many rows are stored.
    [{ kind: 'database-error', code: '40001' }, 2, ['POST 500', 'POST 500', 'POST 201'], 1],
    [{ kind: 'database-error', code: 'PGRST002' }, 1, ['POST 503', 'POST 201'], 1],
    [{ kind: 'database-error', code: 'PGRST303' }, 1, ['POST 401', 'POST 201'], 1],
    // The token was signed with a key that the database has no more.
    [{ kind: 'database-error', code: 'PGRST301' }, 1, ['POST 401', 'POST 201'], 1],
    [{ kind: 'database-error', code: '57014' }, 2, ['POST 500', 'POST 500'], 0],
    [{ kind: 'cut', when: 'after' }, 1, ['POST null'], 1],
    [{ kind: 'drain' }, 1, ['POST 503'], 0],
    [{ kind: 'web-page' }, 1, ['POST 200'], 0],
  ])('an insert that meets %j is repeated only when nothing was saved', async ([fault, times, requests, stored]) => {
    consoleLines('warn')
    // The fault's own JSON is the project's name, so the count at the end finds the rows of this
    // case alone.
    const name = JSON.stringify(fault)
    await fail(fault, { times })
    const { error } = await answered(() => insert(db, projects, { name }))
    expect(await statuses()).toEqual(requests)
    // Only the cut connection leaves the outcome open and gets the lost-write sentence. The other
    // failures must not suggest that something may have been saved.
    expect({ saved: error === null, maybe: error?.message === LOST_WRITE_SENTENCE }).toEqual({
      saved: requests.at(-1) === 'POST 201',
      maybe: requests.at(-1) === 'POST null',
    })
    // Each fault has run out by now, so this count reaches the database undisturbed.
    expect(await count(db, projects, (rows) => rows.eq('name', name))).toBe(stored)
  })
})

describe('functions', () => {
  const numbers = functionDoorOf('stand_in', 'numbers')
  const upTo = (last: number) => Array.from({ length: last }, (_, at) => ({ n: at + 1 }))

  test.for([
    [{}, 2500],
    [{ limit: 1500 }, 1500],
    [{ pageSize: 5000 }, 2500],
  ] as const)('a set of 2,500 rows with %j', async ([options, length]) => {
    // The order by `n` gives the windows a fixed sequence; without one, rows could be repeated or
    // missed between requests.
    expect(await callAll(db, numbers, { p_last: 2500 }, { order: ['n'], ...options })).toEqual(upTo(length))
  })

  test('one window of a set', async () => {
    const window = (from: number, count?: 'exact') =>
      callPaged(
        db,
        'stand_in',
        'numbers',
        { p_last: 3 },
        { range: [from, from], order: [{ column: 'n', ascending: false }], count },
      )
    // In descending order the rows are 3, 2, 1, so position 2 holds 1. The total is known only
    // when `exact` is asked for.
    expect(await window(2, 'exact')).toEqual({ rows: [{ n: 1 }], count: 3 })
    expect(await window(0)).toEqual({ rows: [{ n: 3 }], count: null })
    // A position past the end is an error here, so a caller cannot count on an empty window.
    await expect(window(9, 'exact')).rejects.toMatchObject({ code: 'PGRST103' })
  })

  test("the desktop's error report is filed under its test run", async () => {
    const run = crypto.randomUUID()
    const { access_token } = await platform.control.session(ada)
    const { database: url, publishableKey } = platform.settings
    const client = createTokenClient({ url, publishableKey, accessToken: () => access_token, fetch: platform.fetch })
    const report = () =>
      call(createDb({ client, headers: { [TEST_RUN_HEADER]: run } }), recordSystemError, {
        p_error: { kind: 'a\u0000b' },
      })

    const { data: id } = await answered(report)
    // The query has no filter: exactly one report may exist, and it must carry the run's id from
    // the header.
    expect(await platform.control.sql('select id, kind, test_run_id from ops.system_errors')).toEqual([
      { id, kind: 'ab', test_run_id: run },
    ])
    // Nothing reached the database this time, but the caller cannot tell that from a lost answer,
    // so the sentence is the same as for a write that may have been saved.
    await fail({ kind: 'cut', when: 'before' })
    expect(await answered(report)).toMatchObject({
      data: null,
      status: 0,
      error: { code: '', message: LOST_WRITE_SENTENCE, details: expect.stringContaining('fetch failed') },
    })
  })
})

test('an expired token is renewed once for reads of every kind, a count among them', async () => {
  consoleLines('warn')
  const expired = await expiredDb(platform, ben)
  // The three reads start together on one expired token. They must share a single renewal, where
  // one for each read would give three.
  const answers = await Promise.all([
    count(expired.db, projects),
    call(expired.db, iam.my_orgs, {}, { read: true }),
    listAll(expired.db, iam.organizations, undefined, { columns: ['id'] }),
  ])
  // Ben sees Northwind alone. The projects that the tests above wrote in Harbor therefore do not
  // disturb his 2,500.
  expect(answers).toEqual([2500, [northwind.id], [{ id: northwind.id }]])
  expect(expired.renewals).toBe(1)
  // A fresh expired connection is needed, since the first one has its new token. It shows that a
  // count brings about the renewal by itself and does not merely profit from the other reads.
  expect(await count((await expiredDb(platform, ben)).db, projects)).toBe(2500)
})
