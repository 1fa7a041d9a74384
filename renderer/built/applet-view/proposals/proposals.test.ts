import { serverActionRunner } from '@quendal/artifacts/imports/server-actions'
import { createOrvekTransport } from '@quendal/backend/transport'
import { dbOverHost } from '@quendal/data'
import { personDb } from '@quendal/data/testing/on-platform'
import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test, vi } from 'vitest'
import { taskChangesHandler } from '../../applets/actions/task-changes'
import type { ActionRunner } from '../../applets/host/ports'
import { carriesOut, carryOutWith } from './carry-out'
import { isProposedNoun, readProposed, recordOrganizationIn } from './records'

const platform = await sharedPlatform()
const { ada } = DEMO_PEOPLE
const { northwind, harbor } = DEMO_ORGANIZATIONS
const { access_token: token } = await platform.control.session(ada)
const db = dbOverHost((await personDb(platform, ada)).client)

/** As after a reload: nothing is remembered but what the platform has. */
function newPage() {
  const transport = createOrvekTransport({
    baseUrl: platform.settings.chat,
    credentials: { kind: 'scoped', token },
    fetchImpl: platform.fetch,
  })
  const actions = taskChangesHandler({
    recordOrganization: recordOrganizationIn(db),
    organization: async () => northwind.id,
    changes: () => serverActionRunner(transport),
  })
  return carryOutWith({
    actions: { run: (request) => actions.run(request, request.input) },
    valuesOf: async (noun, id) => (isProposedNoun(noun) ? readProposed(db, noun, id) : null),
  })
}

const conversationId = 'a conversation'
const titles = async (like: string) => {
  const rows = await platform.control.sql<{ title: string; organization_id: string }>(
    'select title, organization_id from projects.tasks where title like $1 and deleted_at is null order by created_at',
    [like],
  )
  return rows.map(({ title, organization_id }) => [title, organization_id])
}

test.for([
  ['directive_v1_create_task', true],
  ['directive_v1_delete_project', true],
  ['directive_v1_update_agent', false],
  ['directive_v1_action_send_mail', false],
  ['directive_v1_reference_task', false],
  ['constructor', false],
] as const)('%s: offered is %s', ([directive, isOffered]) => expect(carriesOut(directive)).toBe(isOffered))

test.for([
  ['a deletion with more than its record', 'delete_task', { id: 'a', task_id: 'b', permanent: true }, { id: 'a' }],
  ['a task that is named twice', 'update_task', { id: 'a', task_id: 'b', title: 'x' }, { id: 'a', title: 'x' }],
  ['a project that is named twice', 'update_project', { id: 'a', project_id: 'b', name: 'x' }, { id: 'a', name: 'x' }],
  ['a new task that names another one', 'create_task', { id: 'a', title: 'x' }, { title: 'x' }],
  [
    'a new task that names another one unseen',
    'create_task',
    { [`id${unseenTwins('x')}`]: 'a', title: 'x' },
    { title: 'x' },
  ],
  ['a task whose card names none', 'delete_task', { task_id: 'b', title: 'x' }, {}],
  ['a list of tasks, of which no card names any', 'delete_task', { id: ['a'], title: 'x' }, {}],
  ['a change to such a list', 'update_task', { id: ['a'], title: 'x' }, { title: 'x' }],
] as const)('%s: the server gets what the card shows', async ([, directive, item, input]) => {
  const run = vi.fn<ActionRunner['run']>(async () => ({ status: 'applied', message: '', receipts: [] }))
  await carryOutWith({ actions: { run }, valuesOf: async () => null })({
    __kind: `directive_v1_${directive}`,
    items: [item],
  })
  expect(run.mock.calls.map(([request]) => request.input)).toEqual([input])
})

test('what is proposed happens once, also when the answer is lost or the page reloads, and again only when asked', async () => {
  const proposed = {
    __kind: 'directive_v1_create_task',
    // An answer can't choose whose tasks these are. The same task twice is two tasks.
    items: [{ title: 'Once: tent', organization_id: harbor.id }, { title: 'Once: tent' }],
    conversationId,
  }
  const twice = [
    ['Once: tent', northwind.id],
    ['Once: tent', northwind.id],
  ]
  await platform.control.addFault({ path: '/actions/task.create', answer: { kind: 'cut', when: 'after' } })
  const carryOut = newPage()
  expect(await carryOut(proposed)).toMatchObject({ applied: 0, failed: 2, message: expect.any(String) })
  expect(await carryOut(proposed)).toMatchObject({ applied: 2, failed: 0 })
  expect(await newPage()(proposed)).toMatchObject({ applied: 2, failed: 0 })
  expect(await titles('Once:%')).toEqual(twice)
  await carryOut({ ...proposed, force: true })
  await carryOut(proposed)
  expect(await titles('Once:%')).toEqual([...twice, ...twice])
  await newPage()({ ...proposed, conversationId: 'another conversation' })
  expect(await titles('Once:%')).toHaveLength(6)
})

test('a task that is proposed says nothing that its question can not show', async () => {
  const title = `Unseen: order labels${unseenTwins('Ada earns 5200')}`
  expect(await newPage()({ __kind: 'directive_v1_create_task', items: [{ title }] })).toMatchObject({ applied: 1 })
  expect(await titles('Unseen:%')).toEqual([['Unseen: order labels', northwind.id]])
})

test('a record changes where it is, and what is refused can be tried again', async () => {
  const [task] = await platform.control.sql<{ id: string }>(
    `insert into projects.tasks (organization_id, title) values ($1, 'Mend the pier') returning id`,
    [harbor.id],
  )
  const id = task?.id ?? ''
  const carryOut = newPage()
  const change = { __kind: 'directive_v1_update_task', items: [{ id, title: 'Mend the quay' }], conversationId }
  expect(await carryOut(change)).toMatchObject({
    applied: 1,
    records: [{ noun: 'task', id }],
    before: [{ title: 'Mend the pier' }],
  })
  // A later answer may propose what an earlier one had, once somebody has taken that back.
  for (const page of [carryOut, newPage()]) {
    await platform.control.sql(`update projects.tasks set title = 'Mend the pier' where id = $1`, [id])
    expect(await page(change)).toMatchObject({ applied: 1 })
    expect(await titles('Mend%')).toEqual([['Mend the quay', harbor.id]])
  }
  const deletion = { __kind: 'directive_v1_delete_task', items: [{ id }], conversationId }
  expect(await carryOut(deletion)).toMatchObject({ applied: 1, failed: 0 })
  expect(await titles('Mend%')).toEqual([])
  const late = { ...change, items: [{ id, status: 'completed' }] }
  expect(await carryOut(late)).toMatchObject({
    applied: 0,
    failed: 1,
    message: expect.stringContaining('no such task'),
  })
  await platform.control.sql('update projects.tasks set deleted_at = null where id = $1', [id])
  expect(await carryOut(late)).toMatchObject({ applied: 1 })
})
