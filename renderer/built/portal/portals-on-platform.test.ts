// What a client's page reads, from the local platform's database, as everybody who may ask for it.
import type { Db } from '@quendal/data'
import { consoleLines } from '@quendal/data/testing/console'
import { dbOnPlatform, personDb, restRequests } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { readAppointments } from './appointments/read-appointments'
import { readPortalCharts } from './items/portal-charts'
import { kindTables, rowsAsKinds } from './items/rows-as-kinds'
import { readOwed } from './owed/read-owed'
import { tableFiles, yourRecordFiles } from './reads/documents'
import { answeringCall } from './reads/door-refusal'
import { type PortalMembership, pickPortals } from './reads/membership'
import { readPortalMe, readPortalRecordFiles, readRecordComments, readTableRecords } from './reads/portal-doors'
import { portalHomeReader, readPortalHome } from './reads/portal-home'
import { type PortalTableRead, portalTableReader, readPortalTable } from './reads/portal-table'
import { loadTableFormats } from './reads/table-formats'
import { detailsReader, readYourDetails } from './reads/your-details'

const { northwind, harbor } = DEMO_ORGANIZATIONS
const { ada, ben, cleo } = DEMO_PEOPLE
const ZONE = 'America/Los_Angeles'

/**
 * Awaited at the top level, so the platform is there before a test or hook is registered. The
 * tests work on the same data, and one that changes a row has to put it back.
 */
const platform = await sharedPlatform()

/**
 * One person's connection with their two portals of harbor. The names boat and yard rest on the
 * order in which pickPortals returns them.
 */
interface Client {
  readonly db: Db
  readonly boat: PortalMembership
  readonly yard: PortalMembership
}

async function clientOf(person: { email: string }): Promise<Client> {
  const db = await personDb(platform, person)
  const [boat, yard] = pickPortals((await readPortalMe(db)).portals, harbor.id)
  // Stops the set-up with the person's address, where a missing portal would otherwise show up
  // later as an undefined value in some test.
  if (!boat || !yard) throw new Error(`${person.email} has no two portals.`)
  return { db, boat, yard }
}

/**
 * With answeringCall each failed call surfaces as a DoorRefusal, whereas refusingCall lets
 * failures pass that are not the database's own words.
 */
const readerOf = async ({ db }: Client) => portalTableReader(db, () => ZONE, answeringCall, await loadTableFormats())

/**
 * The reads keep the order of portal.tables, which tests rely on when they take the first two. One
 * table that fails rejects the whole call; there is no fallback to null data as in readOwnPortals.
 */
async function tablesOf(client: Client, portal: PortalMembership): Promise<PortalTableRead[]> {
  const reader = await readerOf(client)
  return Promise.all(portal.tables.map((table) => readPortalTable(reader, portal, table)))
}

/**
 * Empty until beforeAll has run. Read it inside a test, not in the body of a describe, which runs
 * earlier; that is why describe.each passes names and not clients.
 */
const clients = {} as { ada: Client; cleo: Client }
beforeAll(async () => {
  Object.assign(clients, { ada: await clientOf(ada), cleo: await clientOf(cleo) })
})

test('who asks is told who they are', async () => {
  const visitor = dbOnPlatform(platform, () => '')
  const told = await Promise.all(
    [visitor, await personDb(platform, ben), clients.ada.db, clients.cleo.db].map((db) => readPortalMe(db)),
  )
  // The rows follow the order of asking: visitor, Ben, Ada, Cleo. Ben is signed in but has no
  // portal, and Ada and Cleo see the same portals and differ only in the external flag.
  expect(
    told.map(({ signed_in, external, portals }) => [signed_in, external, portals.map(({ slug }) => slug)]),
  ).toEqual([
    [false, false, []],
    [true, false, []],
    [true, false, ['harbor-clients', 'harbor-yard']],
    [true, true, ['harbor-clients', 'harbor-yard']],
  ])
})

