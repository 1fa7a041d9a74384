/*
 * Runs record, table, import, form, button and scope operations against one local platform and
 * checks what the store saves, refuses and reports. Two callers, ada and ben, share that platform,
 * so one can see or collide with what the other wrote. Tests mostly build their own tables with
 * madeTable, then pass results through dataOf where success is expected and errorOf where a
 * refusal is. The tables strict and loose are built once at load and shared by the parametrised
 * cases, and some tests read demo tables. Injected faults and archived rows live on the shared
 * platform, so what one test leaves behind can reach the next.
 */
import { sharedOpLedger } from '@quendal/data/entity/op-ledger'
import { restRequests } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { describe, expect, test } from 'vitest'
import {
  archivedOrganizationOf,
  isArchivedRecordRefusal,
  locateRecord,
  predictedRefusals,
  type RecordValues,
  staleWriteFacts,
} from '..'
import { doorsCalledBy, madeTable, namesIn, recordsOnPlatform } from '../testing/on-platform'
import { dataOf, errorOf } from '../testing/results'

/**
 * In these tests northwind holds the scopes, harbor is where tables are moved to, and oldMill is
 * archived, so writes and moves into it are refused.
 */
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
const platform = await sharedPlatform()
const ada = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)
const ben = await recordsOnPlatform(platform, DEMO_PEOPLE.ben)

/**
 * No test creates this task, yet links to it are expected to save. The refused cases further down
 * change its token or its id, or pass the id alone.
 */
const TASK = { token: 'task', id: '00000000-0000-4000-8000-000000000001' }

/**
 * Reads as ada whoever wrote the record, and works for live records only, since recordRead refuses
 * an archived one.
 */
const documentOf = async (record_id: string) => (await dataOf(ada.recordRead({ record_id }))).document
/**
 * Tests compare the result as an ordered array, so it checks the order of rows as well as their
 * names and number.
 */
const namesOf = async ({ table_id }: { table_id: string }) => namesIn(await dataOf(ada.list({ table_id })))
/**
 * The one seeded row exists so that a second TAKEN breaks the unique rule. The cases that write to
 * this table all expect a refusal, so it keeps that single row and 'A' stays free as a code that
 * passes both the unique rule and the pattern.
 */
const strict = await madeTable(ada, {
  fields: [
    { key: 'code', label: 'Code', required: true, rules: [{ kind: 'unique' }, { kind: 'pattern', value: '^[A-Z]+$' }] },
    { key: 'size', label: 'Size', type: 'number', rules: [{ kind: 'min', value: 1 }] },
    { key: 'due', label: 'Due', type: 'date' },
    { key: 'state', label: 'State', type: 'select', options: ['Open'] },
    { key: 'buyer', label: 'Buyer', type: 'relation', relation_target: DEMO_TABLES.customers.id },
  ],
  rows: [{ code: 'TAKEN' }],
})

/** Every kind of field whose values are more than words and numbers. */
const loose = await madeTable(ada, {
  fields: [
    { key: 'short', label: 'Short', rules: [{ kind: 'length', value: 2, min: 2 }] },
    { key: 'any', label: 'Any', type: 'json', required: true },
    { key: 'anys', label: 'Anys', type: 'json', multi: true },
    { key: 'place', label: 'Place', format: 'address' },
    { key: 'places', label: 'Places', format: 'address', multi: true },
    { key: 'about', label: 'About', type: 'relation', allowed_types: ['task', 'project'] },
    { key: 'abouts', label: 'Abouts', type: 'relation', allowed_types: ['task'], multi: true, relation_max: 2 },
  ],
})

