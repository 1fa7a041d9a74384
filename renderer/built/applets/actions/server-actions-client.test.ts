import { createOrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { expect, test, vi } from 'vitest'
import { bodyTextOf } from './body-text'
import { createServerActionsClient } from './server-actions-client'

function clientFor() {
  const service = agentsInProcess()
  const transport = createOrvekTransport({
    baseUrl: 'https://agents.test',
    credentials: { kind: 'scoped', token: 'ada' },
    fetchImpl: service.fetch,
  })
  return { ...service, client: createServerActionsClient(transport) }
}

const hello = { to: 'Ben', text: 'Hello' }

test('each way in which an action ends', async () => {
  const { client, traffic } = clientFor()
  const run = (name: string, input: unknown) => client.run({ name, input, by: 'person' })
  expect(await run('message.send', hello)).toMatchObject({
    status: 'applied',
    message: 'Your message is on its way.',
    output: { number: 1 },
  })
  expect(await run('message.send', {})).toMatchObject({
    status: 'refused',
    code: 'inputs_required',
    missing: [{ name: 'to' }, { name: 'text' }],
  })
  expect(await run('report.write', { topic: 'Oil' })).toMatchObject({ status: 'applied', output: { number: 2 } })
  expect(traffic.requests({ path: '/runtime/operations' })).toHaveLength(1)
  expect(await run('person.invite', { email: 'x' })).toMatchObject({
    status: 'queued',
    approvalId: expect.any(String),
    message: 'Waiting for approval — nothing has happened yet.',
  })
  expect(await run('page.open', { path: '/orders' })).toMatchObject({
    client: { action: 'navigate', input: { path: '/orders' } },
  })
  expect(await run('constructor', {})).toMatchObject({ status: 'refused', code: 'action_not_found' })
})

test('an action that has begun is not told as refused when its outcome cannot be had', async () => {
  const { client, traffic } = clientFor()
  traffic.addFault({ path: '/runtime/operations', answer: { kind: 'status', status: 409 } })
  expect(await client.run({ name: 'report.write', input: { topic: 'Oil' }, by: 'person' })).toMatchObject({
    status: 'started',
    message: 'Your report is being written.',
  })
})

const answering = (response: () => Response) => createServerActionsClient({ fetch: async () => response() })
const stream = (lines: readonly object[]) => lines.map((line) => `${JSON.stringify(line)}\r\n`).join('')
const done = { event: 'data', data: { status: 'done', output: { a: 1 } } }
const error = { event: 'error', data: { code: 'busy', user_message: 'Somebody else is at it.' } }

test.for<[string, string, object]>([
  ['lines', stream([{ event: 'phase', data: {} }, done, { event: 'end' }]), { status: 'applied', output: { a: 1 } }],
  ['server-sent events', `event: data\ndata: ${JSON.stringify(done.data)}`, { status: 'applied', output: { a: 1 } }],
  [
    'an error behind the data',
    stream([done, error]),
    { status: 'refused', code: 'busy', message: 'Somebody else is at it.' },
  ],
])('an answer as a stream: %s', async ([, body, result]) => {
  const client = answering(() => new Response(body))
  expect(await client.run({ name: 'x', input: {}, by: 'person' })).toMatchObject(result)
})

test.for<[string, () => Response, object]>([
  ['signed out', () => Response.json({ message: 'Sign in.' }, { status: 401 }), { status: 401, message: 'Sign in.' }],
  [
    'a server that fails',
    () => new Response('<h1>Oops', { status: 502 }),
    { status: 502, message: 'The server answered 502.' },
  ],
  ['another answer', () => Response.json([]), { message: 'POST /actions/x/run did not answer with a run result.' }],
  [
    'a stream without a result',
    () => new Response(stream([{ event: 'end' }])),
    { message: "The server's answer ended without a result for this Action." },
  ],
  [
    'no network',
    () => {
      throw new TypeError('Load failed')
    },
    { message: 'The server could not be reached.' },
  ],
])('%s is thrown, since nobody knows what has happened', async ([, response, failure]) => {
  await expect(answering(response).run({ name: 'x', input: {}, by: 'person' })).rejects.toMatchObject(failure)
})

test('an answer that falls silent on the way ends in an error', async () => {
  const cancel = vi.fn()
  const begun = new ReadableStream({ start: (stream) => stream.enqueue(new TextEncoder().encode('{"sta')), cancel })
  await expect(bodyTextOf(new Response(begun), 1)).rejects.toThrow('The answer fell silent.')
  expect(cancel).toHaveBeenCalledOnce()
})
