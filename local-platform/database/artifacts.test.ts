import { expect, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '../demo'
import { restClient } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'

const platform = await sharedPlatform()
const clientOf = async (person: { email: string }, schema: string) =>
  restClient(platform, schema, (await platform.control.session(person)).access_token)

test('what people do in a block is kept for each of them, field by field', async () => {
  const [ada, ben] = await Promise.all([DEMO_PEOPLE.ada, DEMO_PEOPLE.ben].map((person) => clientOf(person, 'chat')))
  if (!ada || !ben) throw new Error('Nobody is signed in.')
  const message = crypto.randomUUID()
  const set = (client: typeof ada, p_patch: unknown, p_scope = 'viewer') =>
    client.rpc('block_state_set', {
      ...{ p_entity_type: 'message', p_entity_id: message, p_block_key: 'quiz:1', p_kind: 'quiz' },
      ...{ p_scope, p_patch, p_fingerprint: 'quiz:1', p_client_request_id: crypto.randomUUID() },
    })
  const statesOf = async (client: typeof ada) => {
    const asked = { p_entity_type: 'message', p_entity_ids: [message] }
    return ((await client.rpc('block_state_list', asked)).data as { state: unknown }[]).map(({ state }) => state)
  }

  await set(ada, { done: [1], left: { deep: null }, gone: 1 })
  expect((await set(ada, { done: [1, 2], gone: null })).data).toMatchObject({
    block_key: 'quiz:1',
    state: { done: [1, 2], left: { deep: null } },
  })
  await set(ben, { done: [] })
  expect([await statesOf(ada), await statesOf(ben)]).toEqual([[{ done: [1, 2], left: { deep: null } }], [{ done: [] }]])
  expect((await set(ada, {}, 'everybody')).error).toMatchObject({ code: '22023' })
})

test('a saved artifact has a history, which strangers do not see', async () => {
  const [ada, ben] = await Promise.all([DEMO_PEOPLE.ada, DEMO_PEOPLE.ben].map((person) => clientOf(person, 'canvas')))
  if (!ada || !ben) throw new Error('Nobody is signed in.')
  const save = async (parent: string | null, title: string) => {
    const row = { organization_id: DEMO_ORGANIZATIONS.harbor.id, type: 'quiz', title, parent_canvas_id: parent }
    return String((await ada.from('canvas_items').insert(row).select().single()).data?.id)
  }
  const first = await save(null, 'one')
  const second = await save(first, 'two')
  await save(second, 'three')
  const historyFor = async (client: typeof ada) =>
    (await client.rpc('cx_canvas_get_version_history', { p_canvas_id: second })).data
  expect(await historyFor(ada)).toMatchObject([
    { title: 'one', chain_version: 1, parent_canvas_id: null, user_id: DEMO_PEOPLE.ada.id },
    { title: 'two', chain_version: 2 },
    { title: 'three', chain_version: 3 },
  ])
  expect(await historyFor(ben)).toEqual([])

  const asVisitor = () => restClient(platform, 'canvas').from('canvas_items').select('title').eq('id', first)
  expect((await asVisitor()).data).toEqual([])
  await ada.from('canvas_items').update({ published_to_web: true }).eq('id', first)
  expect((await asVisitor()).data).toEqual([{ title: 'one' }])
})
