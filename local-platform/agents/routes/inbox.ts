/*
 * Lets a person queue messages for the agent in a conversation's inbox, and list, reword or remove
 * them. A message starts as pending, and rewording and removal go through `onWaiting`, which
 * refuses once that status has changed. The conversation is looked up by id and person, so
 * somebody else's inbox looks like a missing one.
 */
import { textFieldOf } from '@quendal/kit/unknown-value'
import { Hono } from 'hono'
import type { Agents } from '../agents'
import type { InboxItem } from '../conversation'
import { type AgentContext, type AgentEnv, bodyOf, notFound, refuse } from './env'

const ITEM = '/ai/conversations/:id/inbox/:item'

export function inboxRoutes(agents: Agents) {
  /** Does the work on a line that is still waiting. */
  async function onWaiting(c: AgentContext, work: (item: InboxItem) => Promise<void> | void): Promise<Response> {
    const conversation = agents.conversation(c.req.param('id') ?? '', c.var.person)
    // The `:item` of the path is the injection_id that the POST route handed out.
    const item = conversation?.inbox.find((one) => one.injection_id === c.req.param('item'))
    if (!conversation || !item) return notFound(c)
    if (item.status !== 'pending') return refuse(c, 409, 'already_delivered', 'The agent has this message already.')
    await work(item)
    return c.json({ injection_id: item.injection_id })
  }

  return new Hono<AgentEnv>()
    .get('/ai/conversations/:id/inbox', (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      return conversation ? c.json(conversation.inbox) : notFound(c)
    })
    .post('/ai/conversations/:id/inbox', async (c) => {
      const conversation = agents.conversation(c.req.param('id'), c.var.person)
      if (!conversation) return notFound(c)
      const body = await bodyOf(c)
      const text = textFieldOf(body, 'text')
      // Spaces alone count as no words, but the text is stored untrimmed.
      if (text.trim() === '') return refuse(c, 422, 'invalid_request', 'A message needs words.')
      const item: InboxItem = {
        injection_id: crypto.randomUUID(),
        kind: textFieldOf(body, 'kind') || 'user_message',
        text,
        status: 'pending',
        source: 'user',
        delivery: body.delivery === 'turn_end' ? 'turn_end' : 'next_boundary',
        is_visible_to_user: true,
        queued_at: new Date().toISOString(),
        metadata: null,
      }
      conversation.inbox.push(item)
      // run_active tells the page whether a run is open in the conversation at this moment.
      return c.json({ injection_id: item.injection_id, run_active: conversation.openRun !== undefined })
    })
    .patch(ITEM, (c) =>
      onWaiting(c, async (item) => {
        // An empty or missing text leaves the old words in place. The item is changed where it
        // lies, so its id and its place in the queue stay.
        item.text = textFieldOf(await bodyOf(c), 'text') || item.text
      }),
    )
    .delete(ITEM, (c) =>
      onWaiting(c, (item) => {
        const conversation = agents.conversation(c.req.param('id'), c.var.person)
        // Compares by identity, so exactly the item that `onWaiting` found goes.
        if (conversation) conversation.inbox = conversation.inbox.filter((one) => one !== item)
      }),
    )
}
