import { describe, expect, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '../demo'
import { restClient } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'

const platform = await sharedPlatform()
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS

async function callerFor(person: { email: string }) {
  const { access_token } = await platform.control.session(person)
  return (name: string, given: object = {}, headers?: Record<string, string>) => {
    const [schema = '', shortName = ''] = name.split('.')
    return restClient(platform, schema, access_token, headers).rpc(shortName, given)
  }
}
const [ada, ben] = await Promise.all([callerFor(DEMO_PEOPLE.ada), callerFor(DEMO_PEOPLE.ben)])

test('a person finds their organizations, a visitor none', async () => {
  expect((await ada('iam.my_orgs')).data).toEqual([northwind.id, harbor.id, oldMill.id])
  expect((await restClient(platform, 'iam').rpc('my_orgs')).data).toEqual([])
  expect((await ben('public.mbr_for_user', { p_container_type: 'organization' }).order('id')).data).toMatchObject([
    { container_id: northwind.id, status: 'active', role: 'member' },
  ])
})

test('choices and favourites are kept for each person, within their organizations', async () => {
  await ada('iam.set_last_active_organization', { p_organization_id: harbor.id })
  await ada('iam.set_startup_organization', { p_organization_id: northwind.id })
  await ada('platform.set_favorite', { p_entity_type: 'organization', p_entity_id: harbor.id, p_is_favorite: true })
  expect((await ben('iam.set_startup_organization', { p_organization_id: harbor.id })).status).toBe(403)
  expect((await ada('iam.my_organization_choices')).data).toEqual({
    last_active_organization_id: harbor.id,
    startup_organization_id: northwind.id,
    first_organization_id: northwind.id,
  })
  const asked = { p_kind: 'favorite', p_entity_type: 'organization' }
  expect((await ada('platform.my_marks', asked)).data).toEqual([
    { entity_type: 'organization', entity_id: harbor.id, is_favorite: true },
  ])
  expect((await ben('platform.my_marks', asked)).data).toEqual([])
})

test('an error report takes its person and test run from the request', async () => {
  const [run, claimed] = [crypto.randomUUID(), crypto.randomUUID()]
  const p_error = { kind: 'company-app:main:test', user_id: claimed, test_run_id: claimed }
  const { data: id } = await ben('ops.record_system_error', { p_error }, { 'x-orvek-test-run': run })
  expect(await platform.control.sql('select id, user_id, test_run_id from ops.system_errors')).toEqual([
    { id, user_id: DEMO_PEOPLE.ben.id, test_run_id: run },
  ])
})

test.each([
  ['project', 'projects.projects'],
  ['record', 'store.records'],
])('comments on a %s are for those who may see it', async (type, table) => {
  const [row] = await platform.control.sql(
    `insert into private.comments (entity_type, entity_id, body, created_by)
    select '${type}', id, 'Hello', '${DEMO_PEOPLE.ada.id}' from ${table}
    where organization_id = '${harbor.id}' and deleted_at is null order by id limit 1 returning entity_id`,
  )
  const asked = { p_entity_type: type, p_entity_id: row?.entity_id }
  expect((await ada('platform.cmt_list', asked)).data).toMatchObject([
    { body: 'Hello', author_display_name: 'Ada Lindqvist' },
  ])
  expect((await ben('platform.cmt_list', asked)).data).toEqual([])
})

test('what people do in the blocks of a message is kept for each of them', async () => {
  const message = crypto.randomUUID()
  const place = { p_entity_type: 'message', p_entity_id: message, p_block_key: 'quiz:1', p_kind: 'quiz' }
  const patch = (p_patch: object) => ada('chat.block_state_set', { ...place, p_scope: 'viewer', p_patch })
  await patch({ answers: { a: 1 }, done: true })
  expect((await patch({ answers: { b: 2 }, done: null })).data).toMatchObject({ state: { answers: { b: 2 } } })
  const asked = { p_entity_type: 'message', p_entity_ids: [message] }
  expect((await ada('chat.block_state_list', asked)).data).toMatchObject([
    { block_key: 'quiz:1', state: { answers: { b: 2 } } },
  ])
  expect((await ben('chat.block_state_list', asked)).data).toEqual([])
})

describe('entities', () => {
  const project = { p_entity_type: 'project' }
  const inHarbor = { ...project, p_scope: { organization_id: harbor.id } }

  test.each(['asc', 'desc'])('pages follow each other through equal and empty values (%s)', async (dir) => {
    const p_sort = [{ column: 'priority', dir }, { column: 'name' }]
    const whole = (await ada('platform.entity_list_scoped', { ...inHarbor, p_sort })).data
    expect(whole).toMatchObject({ total: 12, has_more: false, next_after: null, sort_ignored: ['name'] })
    const rows: unknown[] = []
    let p_after = null
    do {
      const { data } = await ada('platform.entity_list_scoped', { ...inHarbor, p_sort, p_page_size: 1, p_after })
      rows.push(...data.rows)
      p_after = data.next_after
    } while (p_after)
    expect(rows).toEqual(whole.rows)
  })

  test.each([
    [{ column: 'priority', op: 'gte', value: 4 }, 2],
    [{ column: 'priority', op: 'empty' }, 2],
    [{ column: 'priority', op: 'in', values: [1, 2], negated: true }, 6],
    [{ column: 'name', op: 'contains', value: 'COLD' }, 2],
    [{ column: 'name', op: 'eq', value: `' or true --` }, 0],
  ])('filter %j', async (leaf, total) => {
    expect((await ada('platform.entity_list_scoped', { ...inHarbor, p_filter: { all: [leaf] } })).data).toMatchObject({
      total,
    })
  })

  test('a row is made, changed, contested, archived and restored', async () => {
    const made = await ada('platform.entity_insert', {
      ...project,
      p_organization_id: northwind.id,
      p_rows: [{ name: 'One' }],
    })
    const { id } = made.data.rows[0]
    const update = (name: string, p_base_version: number) =>
      ben('platform.entity_update', { ...project, p_id: id, p_base_version, p_patch: { name } })
    expect((await update('Two', 1)).data.rows).toMatchObject([{ name: 'Two', version: 2, status: 'active' }])
    const stale = await update('Three', 1)
    expect([stale.status, stale.error?.code, JSON.parse(stale.error?.details ?? '')]).toEqual([
      409,
      'PT409',
      { record_id: id, current_version: 2, contested_fields: { name: 'Two' } },
    ])
    await ada('platform.entity_archive', { ...project, p_ids: [id] })
    const archived = (await update('Four', 3)).error
    expect([archived?.code, JSON.parse(archived?.details ?? '')]).toEqual(['02000', { archived: true, record_id: id }])
    await ada('platform.entity_unarchive', { ...project, p_ids: [id] })
    expect((await ben('platform.entity_get', { ...project, p_ids: [id] })).data.rows).toMatchObject([
      { name: 'Two', _state: { archived: false } },
    ])
  })

  test('what is not the caller’s, or not there, is refused', async () => {
    const { id } = (await ada('platform.entity_list_scoped', inHarbor)).data.rows[0]
    const answers = await Promise.all([
      ben('platform.entity_archive', { ...project, p_ids: [id] }),
      ben('platform.entity_update', { ...project, p_id: id, p_patch: { name: 'Mine' } }),
      ada('platform.entity_update', { ...project, p_id: id, p_patch: { organization_id: northwind.id } }),
      ada('platform.entity_list_scoped', { ...project, p_sort: [{ column: 'id; select' }] }),
      ada('platform.entity_get', { p_entity_type: 'nothing', p_ids: [id] }),
    ])
    expect(answers.map(({ error }) => error?.code)).toEqual(['02000', '02000', '22023', '22023', '22023'])
  })

  test('columns and knobs are told', async () => {
    expect((await ada('platform.entity_columns', { p_token: 'project', p_organization_id: null })).data).toMatchObject({
      label: 'Project',
      can_create: true,
      columns: expect.arrayContaining([expect.objectContaining({ key: 'name', writable: true })]),
    })
    const knob = { p_feature: 'entity_data', p_key: 'realtime_max_org_topics', p_organization_id: harbor.id }
    expect((await ada('platform.knob_resolve', knob)).data).toBe(20)
  })
})
