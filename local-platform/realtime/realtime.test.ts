/*
 * Checks the realtime service from the outside, with the real client library against a shared
 * platform. Each test lets a person join a topic, then writes through the REST interface or plain
 * SQL and compares what the socket heard. Statuses and payloads land in one list, so a comparison
 * covers their order too, and a notice that should not have come would show up between the
 * expected ones.
 */
import { RealtimeClient } from '@supabase/realtime-js'
import { expect, onTestFinished, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '../demo'
import { restClient } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'
import { socketClassOf } from '../testing/socket'

const platform = await sharedPlatform()
const { control, settings } = platform
const { northwind, harbor } = DEMO_ORGANIZATIONS
const { ada, ben } = DEMO_PEOPLE

/** Answers once the join was answered. `heard` gathers statuses and payloads in their order. */
async function listen(person: { email: string }, topic: string, { life = 3600, vsn = '2.0.0' } = {}) {
  // The life is in seconds, and a negative one gives a token that has expired from the start.
  const { access_token } = await control.session(person, life)
  const client = new RealtimeClient(`${settings.database.replace('https', 'wss')}/realtime/v1`, {
    vsn,
    params: { apikey: settings.publishableKey },
    transport: socketClassOf(platform),
  })
  // Runs when the test ends, passed or failed, so no socket outlives its test.
  onTestFinished(async () => void (await client.disconnect()))
  await client.setAuth(access_token)
  const heard: unknown[] = []
  client
    .channel(topic, { config: { private: true } })
    .on('broadcast', { event: '*' }, ({ event, payload }) => heard.push({ event, ...payload }))
    .subscribe((status) => heard.push(status))
  // The first entry is the answer to the join. Writing before it came could lose the notice, since
  // a connection drops broadcasts for topics it has not joined.
  await expect.poll(() => heard).not.toEqual([])
  return heard
}

const projectsOf = ({ id }: { id: string }) => `ov:entity-changes:${id}:project`

test.each(['1.0.0', '2.0.0'])('a member hears of committed writes with their op id (protocol %s)', async (vsn) => {
  const heard = await listen(ben, projectsOf(northwind), { vsn })
  const { access_token } = await control.session(ada)
  const projects = () => restClient(platform, 'projects', access_token, { 'x-orvek-op-id': 'tab:7' }).from('projects')
  const row = { organization_id: northwind.id, name: 'Heard' }
  // Two rows cannot be returned as a single object, hence 406. The expected list below has no
  // notice for them, so this insert must leave nothing to hear.
  expect((await projects().insert([row, row]).select().single()).status).toBe(406)
  // This write succeeds in the other organization, whose topic Ben has not joined here, so it must
  // not appear in his list either.
  await projects().insert({ ...row, organization_id: harbor.id })
  const id = crypto.randomUUID()
  await projects().insert({ ...row, id })
  // An update that sets `deleted_at` is announced as `archived`, not as `updated`.
  await projects().update({ deleted_at: 'now' }).eq('id', id)
  const notice = {
    event: 'entity.changed',
    entity_type: 'project',
    op_id: 'tab:7',
    ids: [id],
    organization_id: northwind.id,
  }
  await expect
    .poll(() => heard)
    .toMatchObject(['SUBSCRIBED', { ...notice, op: 'created' }, { ...notice, op: 'archived' }])
})

test('a table’s listeners hear of its records, its fields and itself', async () => {
  const { id } = DEMO_TABLES.orders
  const heard = await listen(ben, `custom:table:${id}`)
  const touch = (where: string) =>
    control.sql<{ id: string }>(`update store.records set data = data where ${where} returning id`, [id])
  const [one] = await touch(`table_id = $1 and data ->> 'name' = 'Order 10001'`)
  // One touched record was named by its id. Touching all records of the table gives `record_ids:
  // null` instead, then come the table's field definitions, and last the record that stands for
  // the table itself.
  for (const where of ['table_id = $1', `data ->> 'entity_definition_id' = $1`, 'id = $1']) await touch(where)
  await expect
    .poll(() => heard)
    .toMatchObject([
      'SUBSCRIBED',
      { event: 'records.changed', kind: 'record', op: 'updated', record_ids: [one?.id] },
      { kind: 'record', record_ids: null },
      { kind: 'field' },
      { kind: 'table' },
    ])
})

test.each([
  ['another organization', projectsOf(harbor), 3600],
  ['its table', `custom:table:${DEMO_TABLES.boats.id}`, 3600],
  ['an unknown topic', 'anything', 3600],
  ['an expired token', projectsOf(northwind), -1],
])('a join is refused: %s', async (_name, topic, life) => {
  // A refused join is heard as a status too, so `listen` still returns. With a life of -1, the
  // service finds the token expired and replies with an error before it asks the database about
  // the topic.
  expect((await listen(ben, topic, { life }))[0]).toBe('CHANNEL_ERROR')
})

test('who has left an organization hears no more of it', async () => {
  const person = await control.addPerson()
  await control.sql('insert into iam.memberships (organization_id, container_id, user_id) values ($1, $1, $2)', [
    harbor.id,
    person.id,
  ])
  const heard = await listen(person, projectsOf(harbor))
  // Ending the membership sends nothing by itself. The insert that follows makes the connection
  // check the right again, and the refusal closes the channel in place of delivering the row.
  await control.sql('delete from iam.memberships where user_id = $1', [person.id])
  await control.sql(`insert into projects.projects (organization_id, name) values ($1, 'Secret')`, [harbor.id])
  await expect.poll(() => heard).toEqual(['SUBSCRIBED', 'CLOSED'])
})