describe.each(['ada', 'cleo'] as const)('%s, a client', (name) => {
  // For each person, the expected row names of the first and of the second table in the boat
  // portal.
  const names = {
    ada: [['Winter storage', 'New bilge pump', 'Hull cleaning', 'Spring launch', 'Mooring lines'], ['Mainsail']],
    cleo: [
      ['Summer berth', 'Engine service', 'Lost key', 'Repainting', 'Dinghy repair'],
      ['Storm jib', 'Spinnaker'],
    ],
  }

  test('sees only their own rows, files and messages', async () => {
    const client = clients[name]
    const reads = await tablesOf(client, client.boat)
    expect(reads.slice(0, 2).map(({ records }) => records.map(({ document }) => document.name))).toEqual(names[name])
    // Files on the client's own record come first and carry the client's name as headline; the
    // others carry the headline of their row. All tables take part here, not just the two checked
    // above, so Cracked rudder and Worn rigging appear although neither is among the names.
    const files = [...(await yourRecordFiles((await readerOf(client)).files, client.boat)), ...tableFiles(reads)]
    expect(files.map((file) => [file.name, file.headline, file.own])).toEqual(
      name === 'ada'
        ? [
            ['Berth contract.pdf', 'Ada Lindqvist', true],
            ['Winter storage.pdf', 'Winter storage', false],
            ['Rudder, starboard side.jpg', 'Cracked rudder', false],
            ['Rudder, port side.jpg', 'Cracked rudder', false],
          ]
        : [
            ['Berth contract.pdf', 'Cleo Marchetti', true],
            ['Summer berth.pdf', 'Summer berth', false],
            ['Rigging.jpg', 'Worn rigging', false],
          ],
    )
    const summary = await readPortalHome(portalHomeReader(client.db), harbor.id, DEMO_PEOPLE[name].id)
    expect(summary?.forms.map(({ title }) => title)).toEqual(['Tell us when you sail', 'Ask for a repair'])
    // Bodies are cut to 12 characters, so a trailing space as in the first message to Cleo belongs
    // to the expected text.
    expect(summary?.messages.map(({ body, mine }) => [body.slice(0, 12), mine])).toEqual(
      name === 'ada'
        ? [
            ['Done. You ca', false],
            ['It is on the', false],
            ['The crack ha', true],
          ]
        : [
            ['We wait for ', false],
            ['They are in ', false],
            ['Please keep ', true],
          ],
    )
  })
})

test('what is owed, in each currency’s smallest unit', async () => {
  // Besides listing the items, this checks for each client that paying is not refused and that the
  // business is harbor.
  const owedBy = async (client: Client) => {
    const { items, payRefusal, business } = await readOwed(client.db, client.boat, await tablesOf(client, client.boat))
    expect([payRefusal, business?.name]).toEqual([null, harbor.name])
    return items.map(({ headline, state, amountCents, currency }) => [headline, state, amountCents, currency])
  }
  // 1999 in USD is 19.99 dollars, but 185000 in JPY is 185,000 yen, because the yen has no smaller
  // unit in use. An unpriced item has null, not 0. Ada's items are sorted by headline for the
  // comparison; Cleo's are not, so her list also fixes the order that readOwed gives.
  expect((await owedBy(clients.ada)).sort()).toEqual([
    ['Hull cleaning', 'pending', 22000, 'USD'],
    ['Mainsail', 'owed', 185000, 'JPY'],
    ['New bilge pump', 'owed', 1999, 'USD'],
    ['Spring launch', 'unpriced', null, 'USD'],
    ['Winter storage', 'owed', 64000, 'USD'],
  ])
  // The key is waived, the dinghy was paid at the second try, and so was the spinnaker at once.
  expect((await owedBy(clients.cleo)).map(([headline, state]) => [headline, state])).toEqual([
    ['Summer berth', 'owed'],
    ['Storm jib', 'owed'],
    ['Engine service', 'pending'],
    ['Repainting', 'unpriced'],
  ])
})

