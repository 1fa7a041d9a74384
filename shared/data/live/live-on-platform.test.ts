/*
 * Runs the entity client, the applets' port and the live channels against a shared local platform,
 * with its real sessions, rules and notices. Small helpers make clients for a person, record
 * channel statuses and collect what a listener is told. Because notices arrive in their own time,
 * the tests first poll until a channel is connected, then write, then poll for what was heard.
 * Several tests change the platform itself through `control` or cut its connection, and wait for
 * the channels to recover.
 */
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { socketClassOf } from '@quendal/local-platform/testing/socket'
import { createRecordsClient, onRecordsChanged, openTableNotices, staleWriteFacts } from '@quendal/records'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { bindHostDb, connectPage, createPageTokenClient } from '..'
import { changeMarks } from '../changes/listener'
import { receiptWith, resetNews, taskView } from '../changes/testing/news'
import {
  createEntityClient,
  createEntityDataPort,
  createEntityRealtime,
  createOpLedger,
  type DataPortResult,
} from '../entity'
import { ENTITY_TABLES } from '../entity/realtime'
import { pagePlatformOf } from '../testing/on-platform'
import { type ChannelSubscription, createLiveChannels, type LiveChannels, pageChannels } from '.'

// Vitest lifts this call above the imports. The factory therefore imports its helper itself, as a
// static import may not be ready when it runs.
vi.mock('@supabase/realtime-js', async (load) => (await import('../testing/sockets-hang-up')).socketsHangUp(load))

const platform = await sharedPlatform()
const { control, settings } = platform
const { ada, ben } = DEMO_PEOPLE
const { northwind, harbor } = DEMO_ORGANIZATIONS

// The host binding and the stubbed globals belong to the whole process, so a later test would
// otherwise inherit the connected page of an earlier one.
afterEach(() => {
  bindHostDb(null)
  vi.unstubAllGlobals()
  resetNews()
})

/**
 * Unwraps an answer, so that a refusal fails the test at the call itself and with its own message.
 */
function dataOf<Data>(answer: DataPortResult<Data>): Data {
  if (!answer.ok) throw new Error(answer.error.message)
  return answer.data
}

/**
 * A negative `life` gives a token that has already expired.
 */
const tokenOf = async (person: { email: string }, life?: number) => (await control.session(person, life)).access_token

/**
 * The session is a function, so a test can exchange the token under a client that already exists.
 */
const clientWith = (session: () => string) =>
  createPageTokenClient({
    url: settings.database,
    publishableKey: settings.publishableKey,
    session,
    fetch: platform.fetch,
  })

async function clientOf(person: { email: string }) {
  const token = await tokenOf(person)
  return clientWith(() => token)
}

/** Notes the statuses of what is opened through it, and closes that when the test ends. */
function observed(channels: LiveChannels) {
  // One list serves whatever is opened through this object, so leaving a topic and joining it
  // again shows as a second 'connected'.
  const statuses: string[] = []
  function open(subscription: ChannelSubscription) {
    const handle = channels.open({
      ...subscription,
      status(status) {
        statuses.push(status)
        // This handler replaces the subscription's own, which would hear nothing if the status
        // were not passed on.
        subscription.status?.(status)
      },
    })
    onTestFinished(handle.close)
    return handle
  }
  return { open, statuses }
}

const ALIASES = { work: { kind: 'entity', token: 'project', organizationId: harbor.id } } as const

// A type without an entry in ENTITY_TABLES gets no live updates, and subscribing to it does
// nothing without a word. This comparison makes such a gap visible.
test('the entity types that are known here are those of the platform', async () => {
  const listed = await control.sql('select token, schema_name as schema, table_name as name from platform.entity_types')
  expect([...ENTITY_TABLES].map(([token, { schema, name }]) => ({ token, schema, name }))).toEqual(listed)
})

