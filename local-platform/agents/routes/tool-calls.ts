/*
 * Handles the tool calls that a turn has handed to the page: it lists them, lets one page instance
 * claim or release them, takes their results, and resumes the turn. The state lies in the
 * conversation's `toolCalls`, and `resume` decides whether the turn can go on. Results alone don't
 * continue it; the page is told when nothing is pending and then asks for the resume.
 */
import { listOf } from '@quendal/data/stored-values'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { Hono } from 'hono'
import type { Agents } from '../agents'
import { type AgentEnv, bodyOf, notFound, refuse } from './env'
import { streamOf } from './turns'

const REFUSED = {
  resume_conflict: 'This turn is going on already.',
  outstanding_delegated_calls: 'Other tool calls of this turn have no answer yet.',
  not_resumable: 'There is no turn to go on with.',
}

export function toolCallRoutes(agents: Agents) {
  return new Hono<AgentEnv>()
    .get('/ai/conversations/:id/pending_calls', (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      return conversation ? c.json(conversation.toolCalls.pending) : notFound(c)
    })
    .post('/ai/conversations/:id/tool_calls/claim', async (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      // A lease of 0 switches claiming off: claim and release then answer as if the address didn't
      // exist.
      if (!conversation || agents.lives.toolLease === 0) return notFound(c)
      const body = await bodyOf(c)
      const page = textFieldOf(body, 'instance_id')
      // The claim is made under the id as a string, but call_id goes back as it was sent.
      const claims = listOf(body.call_ids).map((id) => ({
        call_id: id,
        state: conversation.toolCalls.claim(String(id), page, body.takeover === true),
      }))
      // Seconds become milliseconds: a lease of 30 is told as 30000.
      return c.json({ claims, lease_ms: agents.lives.toolLease * 1000 })
    })
    .post('/ai/conversations/:id/tool_calls/release', async (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      if (!conversation || agents.lives.toolLease === 0) return notFound(c)
      const body = await bodyOf(c)
      conversation.toolCalls.release(listOf(body.call_ids), textFieldOf(body, 'instance_id'))
      return c.json({})
    })
    .post('/ai/conversations/:id/tool_results', async (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      if (!conversation) return notFound(c)
      const body = await bodyOf(c)
      const results = listOf(body.results)
      // Read before the answers are taken in, because afterwards nothing may be pending and the id
      // would be lost.
      const requestId = conversation.toolCalls.pending[0]?.user_request_id
      const answers = results.map((result) => conversation.toolCalls.answer(result, textFieldOf(body, 'instance_id')))
      // An empty list of results ends here too, since `every` is true for no elements.
      if (answers.every((answer) => answer === undefined)) return notFound(c)
      // answers[at] belongs to results[at], so neither list may be filtered or sorted before this.
      const elsewhere = results.filter((_, at) => answers[at] === 'claimed_elsewhere')
      return c.json({
        claimed_elsewhere: elsewhere.map((result) => textFieldOf(result, 'call_id')),
        held: false,
        continuation_needed: conversation.toolCalls.pending.length === 0,
        user_request_id: requestId,
      })
    })
    .post('/ai/conversations/:id/resume', (c) => {
      const resumed = agents.conversation(c.req.param('id'), c.var.person)?.resume()
      if (resumed === undefined) return notFound(c)
      // A string is the reason for refusing and picks its sentence from REFUSED; anything else is
      // the run whose lines are streamed.
      return typeof resumed === 'string' ? refuse(c, 409, resumed, REFUSED[resumed]) : streamOf(resumed)
    })
}
