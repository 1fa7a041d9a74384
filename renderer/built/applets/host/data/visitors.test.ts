import { trustFor } from '@quendal/applets/contract'
import type { Script } from '@quendal/data/testing/scripted-db'
import { expect, test, vi } from 'vitest'
import { scriptedHost, sessionOf, storedApplet } from '../testing/scripted-host'
import { OPENING_LIMIT_MS } from './kind-sources'

const sources = [
  { alias: 'notes', new_table: { name: 'Notes', fields: [{ key: 'name', label: 'Name', type: 'text' }] } },
  { alias: 'recipes', kind: 'recipe' },
]

const answering =
  (answers: Readonly<Record<string, unknown>>): Script =>
  ({ path }) =>
    answers[path.split('/').at(-1) ?? '']

test('a guest who has saved all that guests may is told before anything is written', async () => {
  const told = vi.fn()
  const status = { saved: 50, ceiling: 50 }
  const own = { alias: 'notes', mode: 'own', table_id: 't', organization_id: 'guest-space' }
  const script = answering({
    definition: storedApplet('desk', { sources }),
    applet_visitor_tables: { visitor: true, sources: [own] },
    guest_save_status: status,
  })
  const { host, sent } = scriptedHost({ onGuestSaved: told }, script, sessionOf('guest', true))
  expect(await host.data.create('notes', { name: 'One more' })).toEqual({
    ok: false,
    error: {
      code: 'refused_by_rule',
      message: 'A guest can save 50 rows here. Sign in to save more. What you entered is still here.',
    },
  })
  expect(sent.filter(({ path }) => /record_write|table_/.test(path))).toEqual([])
  // Once because the applet was opened, and once because of the row.
  await expect.poll(() => told.mock.calls).toEqual([[status], [status]])
})

test('a guest session begins with the first row, and everything is looked up anew', async () => {
  const session = { current: sessionOf(null) }
  const auth = { getSession: () => session.current.getSession() }
  const own = { alias: 'notes', mode: 'own', table_id: 't', organization_id: 'guest-space' }
  const script = answering({
    definition: storedApplet('desk', { sources }),
    applet_visitor_tables: { visitor: true, sources: [own] },
  })
  const ensureGuestSession = vi.fn(async () => {
    session.current = sessionOf('guest', true)
    return { organizationId: 'guest-space' }
  })
  const { host, sent } = scriptedHost({ ensureGuestSession }, script, auth)
  expect(await host.data.list('notes')).toMatchObject({ data: { rows: [] } })
  expect(sent.some(({ path }) => path.endsWith('applet_visitor_tables'))).toBe(false)
  await Promise.all([1, 2].map(() => host.data.create('notes', { name: 'x' })))
  expect(ensureGuestSession).toHaveBeenCalledOnce()
  expect(await host.viewer()).toMatchObject({ userId: 'guest', anonymous: true, activeOrganizationId: 'guest-space' })
  expect(sent.some(({ path }) => path.endsWith('applet_visitor_tables'))).toBe(true)
})

test('an answer that does not say whose tables they are is no reason to guess', async () => {
  const script = answering({ definition: storedApplet('desk', { sources }), applet_visitor_tables: { sources: [] } })
  expect(await scriptedHost({}, script).host.data.list('notes')).toMatchObject({
    error: {
      code: 'unreachable',
      message: 'This Applet could not tell whether you are using your own copy, so nothing was read.',
    },
  })
})

test('a source whose table never opens does not hold up the others for long', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const run = vi.fn(() => new Promise<never>(() => {}))
  const script = answering({
    definition: storedApplet('desk', { sources }),
    applet_visitor_tables: { visitor: false },
  })
  const { host } = scriptedHost({ kindSourceTables: { run } }, script)
  const listing = host.data.list('notes')
  await vi.waitFor(() => expect(run).toHaveBeenCalledOnce(), 10_000)
  await vi.advanceTimersByTimeAsync(OPENING_LIMIT_MS)
  expect(await listing).toMatchObject({ data: { rows: [], total: 0 } })
  expect(await host.data.list('recipes')).toMatchObject({
    error: { message: "Couldn't reach Quendal. Try again in a moment." },
  })
  vi.useRealTimers()
})

test('a member whose session could not be read once is no visitor for long', async () => {
  let isDown = true
  const session = sessionOf('ada')
  const refusal = { name: 'AuthRetryableFetchError', message: 'No answer.' }
  const auth = {
    getSession: async () => (isDown ? { data: { session: null }, error: refusal } : session.getSession()),
  }
  const script = answering({
    definition: storedApplet('desk', { sources: [{ alias: 'orders', table_id: 't', organization_id: 'northwind' }] }),
    applet_visitor_tables: { visitor: false },
  })
  const { host } = scriptedHost({}, script, auth)
  const heard = vi.fn()
  host.receive(({ payload }) => heard(payload))
  await host.events.on('rows:orders')
  const empty = { ok: true, data: { rows: [], total: 0, cursor: null } }
  for (const _ of [1, 2, 3]) expect(await host.data.list('orders')).toEqual(empty)
  expect(await host.data.create('orders', {})).toMatchObject({ error: { message: /^Sign in to save/ } })
  expect(heard).not.toHaveBeenCalled()

  isDown = false
  expect(await host.data.sources()).toMatchObject({ data: [{ alias: 'orders' }] })
  await expect.poll(() => heard.mock.calls).toEqual([[{ ids: null, shape: true }]])
  expect(await host.data.create('orders', {})).toMatchObject({ error: { message: /^The change was saved/ } })
})

test.for([
  ['who looks', { getSession: async () => ({ data: { session: null }, error: { message: 'busy' } }) }, {}],
  ['where they belong', sessionOf('ada'), { memberships: Response.json({ message: 'down' }, { status: 500 }) }],
] as const)("while %s can't be read, a stranger's app is one", async ([, auth, answers]) => {
  const home = 'harbor'
  const theirs = { alias: 'projects', entity: 'project', organization_id: home }
  const answersKept = { alias: 'quizzes', kind: 'quiz', entity: 'quiz' }
  const script = answering({
    definition: storedApplet('desk', { organization_id: 'elsewhere', sources: [theirs, answersKept] }),
    applet_visitor_tables: { visitor: true, sources: [] },
    ...answers,
  })
  const run = async () => ({ status: 'applied' as const, output: { table_id: 'kept', organization_id: home } })
  const { host, sent } = scriptedHost({ kindSourceTables: { run } as never }, script, auth)
  const [viewer, record] = await Promise.all([host.viewer(), host.record()])
  expect(trustFor(viewer, record)).toMatchObject({ save: 'use', act: 'press', spend: 'press', records: 'never' })
  expect(trustFor(viewer, record, home).tables).toBe('never')
  const asked = sent.length
  for (const alias of ['projects', 'quizzes']) expect.soft(await host.data.list(alias)).toMatchObject({ ok: false })
  expect(sent.slice(asked).filter(({ path }) => /read_records|project/.test(path))).toEqual([])
})