describe('records', () => {
  // Both edits claim version 1. Ada's lands and makes version 2, so ben's is stale, and his
  // refusal carries version 2 and the name he was about to overwrite. The NUL at the end of
  // 'Ada\0' is dropped on the way in, which is why 'Ada' comes back.
  test('of two edits of one version the second is refused, with what the first left', async () => {
    const record_id = (await madeTable(ada, { rows: [{ name: 'first' }] })).id(0)
    const edit = (name: string) => ({ record_id, patch: { name }, expectedVersion: 1 })
    expect(await dataOf(ada.recordUpdate(edit('Ada\0')))).toEqual({ id: record_id, version: 2 })
    // This must directly follow ada's update: at(-1) takes the latest request, and another call in
    // between would put a different one there.
    expect(sharedOpLedger.isOwn((await restRequests(platform)).at(-1)?.headers['x-orvek-op-id'])).toBe(true)
    const refusal = await errorOf(ben.recordUpdate(edit('Ben')))
    expect(staleWriteFacts(refusal, record_id)).toEqual({ current_version: 2, contested_fields: { name: 'Ada' } })
    expect(await documentOf(record_id)).toEqual({ name: 'Ada' })
    // Revisions come newest first, so version 2 stands before the original document.
    expect(await dataOf(ben.revisions({ record_id }))).toMatchObject([{ version: 2 }, { document: { name: 'first' } }])
    // Ben is asking about a record that ada made and edited, hence mine is false.
    expect(await dataOf(ben.recordHeaders({ ids: [record_id] }))).toMatchObject([{ version: 2, mine: false }])
  })

  // In order: the required code is missing, lower case breaks the pattern, a number stands where
  // text belongs, a list where one value belongs, 0 is under the minimum of 1, 'soon' is no date,
  // and 'x' is no record id. The field definitions alone decide these, so a page can predict them
  // without looking at rows.
  test.for<RecordValues>([
    {},
    { code: 'low' },
    { code: 5 },
    { code: ['A'] },
    { code: 'A', size: 0 },
    { code: 'A', due: 'soon' },
    { code: 'A', buyer: 'x' },
  ])('the store refuses %j in the words that a page predicts', async (data) => {
    // Only the first prediction is compared. If nothing was predicted, the expected message is
    // undefined and the match fails, so a missed prediction cannot pass unnoticed.
    const [predicted] = predictedRefusals(await dataOf(ada.fields(strict)), data)
    expect(await errorOf(ada.recordWrite({ ...strict, data }))).toMatchObject({
      code: 'refused_by_rule',
      message: predicted?.message,
    })
  })

  // Length counts whole characters: two balloons are 4 UTF-16 units but fit a length of exactly 2.
  // Items of a multi json field may be lists themselves, an address may be an object or plain
  // text, and the same link given twice counts as two, which relation_max 2 still allows.
  test.for<RecordValues>([
    { short: '🎈🎈' },
    { any: ['a', 1] },
    { any: 7 },
    { anys: [{ a: 1 }, ['b'], 2] },
    { place: { street: 'Quay 1', lines: ['Hall'] } },
    { places: [{ street: 'Quay 1' }, 'Quay 2'] },
    { about: TASK },
    { abouts: [TASK, TASK] },
  ])('the store saves %j, and no page refuses it', async (values) => {
    // The required field any gets an empty object unless the case brings its own value, which wins
    // because it is spread last. Without this filler every case that leaves it out would be
    // refused for the wrong reason.
    const data = { any: {}, ...values }
    expect(predictedRefusals(await dataOf(ada.fields(loose)), data)).toEqual([])
    await dataOf(ada.recordWrite({ ...loose, data }))
  })

  // One balloon is too short and three are too long for a length of 2. An empty list does not
  // satisfy the required json field, though an empty object does. With allowed_types a link needs
  // both token and id, so a bare id is refused, as are a token outside the list, a malformed id, a
  // single link in a multi field, and three links where two is the maximum.
  test.for<RecordValues>([
    { short: '🎈' },
    { short: '🎈🎈🎈' },
    { any: [] },
    { anys: {} },
    { about: TASK.id },
    { about: { ...TASK, token: 'person' } },
    { about: { ...TASK, id: 'x' } },
    { abouts: TASK },
    { abouts: [TASK, TASK, TASK] },
  ])('the store refuses %j among other kinds of values, as predicted', async (values) => {
    const data = { any: {}, ...values }
    const [predicted] = predictedRefusals(await dataOf(ada.fields(loose)), data)
    expect((await errorOf(ada.recordWrite({ ...loose, data }))).message).toBe(predicted?.message)
  })

  // Each case breaks one thing and gives one code: the value clashes with the seeded row, the
  // buyer is a real record but of this table and not of customers, 'Shut' is not among the
  // options, and colour is not a field.
  test.for<[RecordValues, string]>([
    [{ code: 'TAKEN' }, 'already_exists'],
    [{ code: 'A', buyer: strict.id(0) }, 'missing_reference'],
    [{ code: 'A', state: 'Shut' }, 'refused_by_rule'],
    [{ code: 'A', colour: 'red' }, 'invalid_argument'],
  ])('%j is %s', async ([data, code]) => {
    expect((await errorOf(ada.recordWrite({ ...strict, data }))).code).toBe(code)
  })

  // The fault cuts the connection after the store has done its work, so the row exists although
  // the caller sees an error. Set for two calls, it would also cut a repeat, which keeps a retry
  // from hiding the failure.
  test('a write whose answer is lost is not taken for unsaved, a read is told as before', async () => {
    const made = await madeTable(ada)
    const lose = (door: string) =>
      platform.control.addFault({ path: `/rest/v1/rpc/${door}`, answer: { kind: 'cut', when: 'after' }, times: 2 })
    await lose('record_write')
    expect(await errorOf(ada.recordWrite({ ...made, data: { name: 'once' } }))).toMatchObject({
      code: 'unreachable',
      message: 'No answer came back, so this may have been saved.',
      hint: 'Look before you try again.',
      diagnostic: expect.stringContaining('got no response to the write recordWrite: TypeError: fetch failed'),
    })
    // A single row shows two things: the write was saved, and it was not sent a second time.
    expect(await namesOf(made)).toEqual(['once'])
    // A read changes nothing, so a lost answer calls for no warning to look first.
    await lose('read_records_matching')
    expect(await errorOf(ada.list(made))).toMatchObject({ hint: 'Try again.' })
    // The write was sent once, so one of its two cuts is still waiting. Left in place, it would
    // break the next test that calls record_write.
    await platform.control.clearFaults()
  })

  // Ben archives what ada made, so the two people can be told apart in the archive listing.
  test('archiving and bringing back', async () => {
    const made = await madeTable(ada, { rows: [{ name: 'a' }] })
    const record_id = made.id(0)
    await dataOf(ben.recordDelete({ record_id }))
    expect(isArchivedRecordRefusal(await errorOf(ada.recordRead({ record_id })))).toBe(true)
    expect(await dataOf(ada.listArchived(made))).toMatchObject({
      rows: [{ archivedByName: DEMO_PEOPLE.ben.name }],
      total: 1,
    })
    // The lane 'mine' goes by who archived a record, not by who made it: ada made this one, but
    // ben archived it, so her lane is empty.
    expect((await dataOf(ada.listArchived({ ...made, lane: 'mine' }))).rows).toEqual([])
    await dataOf(ada.recordRestore({ record_id }))
    expect(await namesOf(made)).toEqual(['a'])

    // The write is addressed to the archived organization itself, and the refusal carries that
    // organization's id.
    const write = ada.inOrganization(oldMill.id).recordWrite({ table_id: DEMO_TABLES.recipes.id, data: { name: 'x' } })
    expect(archivedOrganizationOf(await errorOf(write))).toBe(oldMill.id)
  })

  test('a batch is written whole or not at all', async () => {
    const made = await madeTable(ada, { rows: [{ name: 'a' }, { name: 'b' }] })
    // The middle change has no op and takes the record away. Only the last one carries a version,
    // so that number decides whether the whole batch goes through.
    const changes = (expected_version: number) =>
      [
        { op: 'insert', data: { name: 'c' } },
        { record_id: made.id(0) },
        { op: 'update', record_id: made.id(1), patch: { name: 'B' }, expected_version },
      ] as const
    // Version 7 is stale, as the row is still at 1. Had any part of this batch stayed, the second
    // attempt would leave two rows named 'c' or find 'a' already gone.
    expect((await errorOf(ada.recordChangeMany({ ...made, changes: changes(7) }))).code).toBe('stale_write')
    expect(await dataOf(ada.recordChangeMany({ ...made, changes: changes(1) }))).toHaveLength(3)
    expect(await namesOf(made)).toEqual(['B', 'c'])
  })

  // 40001 is the database's serialization failure: the transaction was undone, so sending it again
  // cannot save twice. A cut connection gives no such certainty, so that write is not repeated.
  test('a write is repeated after a rollback, but never when its response was lost', async () => {
    const made = await madeTable(ada)
    const path = '/rest/v1/rpc/record_write'
    const write = (name: string) => ada.recordWrite({ ...made, data: { name } })
    await platform.control.addFault({ path, answer: { kind: 'database-error', code: '40001' } })
    // Two calls are the failed one and its repeat.
    expect(await doorsCalledBy(platform, () => dataOf(write('rolled back')))).toHaveLength(2)
    await platform.control.addFault({ path, answer: { kind: 'cut', when: 'after' } })
    expect((await errorOf(write('lost'))).code).toBe('unreachable')
    // 'lost' is there once, although its caller was told that the store was unreachable.
    expect(await namesOf(made)).toEqual(['rolled back', 'lost'])
  })

  test('a graph is written, and read back as a kind with its contained records', async () => {
    const steps = await madeTable(ada)
    // Marks a relation whose linked records belong to their parent. recordAsKind then nests them
    // as 'step' values instead of giving their ids.
    const contained = {
      relation_target: steps.table_id,
      target_table_id: steps.table_id,
      child_kind: 'step',
      kind_many: true,
    }
    const recipes = await madeTable(ada, {
      spec: { row_kind: 'recipe' },
      fields: [
        { key: 'steps', type: 'relation', multi: true, ...contained },
        { key: 'best', type: 'relation', kept_by: 'agent_output' },
      ],
    })
    // Handed over as step 2, then step 1, so the read further down shows that position sets the
    // order and not the order of writing.
    const children = [2, 1].map((position) => ({ data: { name: `step ${position}` }, role: 'steps', position }))
    // The number in to is an index into children, so best points at the first child handed over,
    // which is step 2.
    const edges = [{ from: 'parent', to: 0, role: 'best' }]
    const graph = await dataOf(ada.recordWriteGraph({ ...recipes, parent: { name: 'Bread' }, children, edges }))
    expect((await documentOf(graph.id)).best).toBe(graph.children[0])
    // The field best is in the stored document but not in this value, and toEqual would fail if it
    // appeared.
    expect((await dataOf(ada.recordAsKind({ record_id: graph.id }))).value).toEqual({
      __kind: 'recipe',
      name: 'Bread',
      steps: [1, 2].map((position) => ({ __kind: 'step', name: `step ${position}` })),
    })
  })

  test('a merge keeps the values and links of both', async () => {
    const people = await madeTable(ada, {
      fields: [{ key: 'city' }],
      rows: [{ name: 'Jo' }, { name: 'Joe', city: 'Leeds' }],
    })
    const notes = await madeTable(ada, {
      fields: [{ key: 'about', type: 'relation', relation_target: people.table_id }],
      rows: [{ about: people.id(1) }],
    })
    // The winner's own value stands where both have one, so the name stays 'Jo'. It takes over the
    // city that it lacks, and the note that linked to the loser now links to the winner.
    await dataOf(ada.migrateMerge({ winner_id: people.id(0), loser_id: people.id(1) }))
    expect({ winner: await documentOf(people.id(0)), linked: await documentOf(notes.id(0)) }).toEqual({
      winner: { name: 'Jo', city: 'Leeds' },
      linked: { about: people.id(0) },
    })
    // The loser's id still resolves, to the winner, so a link kept elsewhere can be followed.
    expect(await locateRecord(ada.config.dataSource, people.id(1))).toMatchObject({
      live: false,
      resolvedId: people.id(0),
    })
  })
})

