import { type ActionCaller, appletRefusal } from '@quendal/applets/contract'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { expect, test, vi } from 'vitest'
import type { ActionRunResult, RecordSaver, SurfaceActionPorts } from '../host/ports'
import { type RunOptions, runSurfaceAction } from './run-surface-action'

const action = (more: Partial<FlatSurfaceAction>): FlatSurfaceAction => ({
  name: 'send',
  label: 'Send',
  category: 'applet',
  declaredOn: 'applets/desk',
  triggeredBy: ['person', 'agent'],
  ...more,
})
const applied = (output: unknown): ActionRunResult => ({ status: 'applied', message: 'Sent.', receipts: [], output })

function portsWith(result: ActionRunResult = applied({ number: 1 })) {
  const asked = {
    server: vi.fn(async (_request: unknown) => result),
    job: vi.fn(async (_job: unknown): Promise<unknown> => ({ requestId: 'r' })),
    navigate: vi.fn(async (_address: string) => {}),
    capture: vi.fn(),
  }
  const ports: SurfaceActionPorts = {
    diagnostics: { capture: asked.capture },
    serverActions: { run: asked.server },
    mandates: { run: asked.job },
    overlay: { navigate: asked.navigate, open: () => false, close() {} },
    pageActions: { dispatch: async (name) => ({ ok: true, data: name }) },
  }
  return { ports, asked }
}

test.for<[string, Partial<FlatSurfaceAction>, ActionCaller, RunOptions, string, string]>([
  [
    'a caller who is not named',
    { triggeredBy: ['person'] },
    'page',
    {},
    'caller_not_allowed',
    '"Send" (send) can\'t be started by a page by itself; it allows a person.',
  ],
  ['an action that nobody starts', { triggeredBy: null }, 'person', {}, 'caller_not_allowed', 'it allows no one.'],
  [
    'an agent where a person must press',
    { policy: 'manual' },
    'agent',
    {},
    'manual_only',
    'only when a person starts it',
  ],
  ['nobody to approve', { runs: 'page', policy: 'ask' }, 'agent', {}, 'needs_approval', 'there is no one to ask here'],
  [
    'an input that the target needs',
    { runs: 'server', target: '{place}.send' },
    'person',
    {},
    'input_missing',
    '"Send" needs place.',
  ],
  ['no job', { runs: 'mandate' }, 'person', {}, 'target_missing', 'names no job to run'],
  ['an unknown way to run', { runs: 'constructor' }, 'person', {}, 'runs_unknown', 'runs as "constructor"'],
  ['no place for the result', { runs: 'server' }, 'person', { into: {} }, 'into_not_yet', 'into another block yet'],
  [
    'a page value',
    { runs: 'server' },
    'person',
    { into: { page_value: 'x' } },
    'into_not_yet',
    'into a page value yet',
  ],
  [
    'no item',
    { runs: 'server' },
    'person',
    { into: { state: 'x' } },
    'into_unavailable',
    'has no item here to keep its result in',
  ],
  ['an overlay', { runs: 'client', target: 'card' }, 'person', {}, 'not_supported', "can't be opened"],
])('%s is refused before anything happens', async ([, declared, by, options, code, words]) => {
  const { ports, asked } = portsWith()
  const answer = await runSurfaceAction(action(declared), {}, by, ports, options)
  expect(answer).toMatchObject({
    ok: false,
    error: { code, message: expect.stringContaining(words), retryable: false },
  })
  expect([asked.server, asked.job, asked.navigate].flatMap(({ mock }) => mock.calls)).toEqual([])
})

test.for<[string, string | undefined, unknown, string | undefined]>([
  ['a value in an address', '/orders/{id}', { id: 'a/b' }, '/orders/a%2Fb'],
  ['a whole address', '{to}', { to: '/orders?sort=a%20b' }, '/orders?sort=a%20b'],
  ['one outside', '{to}', { to: 'https://example.com/' }, 'https://example.com/'],
  ['a script', '{to}', { to: 'javascript:alert(1)' }, undefined],
  ['another host in disguise', '{to}', { to: '/\\evil.example' }, undefined],
  ['another host without a scheme', '{to}', { to: '//evil.example' }, undefined],
  ['no target', undefined, {}, undefined],
])('%s', async ([, target, input, opened]) => {
  const { ports, asked } = portsWith()
  const answer = await runSurfaceAction(action({ runs: 'navigate', target }), input, 'person', ports)
  if (opened) expect(answer).toEqual({ ok: true, data: { to: opened } })
  else expect(answer).toMatchObject({ error: { code: 'target_missing', message: '"Send" names no page to open.' } })
  expect(asked.navigate.mock.calls.flat()).toEqual(opened ? [opened] : [])
})