test('an applet pages, filters and writes through the entity functions', async () => {
  const dataSource = await clientOf(ada)
  const client = createEntityClient({ dataSource })
  expect(dataOf(await client.memberOrganizations())).toEqual(expect.arrayContaining([northwind.id, harbor.id]))
  expect(dataOf(await client.knob('realtime_max_org_topics', harbor.id))).toBe(20)

  const port = createEntityDataPort({ dataSource, aliases: ALIASES })
  expect(dataOf(await port.sources())).toEqual([
    { alias: 'work', kind: 'entity', label: 'Project', canCreate: true, canUpdate: true },
  ])
  expect(
    dataOf(await port.columns('work')).filter(({ key }) => ['name', 'tags', 'version'].includes(key)),
  ).toMatchObject([
    { label: 'Name', type: 'text', required: true, multi: false, readOnly: false },
    { type: 'text', multi: true },
    { readOnly: true },
  ])
  // With 12 projects and pages of 10, the first page holds 10 rows, and its cursor leads to the
  // last 2, where the cursor is null.
  const options = { pageSize: 10, sort: [{ column: 'name' }] }
  const first = dataOf(await port.list('work', options))
  expect({ rows: first.rows.length, total: first.total }).toEqual({ rows: 10, total: 12 })
  expect(dataOf(await port.list('work', options, first.cursor))).toMatchObject({ rows: [{}, {}], cursor: null })

  const { _id } = dataOf(await port.create('work', { name: 'Dredge' }))
  // Comparing with null finds rows without a priority, such as the one just created. The search
  // ignores case.
  const where = [{ column: 'priority', op: 'eq', value: null } as const]
  expect(dataOf(await port.list('work', { where, search: 'dredge' })).rows).toMatchObject([{ _id, _version: 1 }])
  expect(dataOf(await port.update('work', _id, { priority: 2 }, 1))).toMatchObject({ priority: 2, _version: 2 })
  // The update before has raised the version to 2, so a write that still expects 1 is refused.
  const stale = await port.update('work', _id, { priority: 3 }, 1)
  // The contested field shows the stored priority, 2, not the 3 that was refused. Had the write
  // succeeded, `false` would be compared here and the test would fail.
  expect(!stale.ok && staleWriteFacts({ ...stale.error, code: 'stale_write' }, _id)).toEqual({
    current_version: 2,
    contested_fields: { priority: 2 },
  })
  expect(stale).toMatchObject({ error: { code: 'stale_write' } })

  dataOf(await port.archive('work', _id))
  expect(dataOf(await port.get('work', _id))).toBeNull()
  expect(dataOf(await port.list('work', { archived: true })).rows).toContainEqual(expect.objectContaining({ _id }))
  dataOf(await port.restore('work', _id))
  expect(dataOf(await port.get('work', _id))).toMatchObject({ name: 'Dredge' })
})

test("a connected page hears of its own writes, other people's, bulk changes and an agent's", async () => {
  // Page channels are made without a `transport`, so the class has to be in place as a global
  // before a channel opens.
  vi.stubGlobal('WebSocket', socketClassOf(platform))
  const accessToken = await tokenOf(ada)
  const page = await connectPage({ session: async () => ({ accessToken }) }, pagePlatformOf(platform))
  if (!page) throw new Error('The page was not connected.')
  onTestFinished(page.organization.dispose)
  const manager = observed(pageChannels)
  const port = createEntityDataPort({
    dataSource: page.backendClient,
    aliases: { work: { ...ALIASES.work, organizationId: northwind.id } },
    realtime: createEntityRealtime({ manager }),
  })
  const { read } = taskView({ recordType: 'project' })
  const told: unknown[] = []
  onTestFinished(port.subscribe('rows:work', ({ ids }) => told.push(ids)))
  // Writing before the channel is connected could lose the notice that the next step waits for.
  await expect.poll(() => manager.statuses).toEqual(['connected'])

  const { _id } = dataOf(await port.create('work', { name: 'Own' }))
  await expect.poll(() => [told, read]).toEqual([[[_id]], [_id]])
  // The page's own write makes the views read again but leaves no mark.
  expect(changeMarks()).toEqual([])

  // This id is made outside the op ledger, so the page cannot take the write for its own, and
  // marks it.
  dataOf(await createEntityClient({ dataSource: await clientOf(ben) }).archive('project', [_id], crypto.randomUUID()))
  await expect.poll(changeMarks).toMatchObject([{ receipt: { record_id: _id, operation: 'deleted' } }])

  // A change to a whole organization is told as null, so everything is read again instead of
  // single rows.
  await control.sql('update projects.projects set priority = 1 where organization_id = $1', [northwind.id])
  await expect.poll(() => [told.at(-1), read.at(-1)]).toEqual([null, 'all'])

  // This receipt is handed to the page directly and does not come over a channel.
  page.onChangeReceipt({ receipt: receiptWith({ record_type: 'project', record_id: 'by an agent' }) })
  await expect.poll(() => read.at(-1)).toBe('by an agent')
})

/**
 * Each call makes channels of its own, so two listeners in one test do not share a join. Notices
 * and backfills go into one list, which keeps their order.
 */