describe('tables and fields', () => {
  // The second call finds the table by its name. It adds done but leaves title as text and only
  // reports the difference; a number field is called 'range' in that report.
  test('ensuring a table makes it once, adds what it lacks and names what differs', async () => {
    const ensure = (...fields: RecordValues[]) => dataOf(ada.tableEnsure({ spec: { name: 'Café notes', fields } }))
    const { table_id, created } = await ensure({ key: 'title' })
    expect(created).toBe(true)
    expect(await ensure({ key: 'title', type: 'number' }, { key: 'done', type: 'checkbox' })).toMatchObject({
      table_id,
      created: false,
      drift: [{ key: 'title', declared: 'range', found: 'text' }],
    })
    // With no key given, one is made from the label: 'Old one' becomes old_one. A field is itself
    // a record, so recordDelete retires it.
    const retired = await dataOf(ada.fieldDeclare({ table_id, spec: { label: 'Old one' } }))
    await dataOf(ada.recordDelete({ record_id: retired }))
    expect((await dataOf(ada.fields({ table_id }))).map(({ key }) => key)).toEqual(['title', 'done'])
    expect(await dataOf(ada.fieldsRetired({ table_id }))).toMatchObject([{ document: { key: 'old_one' } }])
    // The slug is made from the name without accents: 'Café notes' becomes cafe_notes.
    expect(await dataOf(ada.tableFind({ slug: 'cafe_notes' }))).toMatchObject({ id: table_id, name: 'Café notes' })
    // Unlike ensuring, declaring a key that is already there is refused.
    expect((await errorOf(ada.fieldDeclareMany({ table_id, specs: [{ key: 'done' }] }))).code).toBe('already_exists')
  })

  test('choices are added, retired and renamed', async () => {
    const made = await madeTable(ada, {
      fields: [{ key: 'state', label: 'Mood', type: 'select', options: ['Glad', 'Sad'] }],
      rows: [{}],
    })
    const field_id = made.fieldId('state')
    // The list in options states which existing choices stay: 'glad' matches 'Glad' whatever the
    // case, and 'Sad', being left out, is retired and not removed. options_add then appends.
    await dataOf(ada.fieldUpdate({ field_id, patch: { options: ['glad'], options_add: ['Calm'] } }))
    // Adds the choice and uses it in one call. The record keeps the choice's id, not its label, as
    // the comparison with options[3] shows.
    await dataOf(
      ada.recordUpdateAddingChoices({ record_id: made.id(0), patch: { state: 'Cross' }, add: { state: ['Cross'] } }),
    )
    await dataOf(ada.fieldUpdate({ field_id, patch: { config: { allow_other: true } } }))
    const options = await dataOf(ada.fieldOptions({ field_id }))
    expect(options.map(({ label, metadata }) => (metadata.retired ? `-${label}` : label))).toEqual([
      'Glad',
      '-Sad',
      'Calm',
      'Cross',
    ])
    const id = options[3]?.id
    expect(await documentOf(made.id(0))).toEqual({ state: id })

    // The list took its name from the field's label, Mood, not from its key, state.
    const list_id = (await dataOf(ada.pickListIndex())).find(({ list_name }) => list_name === 'Mood')?.list_id ?? ''
    // Keeping the id while changing the label renames the choice for records that already hold it.
    // Choices left out of items are no longer offered for selection.
    await dataOf(ada.pickListUpdate({ list_id, list_name: 'Moods', items: [{ id, label: 'Angry' }] }))
    expect(await dataOf(ada.pickListForSelection({ list_id }))).toEqual([{ id, label: 'Angry' }])
    expect((await dataOf(ada.pickListGet({ list_id }))).list_name).toBe('Moods')
  })

  test('a table is copied in passes', async () => {
    const done: unknown[] = []
    const copy = await dataOf(
      ada.tableDuplicate({
        table_id: DEMO_TABLES.orders.id,
        with_records: true,
        // records can be absent from a progress report, hence the optional access. Reports come
        // before the first pass and after each one: 2500 rows in passes of 1000 give 0, 1000,
        // 2000, 2500.
        onProgress: ({ records }) => done.push(records?.done),
      }),
    )
    expect(done).toEqual([0, 1000, 2000, 2500])
    expect(copy).toMatchObject({
      table: { name: 'Orders copy' },
      from: { name: 'Orders' },
      copied: { fields: 6, records: 2500 },
    })
  })

  test('a table comes back whole, without what was archived before it', async () => {
    const made = await madeTable(ada, { rows: Array.from({ length: 30 }, (_, at) => ({ name: `${at}` })) })
    const { table_id } = made
    // Set by SQL so that this row's archiving clearly comes before the table's. Restoring the
    // table must leave it archived.
    await platform.control.sql(`update store.records set deleted_at = '2025-01-01' where id = $1`, [made.id(0)])
    await dataOf(ada.recordDelete({ record_id: table_id }))
    const found = { live: await dataOf(ada.tableRead(made)), archived: await dataOf(ada.tableArchived(made)) }
    expect(found).toMatchObject({ live: null, archived: { id: table_id } })
    // toMatchObject also compares array length, so a table left archived by another test would
    // make this fail.
    expect(await dataOf(ada.tableListArchived())).toMatchObject([{ id: table_id, archived_at: expect.any(String) }])
    const restored: unknown[] = []
    await dataOf(ada.tableRestoreWhole({ table_id, onPass: (pass) => restored.push(pass.restored) }))
    // Of 30 rows one was archived earlier, so 29 come back: a pass of 20, then one of 9.
    expect({ restored, rows: (await namesOf(made)).length }).toEqual({ restored: [20, 9], rows: 29 })
  })

  test('row defaults reach new records, and on request those that lack them', async () => {
    const made = await madeTable(ada, { fields: [{ key: 'unit' }], rows: [{}, { unit: 'g' }] })
    // A table is a record too, so its defaults are changed through recordUpdate. Rows that already
    // exist stay as they are until rowDefaultsApplyAll runs.
    await dataOf(ada.recordUpdate({ record_id: made.table_id, patch: { row_defaults: { unit: 'kg' } } }))
    expect(await documentOf(await dataOf(ada.recordWrite({ ...made, data: {} })))).toEqual({ unit: 'kg' })
    // Three rows are seen: {} gains 'kg', while 'g' and the 'kg' written just before keep what
    // they have.
    expect(await dataOf(ada.rowDefaultsApplyAll(made))).toMatchObject({
      seen: 3,
      changed: 1,
      kept_by_hand: 1,
      done: true,
    })
  })

  test('a table moves with its choices, unless links hold it', async () => {
    // Customers cannot move because relation fields of other tables point at it. The archived
    // oldMill is listed as a destination all the same, with ok false.
    expect(await dataOf(ada.tableHome({ table_id: DEMO_TABLES.customers.id }))).toMatchObject({
      mayMove: false,
      heldBy: expect.arrayContaining(['Customer']),
      destinations: [
        { id: harbor.id, ok: true },
        { id: oldMill.id, ok: false },
      ],
    })
    const made = await madeTable(ada, {
      fields: [{ key: 'hue', type: 'select', options: ['Red'] }],
      rows: [{ name: 'a', hue: 'Red' }],
    })
    const move = await dataOf(ada.tableMove({ ...made, to_organization_id: harbor.id, expected_version: 1 }))
    expect(move).toMatchObject({ to: { id: harbor.id }, carried: { records: 1, choiceLists: 1 } })
    // After the move the fields are read through harbor. The first is the name field, the second
    // is hue with its choice still attached.
    expect(await dataOf(ada.inOrganization(harbor.id).fields(made))).toMatchObject([
      {},
      { public_choices: [{ label: 'Red' }] },
    ])
    // Ben gets null here, not an error, for a table that has moved to harbor.
    expect(await dataOf(ben.tableHome(made))).toBeNull()
  })

  test('a list of choices that lives in another organization by now does not move along', async () => {
    const list = await madeTable(ada)
    const made = await madeTable(ada, {
      fields: [{ key: 'hue', label: 'Hue', type: 'select', options_table_id: list.table_id }],
    })
    // The order matters: the list moves by itself while the field that uses it is archived.
    // Bringing the field back then leaves it pointing at a list in another organization, so it
    // holds the table in place and no list is carried.
    await dataOf(ada.recordDelete({ record_id: made.fieldId('hue') }))
    await dataOf(ada.tableMove({ ...list, to_organization_id: harbor.id }))
    await dataOf(ada.recordRestore({ record_id: made.fieldId('hue') }))
    expect(await dataOf(ada.tableHome(made))).toMatchObject({ heldBy: ['Hue'], carries: { choiceLists: 0 } })
  })
})