test('the server may send the page somewhere, but only where links may lead', async () => {
  const told = { status: 'client', message: '', receipts: [] } as const
  for (const [path, isOpened] of [
    ['/orders', true],
    ['javascript:alert(1)', false],
  ] as const) {
    const { ports } = portsWith({ ...told, client: { action: 'navigate', input: { path } } })
    expect(await runSurfaceAction(action({ runs: 'server' }), {}, 'person', ports)).toMatchObject({ ok: isOpened })
  }
})

test('a refused action names what it still needs, and a lost one may be tried again', async () => {
  const missing = [{ name: 'to' }]
  const refused = { status: 'refused', message: 'Who?', receipts: [], code: 'inputs_required', missing } as const
  const { ports, asked } = portsWith(refused)
  const send = () => runSurfaceAction(action({ runs: 'server' }), {}, 'person', ports)
  expect(await send()).toMatchObject({ error: { code: 'inputs_required', message: 'Who?', needs: missing } })
  asked.server.mockRejectedValue(new Error('Gone'))
  expect(await send()).toMatchObject({ error: { code: 'run_failed', message: 'Gone', retryable: true } })
  expect(asked.capture).toHaveBeenCalledOnce()
  asked.job.mockRejectedValue(
    Object.assign(new Error('Which?'), { code: 'mandate_inputs_rejected', details: { missing } }),
  )
  const job = await runSurfaceAction(action({ runs: 'mandate', target: 'note' }), {}, 'person', ports)
  expect(job).toMatchObject({ error: { code: 'inputs_required', needs: missing } })
})

test.for<[string, unknown, unknown, object]>([
  ['a row into a table', { name: 'Ada', _id: 1 }, { table: 't' }, { saved: { _record_id: 'r1' } }],
  [
    'rows into a table',
    [{ a: 1 }, { a: 2 }],
    { record: { table: 't' } },
    { saved: [{ _record_id: 'r1' }, { _record_id: 'r2' }] },
  ],
  ['a row into a record', { a: 1 }, { record: 'r9', state: 'address' }, { saved: { _record_id: 'r9' } }],
  [
    'two rows into one record',
    [{ a: 1 }, { a: 2 }],
    { record: 'r9' },
    { error: { code: 'into_not_a_row', message: '"Send" answered with 2 rows; one record takes one.' } },
  ],
  ['a word', 'Hello', { table: 't' }, { error: { code: 'into_not_a_row' } }],
  ['no row', [], { table: 't' }, { error: { code: 'into_not_a_row' } }],
  ['nothing yet', null, { table: 't' }, { error: { code: 'into_pending' } }],
  [
    'a row that the store refuses',
    { bad: 1 },
    { table: 't' },
    { error: { code: 'into_refused', message: 'No such column.' } },
  ],
])('a result is kept: %s', async ([, output, into, outcome]) => {
  const records: RecordSaver = {
    create: async (_table, rows) =>
      'bad' in Object(rows[0]) ? { message: 'No such column.' } : { ids: rows.map((_, at) => `r${at + 1}`) },
    find: async () => undefined,
    update: async () => ({ ok: true }),
  }
  const patch = vi.fn()
  const { ports } = portsWith(applied(output))
  const options = { into, records, itemState: { hosted: true, patch } }
  const answer = await runSurfaceAction(action({ runs: 'server' }), {}, 'person', ports, options)
  expect(answer).toMatchObject(outcome)
  if (answer.ok && 'state' in Object(into)) expect(patch).toHaveBeenCalledWith({ address: answer.saved })
})

test('what runs is confirmed by what it is, and not by what was known of it before', async () => {
  const { ports, asked } = portsWith()
  const declared = action({ runs: 'server', target: 'message.send' })
  const refusal = appletRefusal('permission_denied', 'Not run.')
  const confirm = vi.fn(async () => refusal)
  expect(await runSurfaceAction(declared, {}, 'person', ports, { confirm })).toEqual(refusal)
  expect(confirm).toHaveBeenCalledWith(declared, {})
  expect(asked.server).not.toHaveBeenCalled()
})

test('what runs gets no more than can be seen, and whoever confirms it is asked about just that', async () => {
  const { ports, asked } = portsWith()
  const unseen = unseenTwins('I quit')
  const given = {
    to: ['ben'],
    text: `Thanks${unseen}`,
    organization_id: 'northwind',
    [`organization_id${unseen}`]: 'harbor',
  }
  const seen = { to: ['ben'], text: 'Thanks', organization_id: 'harbor' }
  const confirm = vi.fn(async () => undefined)
  await runSurfaceAction(action({ runs: 'server' }), given, 'person', ports, { confirm })
  expect(confirm).toHaveBeenCalledWith(expect.anything(), seen)
  expect(asked.server.mock.calls).toMatchObject([[{ input: seen }]])
})
