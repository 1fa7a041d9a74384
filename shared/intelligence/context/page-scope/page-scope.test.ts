import { afterEach, expect, test, vi } from 'vitest'
import { type RunTierReader, readPageOnce, type ScopedRequest, withMappedScope } from '.'

const FILE = '0123abcd-0000-4000-8000-000000000001'

/** A host whose agents declare these variables and context values. */
const declaring = (variables: readonly string[], policies: readonly object[] = []): RunTierReader => ({
  read: async () => ({
    readable: true,
    runTier: { variable_definitions: variables.map((name) => ({ name })), context_policies: policies },
  }),
})

const surface = (target: string) => ({ mapType: 'surface_value', target })
const item = (content: unknown, label: string, type = 'text') => ({ content, label, type })

/**
 * Clearing after each test resets the count of calls and keeps the silent implementation, so a
 * test can count its own errors.
 */
const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
afterEach(() => void logged.mockClear())

// Without a reader or an agent nothing is known to be declared, so only mapped values go along and
// the first case ends up empty. With a reader and no mappings all present fields follow, and
// `left` is dropped because it is null. In the third case `topic` is neither declared nor in
// `alwaysOnKeys` and stays behind, `name` has already gone as `who`, and the type `odd` is
// unknown, so `audience` gets `text` from its value.
test.each<[string, ScopedRequest, RunTierReader | undefined, object]>([
  ['nothing declared', { applicationScope: { topic: 'Rain', context: { audience: 'all' } } }, undefined, {}],
  [
    'no mappings',
    { agentId: 'a', applicationScope: { topic: 'Rain', left: null, context: { audience: 'all' } } },
    declaring([]),
    { context: { topic: item('Rain', 'topic'), audience: item('all', 'audience') } },
  ],
  [
    'mappings, so that only declared values follow by themselves',
    {
      agentId: 'a',
      applicationScope: { topic: 'Rain', audience: 'all', mood: 'good', name: 'Ada' },
      scopeMappings: {
        who: surface('name'),
        missing: surface('nothing'),
        fixed: { mapType: 'direct_value', target: 5 },
      },
      alwaysOnKeys: ['mood'],
    },
    declaring(['who'], [{ key: 'audience', label: 'For', type: 'odd' }, { key: '' }]),
    {
      variables: { who: 'Ada' },
      context: { fixed: item(5, 'fixed', 'json'), audience: item('all', 'For'), mood: item('good', 'mood') },
    },
  ],
  [
    'texts that say more',
    { agentId: 'a', applicationScope: { a: ' {"b":1} ', b: 'https://x.example/1', c: 'Note: call', d: '{no}' } },
    declaring([]),
    {
      context: {
        a: item({ b: 1 }, 'a', 'json'),
        b: item('https://x.example/1', 'b', 'file_url'),
        c: item('Note: call', 'c'),
        d: item('{no}', 'd'),
      },
    },
  ],
  [
    'an item of a list',
    {
      applicationScope: { __item: { itemType: 'task', values: { title: 'Paint' } } },
      scopeMappings: { a: surface('task.title'), b: surface('note.title'), c: surface('task.toString') },
    },
    undefined,
    { context: { a: item('Paint', 'a') } },
  ],
  [
    'a file, whose text the service reads itself',
    {
      agentId: 'a',
      applicationScope: {
        file_id: FILE,
        content: 'x',
        selection: 'y',
        note: '',
        active_scope_text: 'z',
        scope_kind: 'full',
      },
    },
    declaring([], [{ key: 'selection' }]),
    { context: { file_id: FILE, selection: item('y', 'selection'), scope_kind: item('full', 'scope_kind') } },
  ],
  [
    'names that every record has',
    {
      applicationScope: { x: 1 },
      scopeMappings: JSON.parse(
        '{"__proto__":{"mapType":"direct_value","target":1},"toString":{"mapType":"toString"}}',
      ),
    },
    undefined,
    { context: JSON.parse('{"__proto__":{"content":1,"label":"__proto__","type":"json"}}') },
  ],
])('a scope with %s', async (_what, request, runTier, expected) => {
  const mapped = await withMappedScope(runTier ? { runTier } : {}, request)
  // The agent's id outlives the mapping, so it is added here and not in each row.
  const { agentId } = request
  expect(mapped).toEqual({ ...(agentId && { agentId }), ...expected })
})

