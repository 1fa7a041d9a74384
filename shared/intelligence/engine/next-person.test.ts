import { followPersonOf } from '@quendal/auth/custody/person-change'
import type { SessionCustodyStore } from '@quendal/auth/custody/store'
import { apiOverTransport } from '@quendal/backend'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createInboxClient } from '../queue'
import { engineFor, passTime } from '../testing/service'
import { startWorkflowRun } from '../workflow'
import { hostValues } from './host-values'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'

/** Has the page sign in as these people, one after the other. */
function signIns() {
  // Does nothing until onChange puts the real listener in its place, so followPersonOf has to be
  // called before the first sign-in.
  let tell = (_event: string, _session: unknown) => {}
  const store = {
    onChange(listener: typeof tell) {
      tell = listener
    },
  }
  followPersonOf(store as unknown as SessionCustodyStore)
  return (id: string) => tell('SIGNED_IN', { user: { id } })
}

test('whoever uses the page next finds no run, no value and no waiting line of the one before', async () => {
  const signIn = signIns()
  // The first person must be known before anything is stored, so that the second sign-in is a
  // change.
  signIn('ada')
  const { send, transport } = engineFor({}, { answerLine: 5 })
  const sent = send('One two three', { conversationId: null, newConversationId: 'c' })
  await passTime(1)
  const inbox = createInboxClient({ api: apiOverTransport(transport, ORG), organizationId: ORG })
  await inbox.queue('c', 'Later')
  const host = { transport, context: () => ({ organizationId: ORG }) }
  const start = { initiation: 'user', surfaceKey: 'test', workflowId: 'demo' } as const
  const workflow = await startWorkflowRun(host, start, ORG)
  hostValues().providers.set('k', [{ expiresAt: null, read: () => ({}) }])
  // Shows that there is something to lose; otherwise the empty results below would prove nothing.
  expect([sent.phase(), inbox.local('c').length, workflow.getState().phase]).toEqual(['running', 1, 'running'])

  signIn('ben')
  // The send has to finish by itself after the change, with its text gone.
  await passTime(60, () => sent.told.outcome !== undefined)
  expect([sent.told.outcome, sent.text(), inbox.local('c'), workflow.getState().phase]).toEqual([
    { conversationId: 'c' },
    '',
    [],
    'failed',
  ])
  expect(hostValues().providers.size).toBe(0)
})
