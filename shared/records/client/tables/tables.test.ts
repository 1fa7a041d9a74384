/*
 * Runs the records client against scripted doors and checks three things: what it answers, which
 * arguments it sends and what it reports. A script maps a door's name to a fixed answer, a
 * refusal, or a function of the arguments and the call's index. Each test builds its own client,
 * so what a client remembers between calls, such as the organization in which a table was found,
 * does not leak into another test. Where a test checks that memory, the order of its calls is part
 * of the check.
 */
import { expect, test } from 'vitest'
import type { DoorArguments } from '../../doors'
import { dataOf, errorOf } from '../../testing/results'
import { refused, scriptedRecords } from '../../testing/scripted-store'
import type { RecordsClient } from '..'

const table_id = 't'
/**
 * Ids count up from '0', so `many(3)` holds '0', '1' and '2'. Tests rely on this to know which id
 * falls on which page or slice.
 */
const many = (count: number) => Array.from({ length: count }, (_, at) => ({ id: `${at}` }))
const SEVERAL = { organizationIds: ['second', 'org'] }
/**
 * Answers by the organization that is asked, so one script can let 'second' succeed while any
 * other organization gets `other`.
 */
const inSecond = (data: unknown, other: unknown) => (args: DoorArguments) =>
  args.p_organization_id === 'second' ? data : other

test('a table found in the second organization is looked for there first next time', async () => {
  const { records, argsOf } = scriptedRecords({ read_records_by_ids: inSecond([{ id: 't' }], []) }, SEVERAL)
  await records.tableRead({ table_id })
  expect(await dataOf(records.tableRead({ table_id }))).toEqual({ id: 't', organization_id: 'second' })
  // The first read asks 'org', finds nothing and goes on to 'second'. The repeated read asks
  // 'second' alone, which makes three calls rather than four.
  expect(argsOf('read_records_by_ids').map((args) => args.p_organization_id)).toEqual(['org', 'second', 'second'])
  // The client for one organization is made once and then handed out again, so callers may compare
  // it by identity.
  expect(records.inOrganization('second')).toBe(records.inOrganization('second'))
  expect(await dataOf(records.inOrganization('org').tableRead({ table_id }))).toBeNull()
})

test('tables are read in pages and merged past an organization that refuses, unless all do', async () => {
  // A full page of 500 makes the client ask again with an offset, and the single row of the next
  // page ends the reading: 500 + 1 = 501. That last row has the id '0' again, so the total also
  // shows that rows are not merged by id.
  const read_records = (args: DoorArguments) => inSecond(many(args.p_offset ? 1 : 500), refused('42501'))(args)
  const { records } = scriptedRecords({ read_records }, SEVERAL)
  expect(await dataOf(records.tableList())).toHaveLength(501)
  // When the one organization asked refuses, nothing is left to merge, so the refusal becomes the
  // result instead of an empty list.
  expect((await errorOf(records.tableList({ organization_id: 'org' }))).code).toBe('door')
  expect(await dataOf(records.metadataSearch({ text: 'x' }))).toEqual({
    matches: [],
    organizations_covered: ['second'],
    unavailable: [{ organization_id: 'org', reason: 'refused' }],
  })
})

test('the kernel id is read once, and again after a failure', async () => {
  const { records, argsOf } = scriptedRecords({
    // `index` counts the calls to this door from 0, so only the first call is refused.
    table_kernel_id: (_, index) => (index ? 'k' : refused('42501')),
    read_records: [],
  })
  // The calls must run one after another. The first fails, the second reads the id again and the
  // third uses the one that was kept, hence two reads for three lists.
  const results = [await records.tableList(), await records.tableList(), await records.tableList()]
  expect(results.map(({ ok }) => ok)).toEqual([false, true, true])
  expect(argsOf('table_kernel_id')).toHaveLength(2)
})

test('a client without an organization sends nothing that needs one', async () => {
  const { records, sent } = scriptedRecords({}, { organizationId: null })
  // The missing organization is refused before anything is sent, which the empty `sent` below
  // confirms for both calls.
  expect((await errorOf(records.views({ table_id }))).message).toContain('an empty organization_id')
  expect(await dataOf(records.organizationsOpen())).toEqual({ open: [], unavailable: [] })
  expect(sent).toEqual([])
})