test('a client’s own record hides one field, and names the version to change', async () => {
  const { db, boat } = clients.cleo
  const { shown } = await readerOf(clients.cleo)
  // The credit field is named under _hidden, so the page can tell that something is held back. The
  // match is partial: further keys in the document would not fail the test, but the editable set
  // has to be exactly phone.
  expect(await readYourDetails(detailsReader(db, shown), boat)).toMatchObject({
    kind: 'read',
    document: { name: cleo.name, berth: 'C 3', _hidden: { credit: {} } },
    editable: new Set(['phone']),
    version: 1,
  })
})

test('appointments are found by their fields', async () => {
  const read = await readAppointments(clients.cleo.db, harbor.id, ZONE, 'https://orvek.test/b/harbor')
  // Cancelled and missed appointments stay in the answer; their status tells them apart.
  expect(read?.appointments.map(({ title, status }) => [title, status])).toEqual([
    ['Launch', 'booked'],
    ['Pump-out', 'awaiting_payment'],
    ['Survey', 'cancelled'],
    ['Crane', 'no_show'],
  ])
  // Every slug must be that of the boat portal. The fallback to an empty object cannot pass by
  // accident, since an empty set differs from the expected one.
  expect(new Set(Object.values(read?.slugs ?? {}))).toEqual(new Set(['harbor-clients']))
})

test('numbers and charts are worked out over a client’s own rows, and fail one by one', async () => {
  const { db, yard } = clients.cleo
  const [first] = yard.items
  // A copy of the first item that sums notes, a field the portal does not show. It is appended
  // last, so the six real items keep their places and the refusal is the seventh answer.
  const secret = { ...yard.items[0], measure_op: 'sum', measure_key: 'notes' } as typeof first
  const answers = await readPortalCharts(db, yard.portal_id, [...yard.items, ...(secret ? [secret] : [])])
  // An answer with rows is reduced to them; a refusal is kept whole, so that its title, sentence
  // and code can be compared.
  const rows = [...answers.values()].map((answer) => ('rows' in answer ? answer.rows : answer))
  // An empty object matches a row whatever it holds, but the lengths of the lists must agree, so
  // those entries check only how many rows came back.
  expect(rows).toMatchObject([
    [{ measures: { count: 3 } }],
    [{ measures: { sum_hours: 26 } }],
    [{ measures: { count: 1 } }],
    [{ groups: { stage: 'In work' } }, { groups: { stage: 'Ready' } }, { groups: { stage: 'Waits for the weather' } }],
    [{ groups: { name: 'Blistered hull' } }, {}, {}],
    [{}, {}],
    { title: 'Repairs', refused: 'This item adds up a field this portal does not show.', sqlstate: '42501' },
  ])
})

test('rows come as their kind, with what they lack', async () => {
  const { db, yard } = clients.cleo
  // With null, jsonb_build_object makes an email key holding null and jsonb_strip_nulls then
  // removes it, so the row lacks the key altogether. The cast to text tells PostgreSQL the type of
  // the parameter, which it cannot infer inside jsonb_build_object.
  const setEmail = (email: string | null) =>
    platform.control.sql(
      `update store.records set data = jsonb_strip_nulls(data || jsonb_build_object('email', $1::text))
       where data ->> 'name' = 'The dock office'`,
      [email],
    )
  await setEmail(null)
  // Runs also when an expectation below fails, so that the shared platform gets the address back
  // for other tests.
  onTestFinished(async () => void (await setEmail('office@harbor.example')))
  const [tableId] = kindTables(yard.items)
  const table = yard.tables.find(({ table_id }) => table_id === tableId)
  if (!table) throw new Error('The yard’s portal shows no table as a kind.')
  const rows = await rowsAsKinds(db, harbor.id, table, await readTableRecords(db, harbor.id, table.table_id))
  // Only the row without an address carries missing and title; for complete rows both stay
  // undefined.
  expect(rows.map(({ kind, value, missing, title }) => [kind, value.name, missing, title])).toEqual([
    ['contact', 'Juno Park', undefined, undefined],
    ['contact', 'Sal Whitaker', undefined, undefined],
    ['contact', 'Noor Haddad', undefined, undefined],
    ['contact', 'The dock office', ['email'], 'The dock office'],
  ])
})

