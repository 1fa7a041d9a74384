/*
 * Runs a named action for the person, and replays an action's output as a two-line NDJSON stream
 * when its operation is rejoined. Both routes lean on `actions`, which finds the output again by
 * operation id and person.
 */
import { Hono } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import type { Agents } from '../agents'
import { type AgentEnv, bodyOf } from './env'

export function actionRoutes({ actions }: Agents) {
  return new Hono<AgentEnv>()
    .post('/actions/:name/run', async (c) => {
      const { input } = await bodyOf(c)
      const key = c.req.header('x-idempotency-key')
      const { status, body } = await actions.run({ person: c.var.person, name: c.req.param('name'), input, key })
      return c.json(body, status as ContentfulStatusCode)
    })
    .post('/runtime/operations/:id/rejoin', async (c, next) => {
      const output = actions.outputOf(c.req.param('id'), c.var.person)
      // Runs and workflows are rejoined at this same path, so an id without output goes on to the
      // next handler.
      if (!output) return next()
      const lines = [
        { event: 'data', data: output },
        { event: 'end', data: { reason: 'complete' } },
      ]
      return new Response(lines.map((line) => `${JSON.stringify(line)}\n`).join(''), {
        headers: { 'content-type': 'application/x-ndjson' },
      })
    })
}