function hearTable(client: ReturnType<typeof clientWith>, tableId: string, ledger?: ReturnType<typeof createOpLedger>) {
  const told: unknown[] = []
  const { open, statuses } = observed(createLiveChannels(client, socketClassOf(platform)))
  const listen = () =>
    open(
      openTableNotices(
        tableId,
        (notice) => told.push(notice),
        () => told.push('backfill'),
        ledger,
      ),
    )
  return { told, statuses, listen, handle: listen() }
}

const { customers, boats } = DEMO_TABLES
/**
 * Setting `data` to itself changes no value, yet it is an update and sends a notice. A caller's
 * own condition must use `$1`, which is always the customers table.
 */
const touch = (where = 'table_id = $1') =>
  control.sql(`update store.records set data = data where ${where}`, [customers.id])

test("a table's notices name other people's records and its shape, also after leaving and joining at once", async () => {
  const [dataSource, opLedger] = [await clientOf(ada), createOpLedger()]
  const { told, statuses, handle, listen } = hearTable(dataSource, customers.id, opLedger)
  await expect.poll(() => statuses).toEqual(['connected'])
  // Closing and listening again without a wait between them has the new join overlap the leaving
  // of the same topic.
  handle.close()
  listen()
  await expect.poll(() => statuses).toEqual(['connected', 'connected'])

  const write = { table_id: customers.id, data: { name: 'Heard' } }
  // The client and the listener share this ledger, which is how the listener knows the write as
  // its own and leaves it out.
  dataOf(await createRecordsClient({ dataSource, organizationId: northwind.id, opLedger }).recordWrite(write))
  const changed: string[] = []
  onTestFinished(onRecordsChanged((id) => changed.push(id)))
  const theirs = createRecordsClient({ dataSource: await clientOf(ben), organizationId: northwind.id })
  const id = dataOf(await theirs.recordWrite(write))
  // The fields of a table are records too, which name their table in `entity_definition_id`.
  // Touching them is heard as a change of shape, without record ids.
  await touch(`data ->> 'entity_definition_id' = $1`)
  await expect
    .poll(() => told)
    .toEqual([
      { kind: 'record', op: 'created', record_ids: [id] },
      { kind: 'field', op: 'updated', record_ids: null },
    ])
  expect(changed).toEqual([id])
})

test('a channel comes back by itself after a cut connection, and asks for a backfill', async () => {
  const { told, statuses } = hearTable(await clientOf(ben), customers.id)
  await expect.poll(() => statuses).toEqual(['connected'])
  // Changes made during the cut are not delivered later, so the return brings one backfill. The
  // first join brought none.
  await platform.goOffline()
  await expect.poll(() => statuses).toEqual(['connected', 'disconnected'])
  await platform.goOnline()
  await expect.poll(() => told).toEqual(['backfill'])
  await touch()
  await expect.poll(() => told.at(-1)).toMatchObject({ kind: 'record' })
})

test('a channel that the service has closed or refused joins again, with the token of that time', async () => {
  const [expired, fresh] = [await tokenOf(ben, -1), await tokenOf(ben)]
  let token = fresh
  const client = clientWith(() => token)
  const { told, statuses } = hearTable(client, customers.id)
  await expect.poll(() => statuses).toEqual(['connected'])
  // The right to listen is checked at each message, and the channel is closed when it has ended.
  const setStatus = (status: string) =>
    control.sql('update iam.memberships set status = $1 where user_id = $2', [status, ben.id])
  await setStatus('invited')
  // The changed membership is noticed only when a message is to be delivered, so one has to be
  // sent.
  await touch()
  await expect.poll(() => statuses).toEqual(['connected', 'disconnected'])
  await setStatus('active')
  await expect.poll(() => told).toEqual(['backfill'])

  // Only the new listener joins with the expired token. The client asks for its session again at a
  // later attempt, which then gets the fresh one.
  token = expired
  const late = hearTable(client, customers.id)
  await expect.poll(() => late.statuses).toEqual(['disconnected'])
  token = fresh
  // A backfill comes although this listener was never connected before, since changes may have
  // passed while it was refused.
  await expect.poll(() => late.told).toEqual(['backfill'])
})

// A refused join is told as 'disconnected', the same status as a lost connection.
test('somebody who is no member cannot join', async () => {
  const { statuses } = hearTable(await clientOf(ben), boats.id)
  await expect.poll(() => statuses).toEqual(['disconnected'])
})