test('the search among archived tables ends where it finds, or after 25 pages', async () => {
  // Every page comes back full, so a short page never ends the search. Only a match or the page
  // limit can.
  const { records, argsOf } = scriptedRecords({ read_records_archived: many(200) })
  expect(await dataOf(records.tableArchived({ table_id: '7' }))).toMatchObject({ id: '7' })
  expect(await dataOf(records.tableArchived({ table_id }))).toBeNull()
  // Finding '7' takes one page, since the first page holds '0' to '199'. The search for 't' finds
  // nothing and stops after 25 pages, and 1 + 25 = 26.
  expect(argsOf('read_records_archived')).toHaveLength(26)
})

test('a slug wins over a name, and an archived table is a stub', async () => {
  const { records, argsOf } = scriptedRecords({ table_find: { id: 't', archived: true, document: { name: 'x' } } })
  // The slug is trimmed to 's' and the name is then sent as null, so the door never has to choose
  // between them. The blank `keptFor` adds no argument. The name in the archived document is not
  // carried into the stub.
  expect(await dataOf(records.tableFind({ slug: ' s ', name: 'n', keptFor: ' ' }))).toEqual({
    id: 't',
    organization_id: 'org',
    archived_at: null,
  })
  expect(argsOf('table_find')).toEqual([{ p_organization_id: 'org', p_slug: 's', p_name: null }])
})

// Each row gives a door, an answer that the client cannot read, the call to make and whether the
// error carries a hint. An answer that is wrong as a whole has a hint; a single bad item among the
// write locations, or an unreadable move, has none.
test.for<[string, object, (records: RecordsClient) => ReturnType<RecordsClient['storeIsOpen']>, boolean]>([
  ['tables_live_where', {}, (records) => records.tablesLiveWhere({ table_ids: ['t'] }), true],
  [
    'tables_live_where',
    [{ table_id, lives_in: 'elsewhere' }],
    (records) => records.tablesLiveWhere({ table_ids: ['t'] }),
    false,
  ],
  ['table_used_by', {}, (records) => records.tableUsedBy({ table_id }), true],
  ['table_home', { table: { id: 't' } }, (records) => records.tableHome({ table_id }), true],
  ['table_move', {}, (records) => records.tableMove({ table_id, to_organization_id: 'o' }), false],
])('%s answering %j is refused and reported', async ([door, result, ask, hasHint]) => {
  const { records, reports } = scriptedRecords({ [door]: result })
  const { code, message, hint } = await errorOf(ask(records))
  expect({ code, hasHint: hint !== undefined }).toEqual({ code: 'not_supported', hasHint })
  // The match also fixes the number of reports: one per unreadable answer, with the same code and
  // message that the caller gets.
  expect(reports).toMatchObject([{ code, message }])
})

test('people are told plainly that something could not be read, and engineers what it was', async () => {
  const { records } = scriptedRecords({ read_records_matching: 'no list' })
  // The full comparison keeps technical wording out of `message`; the name of the call appears
  // only in `diagnostic`.
  expect(await errorOf(records.list({ table_id }))).toEqual({
    code: 'not_supported',
    message: "This couldn't be read. Try again.",
    diagnostic: expect.stringContaining('responded to list in a form'),
  })
})

test('a use of an unknown kind is reported and left out', async () => {
  const { records, reports } = scriptedRecords({ table_used_by: [{ kind: 'spell' }, { kind: 'view' }] })
  // The unknown kind costs only its own entry. The view stays, and its missing `how` is read as an
  // empty text.
  expect({ uses: await dataOf(records.tableUsedBy({ table_id })), reports }).toMatchObject({
    uses: [{ kind: 'view', how: '' }],
    reports: [{ message: expect.stringContaining('"spell"') }],
  })
})

