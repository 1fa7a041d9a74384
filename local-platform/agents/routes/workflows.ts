/*
 * Starts workflows, by their own id or by a job's key, and lets a page follow them. Starting
 * answers at once with the run's id, while the events gather in the run's log. From there they can
 * be read in pages or as a stream. Lookups go by id and person, so another person's run gets a
 * 404.
 */
import { Hono } from 'hono'
import type { Agents } from '../agents'
import { eventStreamOf } from '../events'
import { recordOf } from '../workflow'
import { type AgentEnv, bodyOf, notFound, numberOrNull } from './env'

const PAGE = 200

export function workflowRoutes(agents: Agents) {
  return new Hono<AgentEnv>()
    .post('/workflows/:id/runs', async (c) => {
      const run = agents.startWorkflow(c.var.person, c.req.param('id'), (await bodyOf(c)).inputs)
      // The stream names the run and ends; it carries none of the workflow's events.
      const lines = [{ event: 'data', data: { type: 'workflow_run', run_id: run.id } }, { event: 'end' }]
      const headers = { 'content-type': 'application/x-ndjson', 'x-request-id': run.id }
      return new Response(lines.map((line) => `${JSON.stringify(line)}\n`).join(''), { headers })
    })
    .post('/mandates/:key/runs', async (c) => {
      const run = agents.startWorkflow(c.var.person, c.req.param('key'), (await bodyOf(c)).inputs)
      return c.json({ run_id: run.id, mode: 'started' })
    })
    .get('/runs/:id', (c) => {
      const run = agents.workflow(c.req.param('id'), c.var.person)
      if (!run) return notFound(c)
      const { id, status, answer, error } = run
      return c.json({ id, status, answer, error })
    })
    .get('/runs/:id/events', (c) => {
      const run = agents.workflow(c.req.param('id'), c.var.person)
      if (!run) return notFound(c)
      // after_seq serves as the number of entries to skip, and a missing or malformed one means
      // from the start.
      const after = numberOrNull(c.req.query('after_seq')) ?? 0
      const limit = numberOrNull(c.req.query('limit')) ?? PAGE
      const { entries } = run.log
      // With 450 entries, after_seq 200 and limit 200, the page gets the 201st to the 400th, and
      // has_more is true because 450 > 400.
      return c.json({ events: entries.slice(after, after + limit), has_more: entries.length > after + limit })
    })
    .get('/runs/:id/events/stream', (c) => {
      const run = agents.workflow(c.req.param('id'), c.var.person)
      if (!run) return notFound(c)
      // Read when called, so the status needn't be the one from the time of the request.
      const endData = () => ({ status: run.status })
      return eventStreamOf(run.log, c.req.raw, 'workflow_event', { dataOf: recordOf, endData })
    })
    .post('/runs/:id/cancel', (c) => {
      const run = agents.workflow(c.req.param('id'), c.var.person)
      if (!run) return notFound(c)
      run.cancel()
      // The status is read after the cancel, so the answer shows its effect.
      return c.json({ id: run.id, status: run.status })
    })
}
