/*
 * Reports how runs and workflows stand, and lets a page join their events again after it has lost
 * the stream. Both kinds are put into one operation shape, and an id is tried as a workflow before
 * it is tried as a run. Rejoining replays the kept log from its first line and then follows it
 * live. The execution stream sends events through `eventStreamOf` instead.
 */
import { Hono } from 'hono'
import type { Agents } from '../agents'
import { eventStreamOf } from '../events'
import type { Run, RunLine } from '../run'
import { recordOf, type WorkflowRun } from '../workflow'
import { type AgentEnv, bodyOf, notFound, numberOrNull, refuse } from './env'
import { streamOf } from './turns'

/**
 * waiting_input is missing here on purpose of the protocol: the run's stream has ended, but the
 * turn can still go on.
 */
const TERMINAL = ['completed', 'failed', 'cancelled']

const operationOf = ({ facts: { requestId }, status, operationId, lastSeq, error }: Run) => ({
  request_id: requestId,
  root_request_id: requestId,
  status,
  is_terminal: TERMINAL.includes(status),
  waiting_input: status === 'waiting_input',
  execution_id: operationId,
  last_event_seq: lastSeq,
  error: error === null ? null : { message: error },
})

/**
 * A workflow has one id for request and execution, and any status but running counts as terminal.
 */
const operationOfWorkflow = ({ id, status, log, error }: WorkflowRun) => ({
  request_id: id,
  root_request_id: id,
  status,
  is_terminal: status !== 'running',
  waiting_input: false,
  execution_id: id,
  last_event_seq: log.entries.length,
  error: error === null ? null : { message: error },
})

/** A workflow's events in the envelopes of a run's stream. */
function workflowStreamOf(run: WorkflowRun): Response {
  const { id, log } = run
  const encoder = new TextEncoder()
  const lineOf = (line: object) => `${JSON.stringify({ ...line, stream_id: `workflow-${id}` })}\n`
  // No start is given, so the log replays from its first entry. Each event carries its own seq
  // twice, as wf_seq and as stream_seq.
  const lines = log.stream((event) => {
    const data = { type: 'workflow_event', wf_seq: event.seq, event: recordOf(event) }
    return lineOf({ event: 'data', data, stream_seq: event.seq })
  })
  // flush runs after the log's stream has closed, so the end line comes last and reads the status
  // of that moment, not the one at the time of the request.
  const end = new TransformStream<Uint8Array, Uint8Array>({
    flush(controller) {
      const data = { reason: 'complete', run_status: run.status }
      controller.enqueue(encoder.encode(lineOf({ event: 'end', data })))
    },
  })
  const headers = { 'content-type': 'application/x-ndjson', 'x-request-id': id }
  return new Response(lines.pipeThrough(end), { headers })
}

export function operationRoutes(agents: Agents) {
  return new Hono<AgentEnv>()
    .get('/runtime/operations/by-link/:kind/:id', (c) => {
      const { kind, id } = c.req.param()
      const workflow = kind === 'workflow' ? agents.workflow(id, c.var.person) : undefined
      if (workflow) return c.json({ operations: [operationOfWorkflow(workflow)], rejoin_accepts: ['workflow_event'] })
      const conversation = kind === 'conversation' ? agents.conversation(id, c.var.person) : undefined
      if (!conversation) return notFound(c)
      // toReversed copies, so the conversation keeps its order. Without a limit, null must become
      // undefined: slice(0, null) would give nothing, slice(0, undefined) gives all. With runs a,
      // b, c and a limit of 2 the page gets c, b.
      const newest = conversation.runs.toReversed().slice(0, numberOrNull(c.req.query('limit')) ?? undefined)
      return c.json({ operations: newest.map(operationOf), rejoin_accepts: ['recovery_rewind'] })
    })
    .get('/runtime/operations/:id', (c) => {
      const found = agents.run(c.req.param('id'), c.var.person)
      return found ? c.json({ operations: [operationOf(found)] }) : notFound(c)
    })
    .post('/runtime/operations/:id/rejoin', async (c) => {
      const { id } = c.req.param()
      const workflow = agents.workflow(id, c.var.person)
      const found = agents.run(id, c.var.person)
      if (!workflow && !found) return notFound(c)
      await bodyOf(c)
      if (workflow) return workflowStreamOf(workflow)
      // After the check above this can't happen; it tells TypeScript that `found` is set.
      if (!found) return notFound(c)
      const { endedAt } = found
      // endedAnswer is in seconds. At 30, a run that ended 29 seconds ago is still replayed, and
      // one that ended 30 seconds ago gets the 409.
      if (endedAt === null || Date.now() - endedAt < agents.lives.endedAnswer * 1000) return streamOf(found)
      const gone = { run_id: id, reason: 'ended', is_terminal: true }
      return refuse(c, 409, 'live_stream_unavailable', 'This answer has ended, and is saved.', gone)
    })
    .get('/runtime/executions/:id/events/stream', (c) => {
      const { id } = c.req.param()
      const workflow = agents.workflow(id, c.var.person)
      if (workflow) {
        // A function, so the status is read when it is called and not now.
        const endData = () => ({ status: workflow.status })
        return eventStreamOf(workflow.log, c.req.raw, 'execution_event', { dataOf: recordOf, endData })
      }
      // `operationOf` gives a run's operationId as execution_id, which differs from its request
      // id, hence a lookup of its own.
      const run = agents.execution(id, c.var.person)
      if (!run) return notFound(c)
      // Text lines have `e` and `t` but no `event`, so they pass as 'chunk'. The words themselves
      // are left out.
      const dataOf = ({ event = 'chunk' }: RunLine) => ({ event })
      return eventStreamOf(run.log, c.req.raw, 'execution_event', { dataOf, endData: () => ({ status: run.status }) })
    })
}
