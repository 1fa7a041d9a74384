import { Hono } from 'hono'
import type { Agents } from '../agents'
import { type AgentEnv, bodyOf, notFound } from './env'
import { streamOf } from './turns'

export function mandateRoutes(agents: Agents) {
  return new Hono<AgentEnv>()
    .get('/mandates/:key/resolution', (c) =>
      c.json({ agent_id: 'demo', contract: { required_output_keys: [] }, output_warnings: [] }),
    )
    .get('/mandates/runs/:request/result', (c) =>
      agents.run(c.req.param('request'), c.var.person)
        ? c.json({ save_state: 'not_saved', save_reason: 'The demonstration saves no results.' })
        : notFound(c),
    )
    .post('/mandates/runs/:request/answer', async (c) => {
      const { person } = c.var
      const waiting = agents.run(c.req.param('request'), person)
      const conversation = waiting && agents.conversation(waiting.facts.conversationId, person)
      if (waiting?.status !== 'waiting_input' || !conversation) return notFound(c)
      waiting.status = 'completed'
      const { values } = await bodyOf(c)
      const said = Object.entries(Object(values)).map(([name, value]) => `- ${name}: ${value}`)
      const message = ['You answered:', '', ...said].join('\n')
      return streamOf(conversation.startTurn(c.req.header('x-request-id') || crypto.randomUUID(), message))
    })
}