test('an import from its plan to its report', async () => {
  const { table_id } = await madeTable(ada, { rows: [{ name: 'there' }] })
  const rows = [
    { Name: 'there', 'Unit price': '1' },
    { Name: 'new', 'Unit price': '2.5' },
    { Name: 'bad', 'Unit price': 'dear' },
  ]
  // 'Name' matches an existing field. 'Unit price' matches none, so its type is guessed from the
  // sample '1'.
  const plan = await dataOf(
    ada.importPlan({ table_id, columns: [{ header: 'Name' }, { header: 'Unit price', samples: ['1'] }] }),
  )
  expect(plan.columns).toMatchObject([
    { matched: true, field_key: 'name' },
    { matched: false, type: 'number' },
  ])
  // Only the first two rows are passed, so the new column is typed from '1' and '2.5'. The text
  // 'dear' stays out and is refused later as a value.
  const declared = await dataOf(
    ada.importDeclareColumns({ table_id, rows: rows.slice(0, 2), mapping: { Name: 'name' } }),
  )
  // Called twice with the same file_hash: first to start the import, and at the end to show that a
  // finished file is reported as already imported.
  const begin = () =>
    dataOf(ada.importBegin({ table_id, file_hash: 'abc', dedupe_key: 'name', source_columns: ['Name', 'Extra'] }))
  const { import_id } = await begin()
  // Each row has its own outcome and one refusal does not stop the rest: 'there' repeats a name
  // under dedupe_key, 'new' lands, and 'dear' is no number.
  const batch = await dataOf(ada.importRows({ import_id, rows, mapping: { Name: 'name', ...declared.mapping } }))
  expect(batch.outcomes.map(({ outcome }) => outcome)).toEqual(['duplicate', 'landed', 'refused'])
  // 'Extra' was named among the source columns but mapped to nothing, so it comes back as a
  // proposal.
  expect(await dataOf(ada.importFinish({ import_id, unmapped: 'propose' }))).toMatchObject({
    rows_seen: 3,
    rows_written: 1,
    proposals: [{ header: 'Extra' }],
  })
  expect((await dataOf(ada.list({ table_id }))).rows[1]?.document).toEqual({ name: 'new', unit_price: 2.5 })
  // Rows are counted from 1, so the third row handed in is row 3.
  expect((await dataOf(ada.importReport({ import_id }))).rows).toMatchObject([
    { row: 3, reason: 'Unit price takes a number, and it was given a text' },
  ])
  expect(await dataOf(ben.imports({ table_id }))).toMatchObject([{ import_id, rows_refused: 1 }])
  expect(await begin()).toMatchObject({ already: true })
})

