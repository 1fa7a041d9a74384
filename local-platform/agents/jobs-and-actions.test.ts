/*
 * Drives the agent service through the client library, from starting a job or an action to reading
 * its result. All tests but the last share one in-process service, so conversations, described
 * jobs and the numbers that actions hand out carry over from test to test. The last one needs real
 * sign-ins and a database row, and so runs on the shared platform.
 */
import { createOrvekTransport } from '@quendal/backend/transport'
import { openRunStream, postForStream, requestAgentJson } from '@quendal/intelligence/streams'
import { fieldOf } from '@quendal/kit/unknown-value'
import { expect, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '../demo'
import { posting, told } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'
import { agentsInProcess } from './in-process'

const { fetch } = agentsInProcess({ answerLine: 0 })
/**
 * The in-process service takes the bearer token itself as the person's id, so every call through
 * this transport is made by `ada`.
 */
const transport = createOrvekTransport({
  baseUrl: 'https://agents.test',
  credentials: { kind: 'scoped', token: 'ada' },
  fetchImpl: fetch,
})
/**
 * Without a body no options are passed on; with one the request is a POST.
 */
const ask = (path: string, body?: object) => requestAgentJson(transport, path, body && { method: 'POST', body })

/**
 * Returns the request id, under which the tests then ask for the result.
 */
async function runJob(key: string, body: object) {
  const run = await openRunStream(await postForStream(transport, `/ai/mandates/${key}`, { body }))
  // The events are read to the end and dropped, so that the answer is finished before anybody asks
  // for its result.
  for await (const _ of run.events);
  return run.requestId ?? ''
}

test('a job is described, run, and read afterwards', async () => {
  expect(await ask('/mandates/orders.note/describe')).toMatchObject({
    label: 'Write a note',
    inputs: [{ name: 'order' }],
  })
  const body = { variables: { order: 'O-1' }, user_input: 'Short', applet_id: 'desk', organization_id: 'northwind' }
  const request_id = await runJob('orders.note', body)
  // `answerOf` puts what was said first and then one "name: value" line for each variable: "Short"
  // and `order` = "O-1" give "Short\norder: O-1". The envelope is null because no
  // `structured_output` event was sent.
  expect(await ask(`/mandates/runs/${request_id}/result`)).toMatchObject({
    status: 'completed',
    text: 'Short\norder: O-1',
    envelope: null,
    organization_id: 'northwind',
  })
  expect(await ask('/mandates/orders.note/runs?applet_id=desk')).toMatchObject({
    runs: [{ request_id, status: 'completed' }],
  })
  // The run was noted with the applet `desk`, and the filter wants an exact match, so another
  // applet id finds nothing.
  expect(await ask('/mandates/orders.note/runs?applet_id=other')).toEqual({ runs: [] })
  const figures = await runJob('orders.figures', {})
  expect(await ask(`/mandates/runs/${figures}/result`)).toMatchObject({ envelope: { __kind: 'chart' } })
})

test('a job that asks goes on once it has its answer', async () => {
  const id = await runJob('demo.question', {})
  // A function, because the same id is asked twice: while the run waits for the city, and after
  // the answer has let it go on.
  const result = () => ask(`/mandates/runs/${id}/result`)
  expect(await result()).toMatchObject({ status: 'waiting_input', needs_input: { inputs: [{ name: 'city' }] } })
  const answered = { body: { values: { city: 'Lyon' } } }
  const stream = await openRunStream(await postForStream(transport, `/mandates/runs/${id}/answer`, answered))
  for await (const _ of stream.events);
  expect(await result()).toMatchObject({ status: 'completed', text: expect.stringContaining('We deliver to Lyon') })
})

test('the handbook answers what it suggests, and says so when asked for anything else, also later in the talk', async () => {
  const body = { user_input: 'When do we ship on Fridays?', conversation_id: 'talk' }
  const asked = await runJob('handbook.ask', body)
  const textOf = async (id: string) => fieldOf(await ask(`/mandates/runs/${id}/result`), 'text')
  // The `s` flag lets `.*` run over line breaks, since the suggestion may stand anywhere in the
  // list below the first line.
  const refusal = expect.stringMatching(/^This demonstration knows only these answers:\n.*- Report on the autumn fair/s)
  expect(await textOf(asked)).toEqual(refusal)
  // These turns name only the conversation, not the job. They pass only if the conversation opened
  // by the first run keeps answering as the handbook does.
  const later = async (user_input: string) => {
    const run = await openRunStream(await postForStream(transport, '/ai/conversations/talk', { body: { user_input } }))
    for await (const _ of run.events);
    return textOf(run.requestId ?? '')
  }
  expect(await later('And on Mondays?')).toEqual(refusal)
  expect(await later('report on the autumn fair')).toEqual(expect.stringContaining('the queue reached the car park'))
  // Only runs of letters and digits are compared, in lower case. This becomes "diagram of an order
  // s way", whichever apostrophe the suggestion has and whether or not it ends in a full stop.
  expect(await later("Diagram of an order's way.")).toEqual(expect.stringContaining('how an order leaves the house'))
})

test('the shift plan takes up whatever is said about it', async () => {
  const id = await runJob('shifts.plan', { user_input: 'Ben is away on Friday' })
  // What was said is filled into the job's reply. There is no `s` flag here, so "Mornings" must
  // stand on the line right after the new entry.
  const plan = { text: expect.stringMatching(/\*\*New:\*\* Ben is away on Friday\n.*Mornings/) }
  expect(await ask(`/mandates/runs/${id}/result`)).toMatchObject(plan)
})

test('a job can be no more than described', async () => {
  // The key must not be one of the built-in jobs, for which `create` returns false.
  const soft = { mandate_key: 'my.job', goal: 'Sorts things.', draft_inputs: [{ name: 'things' }] }
  expect(await ask('/mandates/soft', soft)).toEqual({ mandate_key: 'my.job' })
  expect(await ask('/mandates/my.job/describe')).toMatchObject({ goal: 'Sorts things.', inputs: [{ name: 'things' }] })
  await expect(ask('/mandates/nothing/describe')).rejects.toMatchObject({ code: 'mandate_not_found' })
})

test('actions end in each of their ways, and one key acts once', async () => {
  // Goes past the transport and its `ask`, because the test compares the status and body of
  // refusals too, and sets the idempotency key itself.
  const run = (name: string, input: object, key?: string) =>
    told(
      fetch(
        `https://agents.test/actions/${name}/run`,
        posting({ input }, { authorization: 'Bearer ada', ...(key && { 'x-idempotency-key': key }) }),
      ),
    )
  expect(await run('message.send', { to: 'Ben' })).toMatchObject({
    status: 422,
    body: { code: 'inputs_required', missing: [{ name: 'text' }] },
  })
  const message = { to: 'Ben', text: 'Hello' }
  // The calls are awaited one after the other, which fixes the numbers: the first gets 1, the
  // repeat under key `a` gets the same response back, and the call without a key acts again and
  // gets 2.
  const [first, again, other] = [
    await run('message.send', message, 'a'),
    await run('message.send', message, 'a'),
    await run('message.send', message),
  ]
  expect(again).toEqual(first)
  expect([first, other].map(({ body }) => fieldOf(fieldOf(body, 'output'), 'number'))).toEqual([1, 2])
  expect(await run('person.invite', { email: 'x' })).toMatchObject({ body: { status: 'queued' } })
  // Every plain object inherits a `constructor`, so this name would be found by a lookup that did
  // not check for own properties.
  expect(await run('constructor', {})).toMatchObject({ status: 404 })

  // This action only hands back a request id at first; its output arrives on the stream that is
  // joined with that id.
  const started = await run('report.write', { topic: 'Oil' })
  const id = fieldOf(fieldOf(started.body, 'started'), 'request_id')
  const stream = await openRunStream(await postForStream(transport, `/runtime/operations/${id}/rejoin`, { body: {} }))
  const events: unknown[] = []
  for await (const event of stream.events) events.push(event)
  // The array must match in length too, so exactly one result comes before the end. Its number is
  // 3: the queued invitation and the refused calls used none up.
  expect(events).toMatchObject([{ event: 'data', data: { number: 3 } }, { event: 'end' }])
})

test("a source of saved answers leads to their table, for members of the applet's organization", async () => {
  const platform = await sharedPlatform()
  // The applet belongs to the harbor organization, and its one source, `crew`, is of the kind
  // `contact`. The returned id is what the action is asked with.
  const [applet] = await platform.control.sql<{ id: string }>(
    `insert into app.definition (name, organization_id, sources) values ('Crew', $1, $2) returning id`,
    [DEMO_ORGANIZATIONS.harbor.id, JSON.stringify([{ alias: 'crew', kind: 'contact' }])],
  )
  // Signs the person in first, so the two calls below differ in nothing but who makes them.
  async function opened(person: { email: string }) {
    const { access_token } = await platform.control.session(person)
    const input = { applet_id: applet?.id, alias: 'crew' }
    const address = `${platform.settings.chat}/actions/applet.source.kind_table/run`
    return told(platform.fetch(address, posting({ input }, { authorization: `Bearer ${access_token}` })))
  }
  expect(await opened(DEMO_PEOPLE.ada)).toMatchObject({ body: { output: { table_id: DEMO_TABLES.crew.id } } })
  // The refusal reads `not_found`, so it does not tell Ben that the applet exists.
  expect(await opened(DEMO_PEOPLE.ben)).toMatchObject({ status: 422, body: { code: 'not_found' } })
})
