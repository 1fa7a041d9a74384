import { afterEach, expect, test, vi } from 'vitest'
import { dbOverSource } from '../connection/host-clients'
import { consoleLines } from '../testing/console'
import { refusal, scriptedDb } from '../testing/scripted-db'
import { createEntityClient, createOpLedger } from '.'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a list that names only its token sends every default', async () => {
  const { client, sent } = scriptedDb(() => ({ rows: [] }))
  expect(await createEntityClient({ dataSource: client }).list({ token: 'task' })).toEqual({
    ok: true,
    data: { rows: [] },
  })
  expect(sent[0]?.body).toEqual({
    p_entity_type: 'task',
    p_scope: null,
    p_filter: {},
    p_search: null,
    p_sort: null,
    p_archived: 'active',
    p_page_size: null,
    p_after: null,
    p_with_total: true,
  })
})

test.each([
  [
    ['a', 7, null, 'b'],
    ['a', 'b'],
  ],
  [[{ my_orgs: 'a' }, { id: 7 }, {}], ['a']],
  [{ id: 'a' }, []],
])('the organizations in %j, read once for two who ask', async (answer, ids) => {
  const { db, sent } = scriptedDb(() => answer)
  const asked = [1, 2].map(() => createEntityClient({ db }).memberOrganizations())
  expect(await Promise.all(asked)).toEqual(Array(2).fill({ ok: true, data: ids }))
  expect(sent).toHaveLength(1)
})

test.each([
  ['a refusal', { script: () => refusal(400, '23514', 'No name.') }, { code: 'refused_by_rule', message: 'No name.' }],
  ['no answer', { script: () => Promise.reject(new TypeError('fetch failed')) }, { code: 'unreachable' }],
  ['a visitor', { signedOut: () => true }, { diagnostic: expect.stringMatching(/platform.entity_archive.*session/) }],
])(
  '%s is answered, not thrown',
  async (_what, { script, ...options }: { script?: () => unknown; signedOut?: () => boolean }, error) => {
    const client = createEntityClient({ db: scriptedDb(script, options).db })
    expect(await client.archive('task', ['a'], 'op')).toMatchObject({ ok: false, error })
  },
)

test('writes whose op id cannot travel go all the same, with one warning', async () => {
  const warnings = consoleLines('warn')
  const client = createEntityClient({ db: dbOverSource({ rpc: async () => ({ data: { rows: [] } }) }) })
  for (const opId of ['1', '2']) expect((await client.unarchive('task', ['a'], opId)).ok).toBe(true)
  expect(warnings).toEqual([[expect.stringContaining('cannot carry a per-call header (x-orvek-op-id)')]])
})

test.each([
  ['holds it', () => 5, 'northwind', 5],
  ['holds it for another organization', () => 5, 'harbor', 20],
  ['has none', () => undefined, 'northwind', 20],
  ['fails', () => Promise.reject(new Error('down')), 'northwind', 20],
])('a knob when the page %s', async (_what, readSessionKnob, organizationId, data) => {
  vi.stubGlobal(Symbol.for('quendal.rich-content.host'), { host: { readSessionKnob } })
  const { db } = scriptedDb(() => 20, { organization: () => 'northwind' })
  expect(await createEntityClient({ db }).knob('cap', organizationId)).toEqual({ ok: true, data })
})

test('an op id is own until it is too old or too many came after it', () => {
  vi.useFakeTimers()
  const ledger = createOpLedger({ maxAgeMs: 1000, maxSize: 2 })
  const [pushedOut, old] = [ledger.mint(), ledger.mint()]
  vi.advanceTimersByTime(1000)
  const young = ledger.mint()
  const areOwn = () => ({ pushedOut: ledger.isOwn(pushedOut), old: ledger.isOwn(old), young: ledger.isOwn(young) })
  expect(areOwn()).toEqual({ pushedOut: false, old: true, young: true })
  vi.advanceTimersByTime(1)
  expect(areOwn()).toEqual({ pushedOut: false, old: false, young: true })
  expect(ledger.size).toBe(1)
})