test('an import reads cells as people write them', async () => {
  const fields = [
    { key: 'fee', label: 'Fee', type: 'currency', unit: 'USD' },
    { key: 'share', label: 'Share', type: 'percent' },
    { key: 'due', label: 'Due', type: 'date' },
    { key: 'paid', label: 'Paid', type: 'checkbox' },
  ]
  const made = await madeTable(ada, { fields })
  const row = { name: '02134', fee: '$1,200', share: '12 %', due: 'March 9, 2021', paid: '✓' }
  // The prefix keeps headers from matching the existing fields, so each type must be guessed from
  // the samples. The empty second sample must not disturb the guess. '02134' stays text, as a
  // number would lose its leading zero.
  const columns = Object.entries(row).map(([header, sample]) => ({ header: `New ${header}`, samples: [sample, ''] }))
  const plan = await dataOf(ada.importPlan({ ...made, columns }))
  expect(plan.columns.map(({ type }) => type)).toEqual(['text', 'currency', 'percent', 'date', 'checkbox'])
  expect(plan.columns[1]).toMatchObject({ unit: '$' })

  const mapping = Object.fromEntries(Object.keys(row).map((key) => [key, key]))
  const { import_id } = await dataOf(ada.importBegin(made))
  const tomorrow = { name: 'late', due: 'tomorrow' }
  const coded = { name: 'coded', fee: '1,250.50 USD' }
  // The fee is in USD, so amounts in another currency are refused and not stored as if they were
  // dollars. '$5 CAD' shows that a code after the amount counts even when the dollar sign fits.
  const foreign = ['5 eur', '€5', '$5 CAD'].map((fee) => ({ name: fee, fee }))
  const batch = await dataOf(ada.importRows({ import_id, rows: [row, coded, tomorrow, ...foreign], mapping }))
  expect(batch.outcomes.map(({ reason }) => reason)).toEqual([
    null,
    null,
    'Due takes a date, and tomorrow is not one',
    ...foreign.map(() => 'Fee takes a number, and it was given a text'),
  ])
  // Only the two clean rows land. Percent keeps the number as written, so '12 %' is 12 and not
  // 0.12.
  expect((await dataOf(ada.list(made))).rows.map(({ document }) => document)).toEqual([
    { name: '02134', fee: 1200, share: 12, due: '2021-03-09', paid: true },
    { name: 'coded', fee: 1250.5 },
  ])
})