describe('strangers’ rows', () => {
  // Finds the rows whose client field points at the record named Tomas Reyes. It asks through
  // platform.control and not as a client, so it can find rows that the client under test may not
  // see. The id is cast because the JSON operator yields text.
  const strangers = (tableId: string) =>
    platform.control.sql<{ id: string }>(
      `select r.id from store.records r join store.records c on c.id::text = r.data ->> 'client'
       where r.table_id = $1 and c.data ->> 'name' = 'Tomas Reyes'`,
      [tableId],
    )

  test('are refused to a client, whatever is asked', async () => {
    const { db, boat } = clients.cleo
    const [foreign] = await strangers(DEMO_TABLES.repairs.id)
    const id = foreign?.id ?? ''
    const { shown } = await readerOf(clients.cleo)
    // Cleo's real portal, with a stranger's repair put where her own record belongs.
    const asked = { ...boat, client_record_id: id }
    // The three reads deny in different ways: readYourDetails turns the refusal into an answer
    // with a sentence, readRecordComments rejects with a DoorRefusal, and readPortalRecordFiles
    // gives an empty list.
    expect(await readYourDetails(detailsReader(db, shown), asked)).toEqual({
      kind: 'refused',
      sentence: 'Not there any more.',
    })
    await expect(readRecordComments(db, harbor.id, id)).rejects.toMatchObject({
      name: 'DoorRefusal',
      door: 'custom.io_comments',
      code: '02000',
    })
    expect(await readPortalRecordFiles(db, boat, [id])).toEqual([])
    // The boatyard's own tables, and another organization's.
    for (const [organization, { id: tableId }] of [
      [harbor, DEMO_TABLES.boats],
      [northwind, DEMO_TABLES.orders],
    ] as const) {
      // 42501 is PostgreSQL's code for insufficient privilege, so the read is denied outright and
      // does not merely come back empty.
      await expect(readTableRecords(db, organization.id, tableId)).rejects.toMatchObject({ code: '42501' })
    }
  })

  test('are none of a portal, also where its client works for the organization', async () => {
    const [foreign] = await strangers(DEMO_TABLES.repairs.id)
    const { db, boat } = clients.ada
    const readable = await readTableRecords(db, harbor.id, DEMO_TABLES.repairs.id)
    // The control for the next check: Ada can read this row as a table record, so the empty file
    // list comes from the limits of the portal and not from a lack of access to the row.
    expect(readable.map(({ id }) => id)).toContain(foreign?.id)
    expect(await readPortalRecordFiles(db, boat, [foreign?.id ?? ''])).toEqual([])
  })

  test('no client changes anything', async () => {
    const { db, boat } = clients.cleo
    // The record is Cleo's own, so the refusal is not about whose row it is.
    const change = { p_organization_id: harbor.id, p_record_id: boat.client_record_id, p_patch: { berth: 'A 1' } }
    // This client returns a failure in error and does not throw it, so the code is read from the
    // result.
    const { error } = await db.client.schema('custom').rpc('record_update', change)
    expect(error?.code).toBe('42501')
  })
})

test('all parts of a client’s page ask once who they are', async () => {
  const { db } = await clientOf(cleo)
  // Must come after clientOf, whose own readPortalMe would otherwise be counted, and before the
  // two reads below.
  await platform.control.clearRequests()
  // Both start together, so the second has to share a question that may still be on its way.
  await Promise.all([
    readPortalHome(portalHomeReader(db), harbor.id, cleo.id),
    readAppointments(db, harbor.id, ZONE, null),
  ])
  expect((await restRequests(platform)).filter(({ path }) => path.endsWith('/portal_me'))).toHaveLength(1)
})

test('a person without portals has no portal home', async () => {
  const errors = consoleLines('error')
  const db = await personDb(platform, ben)
  // Listed after the two awaited reads, so it is compared once both are done: having no portal
  // gives null and logs no error.
  expect([
    await readPortalHome(portalHomeReader(db), harbor.id, ben.id),
    await readAppointments(db, harbor.id, ZONE, null),
    errors,
  ]).toEqual([null, null, []])
})
