/*
 * Runs the records client against a shared local platform with demo organizations, so the store's
 * doors and the client's handling of their answers are checked together. Two clients act for
 * people of unequal reach: ada can open the harbor organization, ben is refused there. The fruit
 * table is made once at load and read by several groups, so a change to its rows would upset names
 * and totals expected elsewhere. Tests that change records or fields make tables of their own.
 */
import { call } from '@quendal/data'
import { consoleLines } from '@quendal/data/testing/console'
import { expiredDb, personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { describe, expect, test } from 'vitest'
import {
  checkTableOpens,
  createRecordsClient,
  linkLabels,
  locateRecord,
  publicFunctionCall,
  type RecordFilter,
  recordFilter,
  relationWords,
} from '..'
import { relativeWindow } from '../date-windows'
import { doorsCalledBy, firstReadsOf, madeTable, namesIn, recordsOnPlatform } from '../testing/on-platform'
import { dataOf, errorOf } from '../testing/results'

const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
const { orders, customers, boats } = DEMO_TABLES
const platform = await sharedPlatform()
const ada = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
const ben = await recordsOnPlatform(platform, DEMO_PEOPLE.ben)

/**
 * The rows are picked for their edges: two equal prices and one absent, a name with a quote and
 * SQL in it, a name with an accent and brackets, and tags that are once an empty list and once not
 * there at all.
 */
const fruit = await madeTable(ada, {
  fields: [
    { key: 'price', type: 'number' },
    { key: 'picked', type: 'datetime' },
    { key: 'tags', type: 'multi_select', options: ['sweet', 'sour'] },
    { key: 'cost', label: 'Cost', type: 'number', sensitivity: 'confidential' },
  ],
  rows: [
    { name: 'Pear', price: 10, picked: '2025-03-01T23:30:00-05:00', tags: ['sweet'], cost: 4 },
    { name: "a'; drop table x; --", price: 9, picked: '2025-03-02T01:00:00Z', tags: ['sweet', 'sour'] },
    { name: 'Éclair (big)', price: 10 },
    { name: 'Zest', tags: [] },
  ],
})
const { table_id } = fruit
const [PEAR, ODD, ECLAIR, ZEST] = ['Pear', "a'; drop table x; --", 'Éclair (big)', 'Zest']
const { compare, contains, empty, range, not, or } = recordFilter
/**
 * A field id. Filters take a field by its key, as in the plain objects below, or by its id, as in
 * the built ones.
 */
const price = fruit.fieldId('price')

describe('lists', () => {
  // A null in a list of values matches the empty price, and an empty list matches nothing. Pear
  // was picked at 04:30 UTC on March 2, after the bound of 02:00, and the other dated row at
  // 01:00. Both ne and the negated lt take in the row without a price. The range from 9 to 10
  // leaves out 10 itself, and contains ignores case and reads brackets as plain text.
  test.for<[RecordFilter, string[]]>([
    [{ price: 10 }, [PEAR, ECLAIR]],
    [{ price: [9, null] }, [ODD, ZEST]],
    [{ price: [] }, []],
    [{ name: ODD }, [ODD]],
    [{ tags: 'sour' }, [ODD]],
    [{ price: { gt: 9 }, name: PEAR }, [PEAR]],
    [{ picked: { from: '2025-03-02T02:00:00Z' } }, [PEAR]],
    [compare('ne', price, 10), [ODD, ZEST]],
    [not(compare('lt', price, 10)), [PEAR, ECLAIR, ZEST]],
    [range(price, { from: 9, to: 10 }), [ODD]],
    [contains(fruit.fieldId('name'), '(BIG)'), [ECLAIR]],
    [empty(fruit.fieldId('tags')), [ECLAIR, ZEST]],
    [or(), []],
  ])('the filter %j', async ([filter, names]) => {
    expect(namesIn(await dataOf(ada.list({ table_id, filter })))).toEqual(names)
  })

  // These are refused, unlike a well-formed key that no field has, which further down is ignored
  // and reported.
  test.for<RecordFilter>([{ 'x") or true --': 1 }, { op: 'or true', args: [{ field: 'name' }, { const: 1 }] }])(
    'the filter %j is refused',
    async (filter) => {
      expect((await errorOf(ada.list({ table_id, filter }))).code).toBe('invalid_argument')
    },
  )

  test('2,500 rows are counted, and read whole by their cursors in an order with many ties', async () => {
    expect(await dataOf(ada.listPage({ table_id: orders.id, limit: 1 }))).toMatchObject({ total: orders.records })
    // Keyed by record id: a row that came twice would not raise the size, and a skipped one would
    // lower it, so the size check finds both kinds of slip at page borders. At 1,000 a page, 2,500
    // rows take three reads.
    const amounts = new Map<string, number>()
    let after: string | null = null
    do {
      const sort = [{ field: 'amount', direction: 'desc' }] as const
      const page = await dataOf(ada.listKeyset({ table_id: orders.id, sort, after, limit: 1000 }))
      for (const { id, document } of page.rows) amounts.set(id, Number(document.amount))
      after = page.cursor as string | null
    } while (after)
    expect(amounts.size).toBe(orders.records)
    // A map keeps the order of insertion, so its values stand as the pages delivered them.
    expect([...amounts.values()]).toEqual([...amounts.values()].toSorted((one, other) => other - one))
  })

  test('cursors pass through empty values and several keys', async () => {
    // The rows without a picked date come last although the direction is descending, and name then
    // puts Zest before Éclair. The field gone does not exist and is reported with each page
    // instead of failing it.
    const sort = [
      { field: 'picked', direction: 'desc' },
      { field: 'gone' },
      { field: 'name', direction: 'desc' },
    ] as const
    const names: unknown[] = []
    // The cursor starts undefined, for the first page, and null ends the loop. With one row a
    // page, each step has to resume from a single row, also from one whose picked is empty.
    for (let after: string | null | undefined; after !== null; ) {
      const page = await dataOf(ada.listKeyset({ table_id, sort, after, limit: 1 }))
      expect(page.sort_ignored).toEqual(['gone'])
      names.push(...namesIn(page))
      after = page.cursor as string | null
    }
    expect(names).toEqual([PEAR, ODD, ZEST, ECLAIR])
  })

  test('a page goes on without a view and a field that are gone, and says so', async () => {
    // The condition on retired is dropped and the one on price stays. Pear also costs 10, so it is
    // the search that narrows the page to one row.
    const filter = recordFilter.and(compare('eq', price, 10), compare('eq', 'retired', 1))
    const page = await dataOf(ada.listPage({ table_id, filter, search: 'éCL', view_id: crypto.randomUUID() }))
    expect(page).toMatchObject({ total: 1, view_gone: true, filter_ignored: ['retired'] })
    expect(namesIn(page)).toEqual([ECLAIR])
    // With its sole condition ignored, the filter lets through the whole table, hence 4.
    expect(await dataOf(ada.listPage({ table_id, filter: { old: 1 } }))).toMatchObject({
      total: 4,
      filter_ignored: ['old'],
    })
  })

  test('views and rules', async () => {
    // One insert makes two rows with the same filter and sort, which differ in kind alone: a view
    // and a rule.
    const saved = await platform.control.sql<{ id: string }>(
      `insert into store.views (organization_id, table_id, kind, name, filters, sort)
       select $1, $2, kind, 'Dear', '{"price": 10}', '[{"field": "name"}]' from unnest('{view, rule}'::text[]) kind returning id`,
      [northwind.id, table_id],
    )
    const [view_id = '', rule_id = ''] = saved.map(({ id }) => id)
    const fresh = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
    // The rule is not listed among the views, since the match also checks the length of the list.
    expect(await dataOf(fresh.views({ table_id }))).toMatchObject([{ view_id, filters: { price: 10 } }])
    // The view's sort by name puts Éclair before Pear. The rule finds the same two members but
    // gives them in the table's order.
    expect(namesIn(await dataOf(ada.listPage({ table_id, view_id })))).toEqual([ECLAIR, PEAR])
    // The offset skips Éclair. Pear's position is 2 because positions count from the start of the
    // view, not of the page.
    expect(await dataOf(ada.readInViewOrder({ view_id, offset: 1 }))).toMatchObject([{ id: fruit.id(0), position: 2 }])
    expect(namesIn({ rows: await dataOf(ada.ruleMembersVisible({ rule_id })) })).toEqual([PEAR, ECLAIR])
  })

  test('a query by relation and value pages through its candidates', async () => {
    const [customer] = (await dataOf(ada.list({ table_id: customers.id, limit: 1 }))).rows
    // A day 350 days back, as a date without a time. It moves with the clock.
    const to = new Date(Date.now() - 350 * 86_400_000).toISOString().slice(0, 10)
    const theirs = { customer: customer?.id, ordered_on: { to } }
    // The plain list with the same conditions serves as the yardstick: the query must give its
    // third and fourth names and its full count.
    const expected = await dataOf(ada.list({ table_id: orders.id, filter: theirs }))
    const page = await dataOf(
      ada.query({
        table_id: orders.id,
        relations: [{ record_id: customer?.id ?? '', role: 'customer' }],
        promoted: [{ field_key: 'ordered_on', equals: theirs.ordered_on }],
        offset: 2,
        limit: 2,
      }),
    )
    expect({ names: namesIn(page), total: page.total }).toEqual({
      names: namesIn(expected).slice(2, 4),
      total: namesIn(expected).length,
    })
    // Makes sure that rows remain beyond the page, so that a total which counted only the rows
    // seen so far would not pass.
    expect(page.total).toBeGreaterThan(4)
  })

  test('past states', async () => {
    const made = await madeTable(ada, { rows: [{ name: 'then' }] })
    // The doors stamp the present time, so the record and its revision are moved into the past
    // directly in the store. The patch that follows is then the only change of today.
    const backdate = `update store.records set created_at = '2025-01-01' where id = $1`
    await platform.control.sql(backdate, made.ids)
    await platform.control.sql(`update store.revisions set written_at = '2025-01-01' where record_id = $1`, made.ids)
    await dataOf(ada.recordUpdate({ record_id: made.id(0), patch: { name: 'now' } }))
    // On this clock the record is absent the day before its creation, and has its first name on
    // the day itself.
    const on = (at: string) => dataOf(ada.query({ table_id: made.table_id, asOf: { clock: 'world', at } }))
    const states = { before: namesIn(await on('2024-12-31')), after: namesIn(await on('2025-01-01T09:00')) }
    expect(states).toEqual({ before: [], after: ['then'] })
    const asOf = { clock: 'recorded', at: '2025-02-01T00:00Z' } as const
    // The condition asks for the present name, now, yet the row comes back as then. Candidates are
    // chosen by today's values and afterwards shown as they were at the asked time.
    const promoted = [{ field_key: 'name', equals: 'now' }]
    expect(namesIn(await dataOf(ada.query({ table_id: made.table_id, promoted, asOf })))).toEqual(['then'])
    const past = ada.recordAggregateAsOf({ table_id: made.table_id, recorded_at: asOf.at, group_by: 'name' })
    expect(await dataOf(past)).toEqual([{ bucket: 'then', result: 1, row_count: 1 }])
    expect(await dataOf(ada.recordValuesVersioned({ record_id: made.id(0) }))).toEqual({
      name: { value: 'now', version: 3 },
    })
  })
})

describe('what a member may not see', () => {
  test('a withheld field gives nothing away through a read, a filter, a total or its history', async () => {
    // Pear is the one row with a cost. The read names the field as hidden and gives a reason, but
    // not the value.
    const read = await dataOf(ben.recordRead({ record_id: fruit.id(0), withVersion: true }))
    expect(read).toMatchObject({ hidden: { cost: { reason: 'sensitive' } }, version: 1 })
    const [revision] = await dataOf(ben.revisions({ record_id: fruit.id(0) }))
    expect(read.document).not.toHaveProperty('cost')
    expect(revision?.document).not.toHaveProperty('cost')
    // The filter uses the true cost, 4, and still finds nothing. A match would let a member find
    // out the value by trying numbers.
    expect(namesIn(await dataOf(ben.list({ table_id, filter: { cost: 4 } })))).toEqual([])
    // The total is null and comes with what would be needed to see it, so it cannot be taken for a
    // sum of nothing.
    expect(await dataOf(ben.recordAggregate({ table_id, measures: [{ op: 'sum', key: 'cost' }] }))).toMatchObject([
      { measures: { sum_cost: null }, withheld: { sum_cost: { needs: 'admin', label: 'Cost' } } },
    ])
    // Neither way around the limit is open: lowering the field's sensitivity is refused, and so is
    // copying the table together with its records.
    const uncover = ben.fieldUpdate({ field_id: fruit.fieldId('cost'), patch: { sensitivity: 'public' } })
    expect((await errorOf(uncover)).code).toBe('door')
    expect((await errorOf(ben.tableDuplicate({ table_id, with_records: true }))).code).toBe('door')
  })

  test("others' records of a table of own records are counted as locked", async () => {
    // With members_reach set to own, a member sees the records that they wrote themselves. Two
    // belong to ada, and ben adds one.
    const diary = await madeTable(ada, { spec: { members_reach: 'own' }, rows: [{ name: 'a' }, { name: 'b' }] })
    await dataOf(ben.recordWrite({ table_id: diary.table_id, data: { name: 'mine' } }))
    // The three ways to list must agree: one row, a total of one, and the other two told as a bare
    // number.
    for (const read of [ben.list, ben.listPage, ben.listKeyset]) {
      expect(await dataOf<unknown>(read({ table_id: diary.table_id }))).toMatchObject({
        rows: [{ document: { name: 'mine' } }],
        total: 1,
        locked: 2,
      })
    }
    expect((await errorOf(ben.recordRead({ record_id: diary.id(0) }))).code).toBe('door')
    expect((await errorOf(ben.recordDelete({ record_id: diary.id(0) }))).code).toBe('door')
    // Having no level on a record does not touch the level on its table, where ben may still
    // write.
    expect(await dataOf(ben.myLevels({ ids: [diary.id(0), diary.table_id] }))).toMatchObject([
      { level: null },
      { level: 'editor' },
    ])
    expect(await dataOf(ben.tableRowCounts({ table_ids: [diary.table_id] }))).toMatchObject([{ visible_rows: 1 }])
    // An estimate must keep to the visible rows too; a raw estimate for the table would give away
    // the locked ones.
    expect(await dataOf(ben.listPage({ table_id: diary.table_id, count: 'estimated' }))).toMatchObject({
      total: 1,
      total_estimated: true,
    })
  })

  test('a withheld field stays withheld once it is archived, also in a copy of its table', async () => {
    const made = await madeTable(ada, {
      fields: [{ key: 'pay', sensitivity: 'confidential' }],
      rows: [{ name: 'a', pay: 'much' }],
    })
    // A field is itself a record, so archiving it goes through recordDelete with the field's id.
    await dataOf(ada.recordDelete({ record_id: made.fieldId('pay') }))
    // The copy is made by ada, who may see pay, so the archived values could travel along with the
    // records.
    const copy = await dataOf(ada.tableDuplicate({ table_id: made.table_id, with_records: true }))
    for (const table_id of [made.table_id, copy.table.id]) {
      // The whole documents are compared, so a leftover pay key would fail the test in either
      // table.
      expect((await dataOf(ben.list({ table_id }))).rows.map(({ document }) => document)).toEqual([{ name: 'a' }])
    }
  })

  test("a field of one's own table is no way to the records of another", async () => {
    const diary = await madeTable(ada, { rows: [{ name: 'a' }] })
    // Made while ben can still reach the diary, whose reach is narrowed on the next line. The
    // order matters: his field goes on pointing at a table whose records he may no longer see.
    const own = await madeTable(ben, { fields: [{ key: 'pick', type: 'select', options_table_id: diary.table_id }] })
    await dataOf(ada.recordUpdate({ record_id: diary.table_id, patch: { members_reach: 'own' } }))
    // In turn: writing options through the old pointer, pointing an existing field at the diary,
    // declaring a new field on it, choosing a table of another organization, and giving a relation
    // a target that is no table's id.
    const attempts = [
      ben.fieldUpdate({ field_id: own.fieldId('pick'), patch: { options: [] } }),
      ben.fieldUpdate({ field_id: own.fieldId('name'), patch: { options_table_id: diary.table_id } }),
      ben.fieldDeclare({ table_id: own.table_id, spec: { key: 'more', options_table_id: diary.table_id } }),
      ada.fieldDeclare({ table_id: own.table_id, spec: { key: 'far', options_table_id: boats.id } }),
      ben.fieldDeclare({ table_id: own.table_id, spec: { key: 'odd', type: 'relation', relation_target: 'x' } }),
    ]
    // A success would show as true in this list, so one attempt that got through stands out by its
    // place.
    expect((await Promise.all(attempts)).map((answer) => answer.ok || answer.error.code)).toEqual([
      'door',
      'door',
      'door',
      'not_found',
      'invalid_argument',
    ])
    // The diary still has its one row, so the refused attempts left nothing behind.
    expect(namesIn(await dataOf(ada.list(diary)))).toEqual(['a'])
  })

  test("links give the names of records in their field's table alone, also where they are older than its choice", async () => {
    const diary = await madeTable(ada, { rows: [{ name: 'secret' }] })
    // The relation has no target table at first, so it can hold a link to a diary record.
    const own = await madeTable(ben, {
      fields: [{ key: 'far', type: 'relation' }],
      rows: [{ name: 'a', far: diary.id(0) }],
    })
    const field_id = own.fieldId('far')
    const words = () => dataOf(ada.relationWordsMany({ field_id, record_ids: [diary.id(0)] }))
    expect(await words()).toEqual({ [diary.id(0)]: 'secret' })
    // Now the field points at orders, but the stored link still leads to the diary. The words stop
    // even for ada, who owns that record: the field's table decides, not the asker's reach.
    await dataOf(ben.fieldUpdate({ field_id, patch: { relation_target: orders.id } }))
    expect(await words()).toEqual({})
  })

  test("another organization's table", async () => {
    // Asking inside the other organization is refused at the door. Asking from one's own gives
    // not_found, so the answer does not reveal that the table exists elsewhere.
    expect((await errorOf(ben.inOrganization(harbor.id).list({ table_id: boats.id }))).code).toBe('door')
    expect((await errorOf(ben.list({ table_id: boats.id }))).code).toBe('not_found')
    // A table that does not open is an answer here, not an error: the check succeeds and opens is
    // false.
    expect(await checkTableOpens(ben, boats.id)).toEqual({ ok: true, opens: false })
    expect(await checkTableOpens(ada, boats.id)).toEqual({ ok: true, opens: true })
    // One refused organization does not spoil the others: its error stands beside the tables that
    // were found.
    expect(
      await dataOf(ben.tableFindMany({ organizationIds: [harbor.id, northwind.id], slug: 'orders' })),
    ).toMatchObject({
      tables: [{ id: orders.id, name: 'Orders' }],
      refused: [{ organization_id: harbor.id, error: { code: 'door' } }],
    })
  })
})

describe('tables and organizations', () => {
  test('reads fan out over the further organizations', async () => {
    // The client keeps northwind as its main organization and reads the two others as well, one of
    // which is archived.
    const records = await recordsOnPlatform(platform, DEMO_PEOPLE.ada, { organizationIds: [harbor.id, oldMill.id] })
    const tables = (await dataOf(records.tableList())).map(({ name }) => name)
    // Boats belongs to harbor and Customers to northwind, so the names are sorted across
    // organizations and not joined one after the other.
    expect(tables.slice(0, 4)).toEqual(['Boats', 'Bookings', 'Clients', 'Customers'])
    expect(await dataOf(records.ownerOrganization({ table_id: boats.id }))).toBe(harbor.id)
    expect(await dataOf(records.recordAggregate({ table_id: boats.id }))).toMatchObject([
      { row_count: 3, organization_id: harbor.id },
    ])
    // The archived organization is told apart with a reason, and the reads above succeed in spite
    // of it.
    expect(await dataOf(records.organizationsOpen())).toEqual({
      open: [northwind.id, harbor.id],
      unavailable: [{ organization_id: oldMill.id, reason: 'This organization is archived.' }],
    })
    // The space is trimmed and case is ignored, so " CITY" finds the key city.
    expect((await dataOf(records.metadataSearch({ text: ' CITY' }))).matches).toMatchObject([
      { kind: 'field', key: 'city', table_id: customers.id },
    ])
  })

  test('what is known of tables', async () => {
    const table_ids = [customers.id]
    expect(await dataOf(ada.tableUsedBy({ table_id: customers.id }))).toMatchObject([
      { kind: 'relation', on_table_name: 'Orders' },
    ])
    expect(await dataOf(ada.tablesLiveWhere({ table_ids }))).toEqual([
      { table_id: customers.id, lives_in: 'record', why: null },
    ])
    expect(await dataOf(ada.tableMapListFields({ table_ids }))).toMatchObject([
      { field_key: 'name' },
      { field_key: 'city' },
    ])
    expect(await dataOf(ada.entityTable({ token: 'project' }))).toMatchObject({ table_name: 'projects' })
    expect((await errorOf(ada.entityTable({ token: 'nothing' }))).code).toBe('not_found')
    expect(await dataOf(ada.similarBuiltIn({ name: 'Projects', columns: [] }))).toMatchObject({ builtin: 'project' })
    expect(await dataOf(ada.similarBuiltIn({ name: 'Fruit', columns: ['Name'] }))).toBeNull()
    // The client's own organization is northwind, yet the record is found in harbor: the search
    // needs the id alone.
    expect(await locateRecord(ada.config.dataSource, boats.id)).toMatchObject({
      organizationId: harbor.id,
      kind: 'table',
      rowsVisible: 3,
    })
    // Called on the data source itself, without a client method in between, so this checks the
    // door's raw answer.
    const home = await ben.config.dataSource.rpc('data_home', { p_include_platform_tables: false })
    expect(home.data).toMatchObject({
      tables: expect.arrayContaining([
        expect.objectContaining({ table_id: orders.id, created_by_name: DEMO_PEOPLE.ada.name }),
      ]),
    })
  })

  test("one bundle brings a table's first reads the same data as their own doors", async () => {
    const bundled = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
    // With opensInOneCall off, the second client asks the single doors. The spread makes a copy,
    // so the first client keeps its setting.
    const dataSource = { ...bundled.config.dataSource, opensInOneCall: false }
    const singly = await firstReadsOf(createRecordsClient({ ...bundled.config, dataSource }), customers.id)
    const doors = await doorsCalledBy(platform, async () => {
      // The table read is started together with the first reads, to show that it joins their
      // bundle and does not call a door of its own.
      const [reads, table] = await Promise.all([
        firstReadsOf(bundled, customers.id),
        bundled.tableRead({ table_id: customers.id }),
      ])
      expect(reads).toEqual(singly)
      expect(table).toMatchObject({ data: { name: 'Customers' } })
      // Asked after the others have finished, and still answered from what the bundle brought: the
      // list of doors below holds one name.
      await dataOf(bundled.myLevels({ ids: [customers.id] }))
    })
    expect(doors).toEqual(['table_page_bundle'])
  })
})

describe('relations', () => {
  test('words, reverse links, names, labels, and what is worked out through a relation', async () => {
    // Pear lies in both baskets and the second fruit in one, which gives the reverse links below
    // their different totals. The binding fills holds with words and prices through the link.
    const baskets = await madeTable(ada, {
      spec: {
        kind_binding: {
          kind: 'basket',
          fields: { title: 'name', holds: 'fruit', prices: { link: 'fruit', field: 'price' } },
        },
      },
      fields: [
        { key: 'fruit', type: 'relation', multi: true, relation_target: table_id },
        { key: 'worth', type: 'rollup', config: { via: 'fruit', agg: 'sum', of: 'price' } },
        { key: 'prices', type: 'lookup', config: { via: 'fruit', pick: 'price' } },
      ],
      rows: [
        { name: 'One', fruit: [fruit.id(0), fruit.id(1)] },
        { name: 'Two', fruit: [fruit.id(0)] },
      ],
    })
    const [field_id, record_id] = [baskets.fieldId('fruit'), baskets.id(0)]
    const noField = '00000000-0000-0000-0000-000000000000'
    // The words are the same for the real field and for an id that belongs to no field. The id of
    // the boats table is in the ask as well and gets no entry.
    for (const asked of [field_id, noField]) {
      expect(await dataOf(ada.relationWordsMany({ field_id: asked, record_ids: [fruit.id(0), boats.id] }))).toEqual({
        [fruit.id(0)]: PEAR,
      })
    }
    // Limit and offset count for each record apart. Pear has two links, and skipping one leaves
    // Two. The second fruit has one, so its page is empty while its total still says 1.
    expect(
      await dataOf(
        ada.reverseLinksMany({ table_id, source_field_id: field_id, record_ids: fruit.ids, limit: 1, offset: 1 }),
      ),
    ).toEqual({
      [fruit.id(0)]: { total: 2, links: [{ id: baskets.id(1), words: 'Two' }] },
      [fruit.id(1)]: { total: 1, links: [] },
    })
    // Names are trimmed and compared without case. A name without a match keeps its place with an
    // empty list, so the caller can tell which one was not found.
    expect((await dataOf(ada.relationNamesMatch({ table_id, names: [' pear ', 'Plum'] }))).names).toEqual([
      { name: 'pear', matches: [{ id: fruit.id(0), words: PEAR }] },
      { name: 'Plum', matches: [] },
    ])
    const [project] = await platform.control.sql<{ id: string; name: string }>(
      'select id, name from projects.projects where organization_id = $1 limit 1',
      [northwind.id],
    )
    // One link leads to a built-in table and one to an ordinary record, so the answers show that
    // labels keep the links' order across both sorts.
    const links = [
      { token: 'project', id: project?.id ?? '' },
      { token: 'record', id: record_id },
    ]
    // Without an organization both links are found; in harbor, which holds neither, each label
    // comes back empty and keeps its place.
    expect(await dataOf(linkLabels(ada.config.dataSource, null, links))).toMatchObject([
      { label: project?.name },
      { label: 'One' },
    ])
    // Whoever has written a link need not see what it leads to.
    expect(await dataOf(linkLabels(ada.config.dataSource, harbor.id, links))).toMatchObject([
      { label: '' },
      { label: '' },
    ])

    const doors = await doorsCalledBy(platform, async () => {
      const read = await dataOf(ada.recordRead({ record_id, withComputed: true, withVersion: true }))
      // Pear costs 10 and the other fruit 9, so the rollup gives 19 and the lookup lists 10 and 9.
      // The record, its version and these values come through one door.
      expect(read).toMatchObject({ version: 1, computed: [{ field_key: 'worth', value: 19 }, { value: [10, 9] }] })
    })
    expect(doors).toEqual(['record_page_bundle'])
    expect((await dataOf(ada.fields({ table_id: baskets.table_id }))).at(-1)?.lookup_fields).toHaveLength(5)
    expect(await dataOf(ada.recordAsKind({ record_id }))).toMatchObject({
      value: { __kind: 'basket', title: 'One', holds: `${PEAR}, ${ODD}`, prices: [10, 9] },
      row: { titleField: 'name' },
    })
  })
})

describe('totals', () => {
  test('by group, by period in a zone, and by each of several values', async () => {
    // The measure max carries a name of its own, last. The others are named after their operation
    // and key, as in sum_price.
    const measures = [
      { op: 'sum', key: 'price' },
      { op: 'max', key: 'picked', as: 'last' },
      { op: 'median', key: 'price' },
    ]
    // The sum is 10 + 9 + 10 = 29, and the median of 9, 10 and 10 is 10. The row without a price
    // adds to row_count alone. The latest date is Pear's, which is 04:30 UTC on March 2, and it
    // comes back with the offset it was written with.
    expect(await dataOf(ada.recordAggregate({ table_id, measures }))).toEqual([
      { groups: {}, measures: { sum_price: 29, last: '2025-03-01T23:30:00-05:00', median_price: 10 }, row_count: 4 },
    ])
    // The filter leaves the row picked at 01:00 UTC on March 2. In Chicago that is 19:00 on March
    // 1, so the day of the bucket shows that the zone was applied.
    const byDay = await dataOf(
      ada.recordAggregate({
        table_id,
        bucket: { key: 'picked', by: 'day' },
        time_zone: 'America/Chicago',
        filter: { price: 9 },
      }),
    )
    expect(byDay).toMatchObject([{ groups: { picked_day: '2025-03-01' } }])
    // Two rows are sweet, one is sour and two have no tag. The counts add up to 5 for 4 rows,
    // because the row with both tags counts once under each.
    const byTag = await dataOf(ada.recordAggregate({ table_id, groupBy: ['tags'], splitMulti: true }))
    expect(byTag.map(({ row_count }) => row_count)).toEqual([2, 2, 1])
    expect((await errorOf(ada.recordAggregate({ table_id, compare: { period: 'month' } }))).code).toBe('not_supported')
  })

  test.for(['yesterday', 'this_week', 'last_quarter', 'next_7_days', 'last_7_days', 'past_3_days', 'year_to_date'])(
    'the store cuts the window %s where pages do',
    async (relative) => {
      const window = { relative, tz: 'Pacific/Auckland' }
      // The store returns its own now beside the bounds, and the page's side is worked out from
      // that instant. With two clocks, a midnight between the calls would make the windows differ.
      const [store] = await platform.control.sql<{ now: string; bounds: object }>(
        'select to_jsonb(now()) as now, store.window_bounds($1::text::jsonb, false) as bounds',
        [JSON.stringify(window)],
      )
      expect(store?.bounds).toEqual(relativeWindow(window, { zone: window.tz, now: new Date(store?.now ?? '') }))
    },
  )

  test('a relative window in a total', async () => {
    // Both dated rows lie in the past and count. The two without a date belong to no window.
    const filter = { picked: { relative: 'before_today' } }
    expect(await dataOf(ada.recordAggregate({ table_id, filter }))).toMatchObject([{ row_count: 2 }])
    expect(namesIn(await dataOf(ada.list({ table_id, filter })))).toEqual([PEAR, ODD])
  })

  test('drills of a built-in table', async () => {
    const source = { kind: 'entity', token: 'project' } as const
    // With a limit of one group the remaining rows are folded into other, so group and other
    // together must make up the total of 2,500.
    const { rows } = (await dataOf(
      ada.drillAsk({ source, question: { by: ['status'], show: ['count'], limit: 1 } }),
    )) as {
      rows: { kind: string; groups: object; row_count: number }[]
    }
    const [group, other, total] = rows
    expect(rows.map(({ kind }) => kind)).toEqual(['group', 'other', 'total'])
    expect(total?.row_count).toBe(2500)
    expect(other?.row_count).toBe(2500 - (group?.row_count ?? 0))
    // The group's own values serve as the condition for its rows. The total equals the group's
    // count although the limit lets one row through.
    expect(await dataOf(ada.drillRows({ source, where: { ...group?.groups }, columns: ['status'], limit: 1 }))).toEqual(
      {
        total: group?.row_count,
        rows: [{ id: expect.any(String), ...group?.groups }],
      },
    )
    expect((await dataOf(ada.drillDescribe({ source }))).measures).toContainEqual({
      key: 'sum_priority',
      op: 'sum',
      of: 'priority',
    })
  })
})

test('a read gets past an expired token, a schema cache reload and a cut connection', async () => {
  consoleLines('warn')
  // The client starts with an expired token, and the faults below then hit the same door, so one
  // read has three obstacles to get past.
  const expired = await expiredDb(platform, DEMO_PEOPLE.ada)
  const records = createRecordsClient({ dataSource: expired.db.client, organizationId: northwind.id })
  const path = '/rest/v1/rpc/read_records_matching'
  // The connection is cut once before the door answers, and the next fault answers with
  // PostgREST's code for a schema cache that is not ready.
  await platform.control.addFault({ path, answer: { kind: 'cut', when: 'before' } })
  await platform.control.addFault({ path, answer: { kind: 'database-error', code: 'PGRST002' } })
  expect((await dataOf(records.list({ table_id }))).total).toBe(4)
  // One renewal is enough: the retries after the faults go on with the new token.
  expect(expired.renewals).toBe(1)
})

test('doors and public functions can also be called by their names', async () => {
  // Called by name, a door takes its own parameter names with the p_ prefix and not the client's.
  const args = { p_organization_id: northwind.id, p_field_id: price, p_record_ids: [fruit.id(0)] }
  expect(await call(await personDb(platform, DEMO_PEOPLE.ben), relationWords, args)).toMatchObject([{ words: PEAR }])
  expect(await publicFunctionCall(ben, 'mbr_for_user', { p_container_type: 'organization' })).toHaveLength(1)
  // Here a failure is thrown, whereas the client's methods return it as a result, so callers need
  // a catch.
  await expect(publicFunctionCall(ben, 'nothing', {})).rejects.toThrow('Could not find the function')
})