test('a form takes each capture once, and its token holds for its origin only', async () => {
  const made = await madeTable(ada)
  const { form_id } = await dataOf(
    ada.formDeclare({ ...made, title: 'Hello', questions: [{ key: 'name' }], submission_cap: 1 }),
  )
  const submit = (client_key: string) => ben.captureSubmit({ sheet_id: form_id, client_key, answers: { name: 'Ben' } })
  // The array awaits its entries in order, so the first capture is finished before the same key is
  // sent again. The repeat is answered as a success and does not count towards the cap of 1; a new
  // key does, and is refused.
  expect([await dataOf(submit('one')), await dataOf(submit('one'))]).toMatchObject([
    { repeated: false },
    { repeated: true },
  ])
  expect({ refusal: (await errorOf(submit('two'))).code, rows: await namesOf(made) }).toEqual({
    refusal: 'store_limit',
    rows: ['Ben'],
  })

  const { secret } = await dataOf(
    ada.anonTokenIssue({ mode: 'submit', formId: form_id, allowedOrigins: ['https://a.test'] }),
  )
  // Ben verifies a token that ada issued. The secret and mode are the same in both calls, so the
  // origin alone decides.
  const verify = (origin: string) => ben.anonTokenVerify({ secret: String(secret), origin, requiredMode: 'submit' })
  expect(await dataOf(verify('https://a.test'))).toMatchObject({ form_id })
  expect((await errorOf(verify('https://b.test'))).code).toBe('door')
})

