/*
 * Takes a person's message and answers with the lines of a run as NDJSON. Four routes meet in
 * `takeTurn`, which checks the request id, then the conversation, then whether a run is open,
 * before it starts one. The run lives in `agents`, apart from the response, so a repeated request
 * gets the same stream, and cancel and retry reach it by id. Other routes read a conversation back
 * or withdraw a cancelled turn.
 */
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { Hono } from 'hono'
import type { Agents } from '../agents'
import { contextReceiptOf } from '../context-receipt'
import type { Run } from '../run'
import { type AgentContext, type AgentEnv, bodyOf, notFound, numberOrNull, refuse } from './env'

const NDJSON = 'application/x-ndjson'

const lineOf = (line: unknown) => `${JSON.stringify(line)}\n`

/** The run's lines from the first, also for whoever comes back. */
export function streamOf({ log, facts: { requestId, conversationId } }: Run): Response {
  const headers = { 'content-type': NDJSON, 'x-request-id': requestId, 'x-conversation-id': conversationId }
  // The log hands out its lines from the first and closes when the run ends, so a finished run is
  // replayed in full.
  return new Response(log.stream(lineOf), { headers })
}

/** The words of a message that may also hold files. */
function wordsOf(input: unknown): string {
  if (!Array.isArray(input)) return typeof input === 'string' ? input : ''
  // The parts [{ text: 'One' }, { text: 'two' }] become two lines of words.
  return input.map((part) => textFieldOf(part, 'text')).join('\n')
}

/** What the person says: a manual run has it among its messages. */
function messageOf({ user_input: input, messages }: Readonly<Record<string, unknown>>): string {
  // The messages count only when user_input is missing altogether; a null there gives an empty
  // text. Of several user messages the last one is taken.
  if (input !== undefined || !Array.isArray(messages)) return wordsOf(input)
  return wordsOf(
    fieldOf(
      messages.findLast((message) => fieldOf(message, 'role') === 'user'),
      'content',
    ),
  )
}

/** A run that was cancelled before it came has no turn. */
function neverRun(requestId: string, conversationId: string): Response {
  // Both lines are ready at once, numbered 1 and 2, so this needs no run and no log.
  const lines = [
    { event: 'info', data: { code: 'request_cancelled', metadata: { before_run: true } } },
    { event: 'end', data: { reason: 'cancelled' } },
  ].map((line, at) => lineOf({ ...line, stream_id: `stream-${requestId}`, stream_seq: at + 1 }))
  const headers = { 'content-type': NDJSON, 'x-request-id': requestId, 'x-conversation-id': conversationId }
  return new Response(lines.join(''), { headers })
}

export function turnRoutes(agents: Agents) {
  // savedId is set for a conversation that must exist already, and an empty jobKey means a turn
  // without a job.
  async function takeTurn(c: AgentContext, savedId?: string, jobKey = ''): Promise<Response> {
    const { person } = c.var
    const body = await bodyOf(c)
    // A dry run leaves before anything is looked up or created.
    if (body.dry_run === true) return c.json({ accepted: true, door: c.req.path })
    const requestId = c.req.header('x-request-id') || crypto.randomUUID()
    // The same request again is the same turn.
    const known = agents.run(requestId, person)
    if (known) return streamOf(known)
    // The id is in use, though this person has no run under it.
    if (agents.isTaken(requestId)) return notFound(c)

    const id = savedId ?? (textFieldOf(body, 'conversation_id') || crypto.randomUUID())
    // A missing `store` means yes. Any value but true gives a conversation that the `/cx` route
    // below treats as missing.
    const isKept = body.store === undefined || body.store === true
    const conversation = savedId ? agents.conversation(id, person) : agents.openConversation(id, person, isKept)
    if (!conversation) return notFound(c)
    // Checked before startTurn, so a cancel that overtook its message leaves no turn behind.
    if (agents.wasCancelledAhead(requestId, person)) return neverRun(requestId, id)
    // A repeat of the running request was served above, so this meets only a different message.
    if (conversation.openRun) {
      return refuse(c, 409, 'run_in_flight', 'This conversation is still answering another message.')
    }
    if (agents.jobs.find(jobKey)) {
      // Leaves the conversation a way to answer by this job from the spoken words alone, with an
      // empty list when the job has no answer.
      conversation.answerTo = (said) => agents.jobs.answerOf(jobKey, { user_input: said }) ?? []
    }
    // A retry passes null for the message, which sets it apart from a message with empty words.
    const run = conversation.startTurn(
      requestId,
      body.retry === true ? null : messageOf(body),
      agents.jobs.answerOf(jobKey, body),
    )
    // `mandateRoutes` finds the run again through this note.
    if (jobKey) agents.jobs.note(jobKey, person, run, body)
    const receipt = contextReceiptOf(body)
    // Sent before anybody reads, but the log keeps it, so the stream opened next still delivers
    // it.
    if (receipt) run.send(receipt)
    return streamOf(run)
  }

  return new Hono<AgentEnv>()
    .post('/ai/agents/:id', (c) => takeTurn(c))
    .post('/ai/mandates/:key', (c) => takeTurn(c, undefined, c.req.param('key')))
    .post('/ai/manual', (c) => takeTurn(c))
    .post('/ai/conversations/:id', (c) => takeTurn(c, c.req.param('id')))
    .post('/ai/cancel/:request', (c) => {
      const { request } = c.req.param()
      const found = agents.run(request, c.var.person)
      if (found) found.cancel(numberOrNull(c.req.query('seen_seq')))
      else agents.cancelAhead(request, c.var.person)
      // Cancelling does nothing to a run that has ended, so a completed one is still reported as
      // completed.
      return c.json({ request_id: request, status: found?.status ?? 'cancelled' })
    })
    .post('/ai/retry-now/:request', (c) => {
      const found = agents.run(c.req.param('request'), c.var.person)
      if (!found) return notFound(c)
      // Cuts short the pause that the script is in; later pauses keep their length.
      found.goOn()
      return c.json({ request_id: found.facts.requestId })
    })
    .post('/ai/latency/client-report', (c) => c.json({}))
    .get('/schema/bundle/llm-params', (c) => c.json({ properties: { conversation_instructions: {}, agent_mode: {} } }))
    .get('/cx/conversations/:id', (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      if (!conversation?.isKept) return notFound(c)
      const { id, openRun } = conversation
      // Without a number the page gets the turns without a limit.
      const turns = numberOrNull(c.req.query('turns')) ?? Number.POSITIVE_INFINITY
      const said = conversation.messagesOf(turns, c.req.query('before'))
      return c.json({ id, ...said, open_request_id: openRun?.facts.requestId ?? null })
    })
    .post('/cx/conversations/:id/turns/:request/withdraw', (c) => {
      const { id, request } = c.req.param()
      const conversation = agents.conversation(id, c.var.person)
      const run = conversation?.runs.find(({ facts }) => facts.requestId === request)
      if (!conversation || !run) return notFound(c)
      if (run.isLive) return refuse(c, 409, 'turn_not_stopped', 'Stop this answer first.')
      // Completed, failed and waiting runs are refused alike; only a cancelled turn can be
      // withdrawn.
      if (run.status !== 'cancelled') return refuse(c, 409, 'turn_finished', 'This answer was finished before.')
      const withdrawn = { withdrawn_message_ids: conversation.withdraw(request) }
      return c.json({ points_charged: 0, charge_note: null, charge_error_id: null, ...withdrawn })
    })
}