test('long lists of ids and names go in slices', async () => {
  const lengthOf = (name: string) => (args: DoorArguments) => (args[name] as unknown[]).length
  const { records, argsOf } = scriptedRecords({
    table_map_list_fields: [],
    reverse_links_many_fields: [],
    relation_names_match: {},
  })
  const ids = (count: number) => many(count).map(({ id }) => id)
  await records.tableMapListFields({ table_ids: ids(1001) })
  // The 201 ids count once each: the empty one and the second '0' are dropped. They make slices of
  // 200 and 1, sent for each of the two slices that the 21 fields need.
  const links = await dataOf(
    records.reverseLinksFields({ table_id, source_field_ids: ids(21), record_ids: ['', ...ids(201), '0'] }),
  )
  // Spaces at the ends are trimmed, but those inside are kept in what is sent. 'a b' counts as the
  // same name as 'A  b', and the blank one is dropped. That leaves 5001 names, so '4999' goes
  // alone in a second slice.
  await records.relationNamesMatch({ table_id, names: [' A  b ', 'a b', ' ', ...ids(5000)] })
  expect(argsOf('table_map_list_fields').map(lengthOf('p_table_ids'))).toEqual([500, 500, 1])
  expect(argsOf('reverse_links_many_fields').map(lengthOf('p_record_ids'))).toEqual([200, 1, 200, 1])
  // Every field asked about has an entry, although the doors answered with no links at all.
  expect(Object.keys(links)).toHaveLength(21)
  expect(argsOf('relation_names_match').map(({ p_names }) => p_names)).toEqual([['A  b', ...ids(4999)], ['4999']])
})

test('fields are sorted, and those of one record type or of the reverse side come only when asked', async () => {
  const fields = {
    b: { label: 'b' },
    late: { sort: 2 },
    a: { label: 'a' },
    typed: { sort: 3, applies_to_types: ['x'] },
    back: { sort: 4, reverse: true },
  }
  const { records } = scriptedRecords({ applicable_fields: Object.entries(fields).map(([id, data]) => ({ id, data })) })
  const idsOf = async (input: object) =>
    (await dataOf(records.fields({ table_id, ...input }))).map(({ id }) => id).join()
  // Fields without a `sort` come before the one with 2, and are ordered among themselves by label.
  expect(await idsOf({})).toBe('a,b,late')
  expect(await idsOf({ recordType: '*', withReverse: true })).toBe('a,b,late,typed,back')
})

// Each row maps a table to the table its relation points at, and then gives the tables read, in
// order. A table already read is not read again, so the loops in the first two rows end. The chain
// to 'w' stops after three tables. In the last row 't' has no relation of its own, and the lookup
// reaches 'u' through the reverse column.
test.for<[Record<string, string>, string]>([
  [{ t: 't' }, 't'],
  [{ t: 'u', u: 't' }, 'tu'],
  [{ t: 'u', u: 'v', v: 'w' }, 'tuv'],
  [{ u: 'u' }, 'tu'],
])('lookups through %j read the tables %s', async ([targets, read]) => {
  const { records, argsOf } = scriptedRecords({
    applicable_fields: ({ p_table_id }) => [
      {
        data: {
          key: 'far',
          type: targets[String(p_table_id)] && 'relation',
          relation_target: targets[String(p_table_id)],
        },
      },
      { data: { key: 'lookup', config: { via: 'far' } } },
    ],
    reverse_columns: [{ key: 'far', source_table_id: 'u' }],
  })
  await records.fields({ table_id })
  expect(
    argsOf('applicable_fields')
      .map(({ p_table_id }) => p_table_id)
      .join(''),
  ).toBe(read)
})

test("only a client of several organizations looks for a table's owner; only a past total fails when that fails", async () => {
  // The door that looks for the owner refuses in both clients, so a result that succeeds shows
  // that the lookup was skipped or its failure was tolerated.
  const script = { read_records_by_ids: refused('42501'), record_aggregate: [], record_aggregate_as_of: [] }
  const [single, several] = [scriptedRecords(script), scriptedRecords(script, SEVERAL)]
  await single.records.recordAggregate({ table_id })
  expect(single.doors()).toEqual(['record_aggregate'])
  expect((await several.records.recordAggregate({ table_id })).ok).toBe(true)
  expect((await errorOf(several.records.recordAggregateAsOf({ table_id, recorded_at: 'then' }))).code).toBe('door')
})

test('a drill that timed out is reported with what was asked, but none of its values', async () => {
  const { records, reports, argsOf } = scriptedRecords({ drill_rows: refused('57014') })
  await records.drillRows({ source: { kind: 'entity', token: 'task' }, where: { secret: 1 }, search: ' ' })
  // The report names the token and the parts of the question, but not the value 1 in `where`. The
  // blank search is neither sent nor reported.
  expect({ sent: argsOf('drill_rows')[0]?.p_question, reported: reports[0]?.asked }).toEqual({
    sent: { where: { secret: 1 } },
    reported: 'task with where',
  })
})