test('buttons', async () => {
  const made = await madeTable(ada, {
    spec: { row_actions: [{ id: 'close', set: { name: 'closed' } }] },
    rows: [{ name: 'a&b é' }],
  })
  // Declares a new button field on every press and uses the kind of button as its key, so each
  // kind is pressed once in this test.
  async function press(button: RecordValues) {
    const spec = { key: String(button.do), type: 'button', config: { button } }
    const field_id = await dataOf(ada.fieldDeclare({ ...made, spec }))
    return dataOf(ada.buttonPress({ record_id: made.id(0), field_id, answers: { sure: true } }))
  }
  // The placeholder holds a field id, and the value put in its place is percent-encoded: '&'
  // becomes %26, so it cannot start a new query parameter.
  expect((await press({ do: 'open_url', url: `https://a.test/?q={{${made.fieldId('name')}}}` })).url).toBe(
    'https://a.test/?q=a%26b%20%C3%A9',
  )
  // This must come before 'close': the new row copies the name of the pressed row, which the
  // action then changes to 'closed'.
  await press({ do: 'add_row', prefill: { name: 'name' } })
  await press({ do: 'run_action', action_id: 'close' })
  expect(await namesOf(made)).toEqual(['closed', 'a&b é'])
})

test('scopes from a type to a value, and into the archive and back', async () => {
  const { scopes } = ada
  const organizations = [northwind.id]
  // The slug comes from the plural label, and the icon falls back to 'folder' when none is given.
  const type = await dataOf(scopes.createType(northwind.id, { label_singular: 'Client', label_plural: 'Key Clients' }))
  expect(await dataOf(scopes.updateType(type.id, { color: 'teal' }))).toMatchObject({
    slug: 'key-clients',
    icon: 'folder',
    color: 'teal',
  })
  const acme = await dataOf(scopes.createScope(northwind.id, type.id, { name: 'Acme' }))
  const zeta = await dataOf(scopes.createScope(northwind.id, type.id, { name: 'Z', parent_scope_id: acme.id }))
  await dataOf(scopes.updateScope(zeta.id, { name: 'Zeta' }))
  // The outer array must match in length, so this holds only while northwind has no other live
  // type.
  expect(await dataOf(scopes.tree(organizations))).toMatchObject([
    { id: type.id, scopes: [{ slug: 'acme' }, { name: 'Zeta', parent_scope_id: acme.id }] },
  ])
  expect((await dataOf(scopes.types(organizations, { withCounts: true }))).counts).toEqual({ [type.id]: 2 })
  // A page of one out of two scopes, so next_offset is 1.
  expect(await dataOf(scopes.typeScopesPage(type.id, 0, 1))).toMatchObject({
    scopes: [{ id: acme.id }],
    total: 2,
    next_offset: 1,
  })
  // Matches part of a name in either case. It relies on the rename above, since 'Z' alone does not
  // contain 'ZET'.
  expect(await dataOf(scopes.search(organizations, 'ZET'))).toMatchObject({ scopes: [{ id: zeta.id }], total: 1 })
  expect(await dataOf(scopes.scopes([acme.id]))).toMatchObject([{ scope_type: { id: type.id } }])

  const staff = await dataOf(scopes.createField(type.id, { key: 'staff', kind: 'number', sort: 1 }))
  const parent = await dataOf(scopes.createField(type.id, { key: 'owner', kind: 'reference', sort: 2 }))
  // Changes the label alone; kind and sort must survive, as the next read checks.
  await dataOf(scopes.updateField(staff.id, type.id, { label: 'Staff' }))
  expect(await dataOf(scopes.field(staff.id, organizations))).toMatchObject({
    label: 'Staff',
    kind: 'number',
    sort: 1,
    context_policy: 'on_request',
  })
  const write = (value: unknown) => scopes.writeValue({ scope_id: acme.id, field_id: staff.id, kind: 'number', value })
  // The writes run one after another, so the versions count up. The refused text leaves 6 as the
  // current value, which the read below confirms.
  expect([await dataOf(write(5)), await dataOf(write(6)), await errorOf(write('many'))]).toMatchObject([
    { version: 1 },
    { version: 2 },
    { code: 'refused_by_rule' },
  ])
  // A reference field takes its links in references, where other kinds use value.
  const references = [{ id: zeta.id, type: 'scope' }]
  await dataOf(scopes.writeValue({ scope_id: acme.id, field_id: parent.id, kind: 'reference', references }))
  expect(await dataOf(scopes.values([acme.id]))).toMatchObject([
    { key: 'staff', value: 6, source_type: 'ai_enriched' },
    { references },
  ])

  await dataOf(scopes.archiveField(parent.id))
  await dataOf(scopes.archiveScope(zeta.id))
  expect(await dataOf(scopes.fields([type.id]))).toHaveLength(1)
  expect(await dataOf(scopes.archivedScopesOfType(northwind.id, type.id, new Set([zeta.id])))).toMatchObject([
    { name: 'Zeta' },
  ])
  // Both are restored before the type is archived, so the total of 2 at the end shows that the
  // type comes back with both its scopes.
  await dataOf(scopes.restoreField(parent.id))
  await dataOf(scopes.restoreScope(zeta.id))
  await dataOf(scopes.archiveType(type.id))
  const types = {
    live: await dataOf(scopes.tree(organizations)),
    archived: await dataOf(scopes.archivedTypes(northwind.id)),
  }
  expect(types).toMatchObject({ live: [], archived: [{ id: type.id }] })
  await dataOf(scopes.restoreType(type.id))
  expect((await dataOf(scopes.typeScopesPage(type.id))).total).toBe(2)
  // The id exists but belongs to a table, so it is not found as a type.
  expect((await errorOf(scopes.archiveType(DEMO_TABLES.orders.id))).code).toBe('not_found')
})
