/*
 * Sends requests through a client and by plain `fetch` to a platform with a real database, and
 * checks rows, counts, statuses and error codes. Small tables and functions are made first and
 * serve most of the tests beside the demo data. The tests share that state and depend on their
 * order: those of reading expect the sizes as inserted, while one of the refusals sets two of them
 * to 0 and leaves them so.
 */
import { describe, expect, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '../demo'
import { restClient, told } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'

const platform = await sharedPlatform()
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
/**
 * A negative `life` gives a token that has already expired.
 */
const tokenOf = async (person: { email: string }, life?: number) =>
  (await platform.control.session(person, life)).access_token
/**
 * Ready before the tests are collected, as a `describe` below already builds its client with
 * `ada`.
 */
const [ada, ben] = await Promise.all([tokenOf(DEMO_PEOPLE.ada), tokenOf(DEMO_PEOPLE.ben)])
/**
 * `public.things` is split at the dot, because a client is bound to one schema. Without a token
 * the request is made as Ada.
 */
const from = (table: string, token = ada) => {
  const [schema = '', name = ''] = table.split('.')
  return restClient(platform, schema, token).from(name)
}

// `things` points to `shelves` twice, by `shelf` and by `home`, so an embed between them needs a
// hint. `scraps` takes over the default size of 7 and the primary key, on which the test of
// inserting rests. The third thing has a null size and no shelf, for the cases about nulls.
for (const statement of [
  'create table public.shelves (id integer primary key, name text, parent integer references shelves)',
  `create table public.things (id integer primary key, name text, size integer default 7, tags text[], facts jsonb,
    shelf integer references shelves, home integer references shelves)`,
  `insert into shelves values (1, 'top', null), (2, 'low', 1), (3, 'bare', 1)`,
  `insert into things values (1, 'Red apples', 1, '{a}', '{"look": {"color": "red"}}', 1, 2),
    (2, 'pears, ripe (big)', 2, '{a,b}', '{"n": 2}', 2, 2), (3, 'it''s "odd"', null, '{}', null, null, 1)`,
  'create table public.scraps (like things including all)',
  'grant all on shelves, things, scraps to authenticated',
  `create function public.things_from(p_id integer, p_note text default '') returns setof things language sql stable
    as 'select * from things where id >= p_id'`,
  `create function public.numbers() returns setof integer language sql immutable as 'select generate_series(1, 1500)'`,
  `create function public.echo(p_value jsonb, p_list text[] default null) returns jsonb language sql immutable
    return jsonb_build_array(p_value, p_list)`,
  `create function public.read_again(p_text text) returns jsonb language sql immutable return p_text::jsonb`,
  `create function public.add_scrap() returns void language sql as 'insert into scraps (id) values (99)'`,
]) {
  // One after the other, since later statements use the tables of earlier ones.
  await platform.control.sql(statement)
}

/**
 * Sorted by `id`, because the expected ids are compared in order and PostgreSQL promises none by
 * itself.
 */
const things = () => from('public.things').select('id').order('id')
type Things = ReturnType<typeof things>

describe('reading', () => {
  // Each case narrows the query and lists the ids that must remain. `neq` leaves out thing 3,
  // since comparing its null size gives no truth. In the nested `or`, the `and` finds thing 2, the
  // one that has both tags, and the negated `or` finds thing 3, whose id is not below 3 and whose
  // size is null.
  test.each<[string, (query: Things) => Things, number[]]>([
    ['eq', (q) => q.eq('name', 'pears, ripe (big)'), [2]],
    ['neq', (q) => q.neq('size', 1), [2]],
    ['gt and lte', (q) => q.gt('id', 1).lte('id', 2), [2]],
    ['gte and lt', (q) => q.gte('id', 1).lt('id', 2), [1]],
    ['like', (q) => q.like('name', 'Red*'), [1]],
    ['ilike', (q) => q.ilike('name', '%RIPE%'), [2]],
    ['like any', (q) => q.likeAnyOf('name', ['R*', 'p*']), [1, 2]],
    ['match', (q) => q.filter('name', 'match', '^[a-z]'), [2, 3]],
    ['imatch', (q) => q.filter('name', 'imatch', '^red'), [1]],
    ['is', (q) => q.is('size', null), [3]],
    ['not', (q) => q.not('size', 'is', null), [1, 2]],
    ['in', (q) => q.in('name', ['pears, ripe (big)', 'Red apples']), [1, 2]],
    ['in nothing', (q) => q.in('id', []), []],
    ['cs', (q) => q.contains('tags', ['b']), [2]],
    ['cs of JSON', (q) => q.contains('facts', { n: 2 }), [2]],
    ['cd', (q) => q.containedBy('tags', ['a']), [1, 3]],
    ['ov', (q) => q.overlaps('tags', ['b', 'z']), [2]],
    ['fts', (q) => q.textSearch('name', 'apple', { config: 'english' }), [1]],
    ['a path into JSON', (q) => q.eq('facts->look->>color', 'red'), [1]],
    ['or, quoted', (q) => q.or(String.raw`name.eq."it's \"odd\"",name.eq."pears, ripe (big)"`), [2, 3]],
    ['or, nested', (q) => q.or('and(id.in.(1,2),tags.cs.{a,b}),not.or(id.lt.3,size.not.is.null)'), [2, 3]],
    ['SQL as a value', (q) => q.eq('name', `' or true; drop table things; --`), []],
    ['a range', (q) => q.range(1, 1), [2]],
  ])('%s', async (_name, narrow, ids) => {
    // Lists must agree in length here, so a surplus row fails the case.
    expect(await narrow(things())).toMatchObject({ error: null, data: ids.map((id) => ({ id })) })
  })

  test('order puts nulls where it is told', async () => {
    // PostgreSQL puts nulls first in a descending order by default, so this asks for the opposite.
    const { data } = await from('public.things').select('size').order('size', { ascending: false, nullsFirst: false })
    expect(data).toEqual([{ size: 2 }, { size: 1 }, { size: null }])
  })

  test('embeds nest, take hints and have filters of their own', async () => {
    const { data } = await from('public.things')
      .select('number:id::text,facts->look->>color,at:shelves!home(name,parent(name),things!shelf(id))')
      .eq('id', 1)
      .gt('at.things.id', 1)
    // Thing 1 has its home on shelf 2, `low`, whose parent is shelf 1, `top`. Thing 2 is the one
    // that names shelf 2 as its `shelf`. The number is a text because of the cast, and the filter
    // on `at.things.id` reaches the inner embed through the alias.
    expect(data).toEqual([
      { number: '1', color: 'red', at: { name: 'low', parent: { name: 'top' }, things: [{ id: 2 }] } },
    ])
  })

  test('an inner embed narrows the rows and their count', async () => {
    const answer = await from('public.shelves')
      .select('id,things!shelf!inner(id)', { count: 'exact' })
      .or('id.eq.2,id.eq.9', { referencedTable: 'things' })
    // Shelf 1 holds thing 1, which the embed's filter leaves out, and shelf 3 holds nothing. Just
    // shelf 2 remains, and the count must agree with that.
    expect(answer).toMatchObject({ count: 1, data: [{ id: 2, things: [{ id: 2 }] }] })
  })

  test('2,500 rows come 1,000 at a time, sorted as localeCompare sorts', async () => {
    // The ranges run to row 9,999, so it is the service that cuts a page at 1,000 rows. The last
    // one begins at 2,000 and finds 500 left.
    const pages = await Promise.all(
      [0, 1000, 2000].map((offset) =>
        from('projects.projects')
          .select('name', { count: 'exact' })
          .eq('organization_id', northwind.id)
          .order('name')
          .range(offset, 9999),
      ),
    )
    // The count stays at 2,500 on each page, as it covers the rows that match and not those sent.
    expect(pages.map(({ status, count, data }) => [status, count, data?.length])).toEqual([
      [206, 2500, 1000],
      [206, 2500, 1000],
      [206, 2500, 500],
    ])
    // The pages are joined before they are compared, so a wrong order across the edge of two pages
    // shows as well.
    const names = pages.flatMap(({ data }) => data?.map(({ name }) => String(name)) ?? [])
    expect(names).toEqual(names.toSorted((a, b) => a.localeCompare(b, 'en')))
  })

  test('HEAD counts', async () => {
    // A planned count is answered exactly, and a HEAD request brings no rows with it.
    expect(await from('public.things').select('*', { count: 'planned', head: true })).toMatchObject({
      count: 3,
      data: null,
    })
  })
})

describe('functions', () => {
  const client = restClient(platform, 'public', ada)

  test.each([false, true])('their rows are filtered, ordered and embedded (by GET: %s)', async (get) => {
    // The note reads like a filter, yet must reach the function as an argument in both forms of
    // the call, because the function declares `p_note`.
    const answer = await client
      .rpc('things_from', { p_id: 2, p_note: 'eq.looks like a filter' }, { get, count: 'exact' })
      .select('id,shelves!home(name)')
      .lt('id', 9)
      .order('id', { ascending: false })
      .limit(1)
    // From id 2 on there are things 2 and 3, which gives the count. The limit then keeps the first
    // in descending order, thing 3, whose home is shelf 1.
    expect(answer).toMatchObject({ count: 2, data: [{ id: 3, shelves: { name: 'top' } }] })
  })

  test('a set of values stops at 1,000', async () => {
    // The function yields 1,500 numbers. The answer is cut, but the count still tells how many
    // there were.
    const { data, count } = await client.rpc('numbers', {}, { count: 'exact' })
    expect([data.length, data[0], count]).toEqual([1000, 1, 1500])
  })

  test('arguments keep their JSON', async () => {
    // The null inside the list survives, and `x,y` stays one element in spite of its comma.
    expect((await client.rpc('echo', { p_value: { a: [null] }, p_list: ['x,y'] })).data).toEqual([
      { a: [null] },
      ['x,y'],
    ])
  })

  test('one that writes works by POST alone', async () => {
    // A GET runs with read access, so PostgreSQL reports a write in a read-only transaction.
    expect(await client.rpc('add_scrap', {}, { get: true })).toMatchObject({ status: 405, error: { code: '25006' } })
    expect(await client.rpc('add_scrap')).toMatchObject({ status: 204, error: null })
  })
})

test('rows are inserted, merged, changed and deleted', async () => {
  // The steps stand in one test because each works on the rows the earlier ones left.
  const scraps = () => from('public.scraps')
  // The rows have different keys, which is allowed as the client sends their union in `columns`.
  // With `defaultToNull` off, the first row gets the default size of 7 instead of null.
  expect(
    await scraps()
      .insert([{ id: 1 }, { id: 2, size: 2 }], { defaultToNull: false })
      .select('size'),
  ).toMatchObject({ status: 201, data: [{ size: 7 }, { size: 2 }] })
  expect(await scraps().insert({ id: 1 })).toMatchObject({ status: 409, error: { code: '23505' } })
  // The merge changes the columns that were sent, so the size stays 7.
  expect((await scraps().upsert({ id: 1, name: 'one' }).select('name,size').single()).data).toEqual({
    name: 'one',
    size: 7,
  })
  // Both rows have an id below 3, but one object was asked for, so the call fails.
  expect((await scraps().update({ size: 0 }).lt('id', 3).select().single()).error?.details).toBe(
    'The result contains 2 rows',
  )
  // Finding a row of size 2 also shows that the failed update before it was undone.
  expect((await scraps().update({ size: 3 }).eq('size', 2).select('id,size')).data).toEqual([{ id: 2, size: 3 }])
  expect(await scraps().delete({ count: 'exact' }).lt('id', 3)).toMatchObject({ status: 204, count: 2 })
})

describe('refusals', async () => {
  const expired = await tokenOf(DEMO_PEOPLE.ada, -1)
  // A token is header, payload and signature, joined by dots. Ada's payload stands here beside the
  // signature made for Ben's, so the two do not belong together.
  const forged = `${ben.split('.')[0]}.${ada.split('.')[1]}.${ben.split('.')[2]}`
  // Each request is wrapped in a function, so that none starts while the table is being built.
  // Codes that begin with `PGRST` are the service's own, and the others are error states of
  // PostgreSQL. Of these, `54001` for the nested filter is thrown before the database is asked,
  // since 5,000 opening brackets exceed the limit of 1,000.
  test.each<[string, () => PromiseLike<unknown>, number, object]>([
    [
      'an expired token',
      () => from('iam.organizations', expired).select(),
      401,
      { code: 'PGRST303', message: 'JWT expired' },
    ],
    ['a forged token', () => from('iam.organizations', forged).select(), 401, { code: 'PGRST301' }],
    [
      'a visitor',
      () => restClient(platform, 'iam').rpc('my_organization_choices'),
      401,
      { code: '42501', message: 'permission denied for function my_organization_choices' },
    ],
    ['a closed table', () => from('ops.system_errors').select(), 403, { code: '42501' }],
    ['a schema that is not served', () => from('auth.users').select(), 406, { code: 'PGRST106' }],
    ['an embed from such a schema', () => from('iam.memberships').select('users(*)'), 400, { code: 'PGRST200' }],
    ['an ambiguous embed', () => from('public.things').select('shelves(id)'), 300, { code: 'PGRST201' }],
    ['an unknown table', () => from('iam.nothing').select(), 404, { code: 'PGRST205' }],
    ['an unknown function', () => restClient(platform, 'custom', ada).rpc('nothing'), 404, { code: 'PGRST202' }],
    [
      'an unknown argument',
      () => restClient(platform, 'public', ada).rpc('numbers', { p_to: 1 }),
      404,
      { code: 'PGRST202' },
    ],
    [
      'an unknown column',
      () => things().eq('nothing', 1),
      400,
      { code: '42703', message: 'column things.nothing does not exist' },
    ],
    ['an unknown column in a row', () => from('public.things').insert({ nothing: 1 }), 400, { code: 'PGRST204' }],
    ['an unknown operator', () => things().filter('id', 'constructor', 1), 400, { code: 'PGRST100' }],
    ['SQL as a cast', () => from('public.things').select('id::text;select'), 400, { code: 'PGRST100' }],
    ['a value of the wrong type', () => things().eq('id', 'one'), 400, { code: '22P02' }],
    [
      'no row for one',
      () => things().eq('id', 0).single(),
      406,
      { code: 'PGRST116', details: 'The result contains 0 rows' },
    ],
    [
      'a page beyond the end',
      () => from('public.things').select('*', { count: 'exact' }).range(5, 6),
      416,
      { code: 'PGRST103', details: expect.stringContaining('there are only 3 rows') },
    ],
    ['an unknown embed without columns', () => from('public.things').select('id,nothing()'), 400, { code: 'PGRST200' }],
    ['a count in a selection', () => from('public.things').select('shelf,count()'), 400, { code: 'PGRST123' }],
    ['a sum in a selection', () => from('public.things').select('all:size.sum()'), 400, { code: 'PGRST123' }],
    [
      'an unknown preference, strictly',
      () => things().setHeader('Prefer', 'handling=strict, count=exact, count=all'),
      400,
      { code: 'PGRST122', details: 'Invalid preferences: count=all' },
    ],
    ['a delete of everything', () => from('public.things').delete(), 400, { code: '21000' }],
    ['a time-out', () => restClient(platform, 'stand_in', ada).rpc('statement_timeout'), 500, { code: '57014' }],
    [
      'a write into another organization',
      () => from('projects.projects', ben).insert({ organization_id: harbor.id, name: 'x' }),
      403,
      { code: '42501' },
    ],
    [
      'a write into an archived one',
      () => from('projects.projects').insert({ organization_id: oldMill.id, name: 'x' }),
      400,
      { details: `{"archived_organization_id": "${oldMill.id}"}` },
    ],
    [
      'a move out of an archived one',
      () => from('projects.projects').update({ organization_id: northwind.id }).eq('organization_id', oldMill.id),
      400,
      { details: `{"archived_organization_id": "${oldMill.id}"}` },
    ],
    [
      'a filter nested without end',
      () =>
        from('projects.projects')
          .select()
          .or(`${'or('.repeat(5000)}id.is.null${')'.repeat(5000)}`),
      500,
      { code: '54001' },
    ],
    ['a null character in a name', () => from('projects.projects').select('"a\0":name'), 400, { code: 'PGRST100' }],
  ])('%s', async (_name, ask, status, error) => {
    // The error is matched in part, so a case names just the fields that matter to it.
    expect(await ask()).toMatchObject({ status, error })
  })

  // The first two openings become `[` and the third `{"a":` once their escapes are read.
  // `read_again` would read the text as JSON a second time, so the levels count although they
  // stand inside a text.
  test.each([
    ['a list', '\\u005b'],
    ['a list whose escapes are escaped', '\\\\u005B'],
    ['a record', '\\u007b\\u0022a\\u0022:'],
  ])('%s nested without end, and written in escapes, fails alone', async (_what, opening) => {
    const headers = { apikey: platform.settings.publishableKey, authorization: `Bearer ${ada}` }
    // The outer bracket is level 1, so the thousandth opening reaches 1,001 and is refused. An
    // escaped quote is left as it is by `withoutEscapes`, so it does not end the text too early.
    const body = `{"p_text": "${opening.repeat(20_000)}"}`
    const address = `${platform.settings.database}/rest/v1/rpc/read_again`
    const answer = await platform.fetch(address, { method: 'POST', headers, body })
    expect(await answer.json()).toMatchObject({ code: '54001' })
    // The address carries fewer repeats, but 2,000 is still twice the limit.
    const inAddress = await platform.fetch(`${address}?p_text=${opening.repeat(2000)}`, { headers })
    expect(await inAddress.json()).toMatchObject({ code: '54001' })
  })

  test('a change of more rows than it may affect is taken back, when the request is strict', async () => {
    // Things 2 and 3 match, one more than the limit of 1 allows.
    const shrink = (prefer: string) => from('public.things').update({ size: 0 }).gt('id', 1).setHeader('prefer', prefer)
    expect(await shrink('handling=strict, max-affected=1')).toMatchObject({
      status: 400,
      error: { code: 'PGRST124', details: 'The query affects 2 rows' },
    })
    const zeros = async () => (await things().eq('size', 0)).data?.length
    // No size is 0 yet, so the refused change left nothing behind.
    expect(await zeros()).toBe(0)
    // The same limit without `handling=strict` is ignored, and both rows change.
    expect((await shrink('max-affected=1')).error).toBeNull()
    expect(await zeros()).toBe(2)
  })

  test("a value that would overflow the database's stack fails alone", async () => {
    const names = () => from('projects.projects').select('name').limit(1)
    const headers = { apikey: platform.settings.publishableKey, authorization: `Bearer ${ada}` }
    // Each repeat opens a list whose first item is the text `]`. That bracket must not close a
    // level: `isTooDeep` goes back to the depth at which the text began, so the depth still grows
    // by one with each repeat.
    const body = `{"p_value": ${'["]", '.repeat(50_000)}1${']'.repeat(50_000)}}`
    const inBody = await platform.fetch(`${platform.settings.database}/rest/v1/rpc/echo`, {
      method: 'POST',
      headers,
      body,
    })
    // This pattern has no brackets at all. Its length alone is too much, since each character may
    // cost a level.
    const inAddress = await names().filter('name', 'match', 'a'.repeat(30_000))
    expect([await inBody.json(), inAddress.error]).toMatchObject([{ code: '54001' }, { code: '54001' }])
    // A normal answer afterwards shows that the database still works.
    expect((await names()).status).toBe(200)
  })

  test('a request without the key', async () => {
    expect(await told(platform.fetch(`${platform.settings.database}/rest/v1/things`))).toMatchObject({ status: 401 })
  })
})

test.each(['projects.projects', 'iam.memberships', 'iam.organization_member'])(
  '%s shows nothing of another organization',
  async (table) => {
    const harborRows = async (token: string) =>
      (await from(table, token).select('id').eq('organization_id', harbor.id)).data?.length
    // Ada must see some rows first, or an empty table would let the check on Ben pass without
    // proving anything.
    expect(await harborRows(ada)).toBeGreaterThan(0)
    expect(await harborRows(ben)).toBe(0)
  },
)

test('the record store holds what the demo constants say, and a function shows only the caller’s share', async () => {
  // PostgreSQL runs such a function with the rights of its caller unless told otherwise, so it
  // counts the rows that the caller may see.
  await platform.control.sql(`create function custom.count_for_test(p_table_id uuid) returns bigint language sql stable
    return (select count(*) from store.records where table_id = p_table_id)`)
  for (const { id, records, organizationId } of Object.values(DEMO_TABLES)) {
    const counted = async (token: string) =>
      (await restClient(platform, 'custom', token).rpc('count_for_test', { p_table_id: id })).data
    // Ada gets the full number for each table. Ben gets it for the tables of Northwind and 0 for
    // the others.
    expect([await counted(ada), await counted(ben)]).toEqual([records, organizationId === northwind.id ? records : 0])
  }
})
