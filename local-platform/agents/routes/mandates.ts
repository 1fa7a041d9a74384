/*
 * Describes jobs by key, creates new ones, lists a person's runs of them, and takes the answers to
 * questions that a run has asked. An answer starts a second run in the same conversation, and the
 * job's record points to it through `continuedBy`. Status and result are then read from that
 * second run, although the page goes on asking with the first request id. The turn that starts a
 * job is taken elsewhere, in `turnRoutes`.
 */
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { Hono } from 'hono'
import type { Agents } from '../agents'
import { envelopeOf, questionOf, replyToAnswer } from '../jobs'
import { type AgentContext, type AgentEnv, bodyOf, notFound, refuse } from './env'
import { streamOf } from './turns'

const noJob = (c: AgentContext) => refuse(c, 404, 'mandate_not_found', `mandate '${c.req.param('key')}': not found`)

export function mandateRoutes(agents: Agents) {
  /** What a run has come to, also after its question was answered. */
  function resultOf(requestId: string, person: string) {
    const job = agents.jobs.runOf(requestId, person)
    // The continuing run wins. Otherwise a job whose question was answered would show the first
    // run, whose text ends at the question.
    const run = job?.continuedBy ?? agents.run(requestId, person)
    if (!run) return undefined
    const { status, error, facts } = run
    const messages = agents.conversation(facts.conversationId, person)?.messages ?? []
    // A conversation can hold several turns, so the messages are narrowed to the assistant's own
    // for the run that was picked. An error of the run takes the place of this text in the result.
    const said = messages.filter((one) => one.role === 'assistant' && one.request_id === facts.requestId)
    return {
      organization_id: job?.organizationId ?? null,
      status,
      text: error ?? said.map(({ text }) => text).join('\n\n'),
      envelope: envelopeOf(run),
      needs_input: status === 'waiting_input' ? { inputs: questionOf(run) } : null,
    }
  }

  return new Hono<AgentEnv>()
    .get('/mandates/:key/resolution', (c) =>
      c.json({ agent_id: 'demo', contract: { required_output_keys: [] }, output_warnings: [] }),
    )
    .get('/mandates/:key/describe', (c) => {
      const key = c.req.param('key')
      const job = agents.jobs.find(key)
      if (!job) return noJob(c)
      // The default of null keeps output_kind in the answer, since JSON drops a field that is
      // undefined.
      const { label, goal, outputKind = null, inputs } = job
      return c.json({ mandate_key: key, label, goal, output_kind: outputKind, inputs, holder: { type: 'agent' } })
    })
    .get('/mandates/:key/runs', (c) => {
      // Each entry keeps the first run's request id but shows the status of the run that continued
      // it, if there is one.
      const runs = agents.jobs.runsOf(c.req.param('key'), c.var.person, c.req.query('applet_id'))
      return c.json({
        runs: runs.map(({ run, key, startedAt, userInput, continuedBy = run }) => ({
          request_id: run.facts.requestId,
          conversation_id: run.facts.conversationId,
          mandate_key: key,
          started_at: startedAt,
          status: continuedBy.status,
          user_input: userInput,
        })),
      })
    })
    .post('/mandates/soft', async (c) => {
      const body = await bodyOf(c)
      const [key, label, goal, outputKind] = ['mandate_key', 'label', 'goal', 'output_kind'].map((name) =>
        textFieldOf(body, name),
      ) as [string, string, string, string]
      if (!key || !goal) return refuse(c, 422, 'invalid_request', 'A job needs a key and a goal.')
      const inputs = Array.isArray(body.draft_inputs) ? body.draft_inputs : []
      // The label falls back to the key, and an empty outputKind is left out altogether. `create`
      // tells by its result whether the key was new.
      const isNew = agents.jobs.create(key, { label: label || key, goal, inputs, ...(outputKind && { outputKind }) })
      return isNew ? c.json({ mandate_key: key }) : refuse(c, 409, 'already_exists', 'There is such a job already.')
    })
    .get('/mandates/runs/:request/result', (c) => {
      const result = resultOf(c.req.param('request'), c.var.person)
      if (!result) return notFound(c)
      return c.json({ ...result, save_state: 'not_saved', save_reason: 'The demonstration saves no results.' })
    })
    .post('/mandates/runs/:request/answer', async (c) => {
      const { person } = c.var
      const waiting = agents.run(c.req.param('request'), person)
      const conversation = waiting && agents.conversation(waiting.facts.conversationId, person)
      // A run that is unknown, belongs to another person or isn't waiting gets the same 404.
      if (waiting?.status !== 'waiting_input' || !conversation) return notFound(c)
      // This comes before the body is awaited, so a second answer sent meanwhile finds no waiting
      // run and can't start another turn.
      waiting.status = 'completed'
      const { values } = await bodyOf(c)
      const given = isRecord(values) ? values : {}
      // With { city: 'Rome' } the message reads 'You answered:', an empty line, then '- city:
      // Rome'.
      const said = Object.entries(given).map(([name, value]) => `- ${name}: ${value}`)
      const message = ['You answered:', '', ...said].join('\n')
      const reply = replyToAnswer(waiting, given)
      const run = conversation.startTurn(c.req.header('x-request-id') || crypto.randomUUID(), message, reply)
      const job = agents.jobs.runOf(waiting.facts.requestId, person)
      // From here on `resultOf` and the list of runs follow the new run. A run without a job has
      // nothing to update.
      if (job) job.continuedBy = run
      return streamOf(run)
    })
}