// The page's mapping receives the text of the input, which shows that `readScope` is called with
// it. On a clash the start's own `v`, `b` and row `r` win, while `w` and `s` come from the page,
// whose rows stand first.
test('what the start names itself counts more than the page', async () => {
  const readScope = (text: string) => ({
    scope: {},
    mappings: { a: { mapType: 'direct_value', target: text } },
    offer: { v: 'offered', w: 'offered' },
    contextEntries: [{ key: 'b', value: 1, label: 'B' }],
    contextRows: [{ key: 'r', from: 'page' }, { key: 's' }],
  })
  const own = { variables: { v: 'own' }, context: { b: 'own' }, contextRows: [{ key: 'r' }] }
  expect(await withMappedScope({}, { ...own, input: { text: 'Hi' }, readScope })).toEqual({
    input: { text: 'Hi' },
    variables: { v: 'own', w: 'offered' },
    context: { a: item('Hi', 'a'), b: 'own' },
    contextRows: [{ key: 's' }, { key: 'r' }],
  })
})

test('a page that fails leaves the fixed scope, and one that refuses stops the send', async () => {
  const fail = (failure: object) => () => Promise.reject(Object.assign(new Error('no'), failure))
  const scopeMappings = { a: surface('x') }
  const request = { applicationScope: { x: 1 }, scopeMappings }
  // The fixed scope still feeds the mapping: `x` is 1, so `a` becomes a `json` item.
  expect(await withMappedScope({}, { ...request, readScope: fail({}) })).toEqual({
    context: { a: item(1, 'a', 'json') },
  })
  expect(logged).toHaveBeenCalledOnce()
  // Either sign is enough: the page's own refusal, or an abort known by its name.
  for (const failure of [{ refusesSend: true }, { name: 'AbortError' }]) {
    await expect(withMappedScope({}, { ...request, readScope: fail(failure) })).rejects.toThrow('no')
  }
})

test('a page is read once for those who need it before the send', async () => {
  const readScope = vi.fn(async () => ({ scope: { x: 1 } }))
  const { scope, request } = await readPageOnce({ readScope, scopeMappings: { a: surface('x') } })
  // The returned request holds the reading already made, so the mapping sees the same scope
  // without asking the page again.
  expect([scope, await withMappedScope({}, request)]).toEqual([{ x: 1 }, { context: { a: item(1, 'a', 'json') } }])
  expect(readScope).toHaveBeenCalledOnce()
  // A page that answered nothing loses its `readScope`, so the send doesn't ask it a second time.
  expect(await readPageOnce({ readScope: () => null, agentId: 'a' })).toEqual({ scope: {}, request: { agentId: 'a' } })
  expect(await readPageOnce({ applicationScope: { y: 1 } })).toMatchObject({ scope: { y: 1 } })
})

test('declarations are read once, and again after a failure', async () => {
  // The first read fails and the later ones answer.
  const read = vi.fn().mockRejectedValueOnce(new Error('no')).mockImplementation(declaring([]).read)
  const [runTier, request]: [RunTierReader, ScopedRequest] = [{ read }, { agentId: 'a', applicationScope: { x: 'y' } }]
  const send = () => withMappedScope({ runTier }, request)
  // The first send goes without context, since unknown declarations let no unmapped field follow.
  // The second reads again and the third uses that answer, which makes two reads for three sends.
  expect([await send(), await send(), await send()].map(({ context }) => context !== undefined)).toEqual([
    false,
    true,
    true,
  ])
  expect(read).toHaveBeenCalledTimes(2)
})
