/*
 * Runs the inbox client against the test engine's service while an answer is under way, so that
 * lines have something to wait for. Faults cut off chosen requests, and the tests then check that
 * a line is neither doubled nor lost. The clock is faked, so work that waits between its tries
 * goes through `until`, which moves time along.
 */
import { apiOverTransport } from '@quendal/backend'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { engineFor, passTime } from '../testing/service'
import { createInboxClient } from '.'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'
const INBOX = '/ai/conversations'
/**
 * 'after' loses the answer to a request that the service has carried out; 'before' keeps the
 * request from taking effect.
 */
const CUT_AFTER = { kind: 'cut', when: 'after' } as const
const CUT_BEFORE = { kind: 'cut', when: 'before' } as const

/**
 * The run is handed back without being awaited, since it should still be going when lines are
 * queued. `waiting` asks the service, whereas `inbox.local` shows what this page holds.
 */
async function answering(lives = {}) {
  const service = engineFor({}, { answerLine: 10, ...lives })
  const run = service.send('One two three four', { conversationId: null, newConversationId: 'c' })
  await passTime(1)
  const inbox = createInboxClient({ api: apiOverTransport(service.transport, ORG), organizationId: ORG })
  const waiting = async () => (await inbox.waiting('c')).map(({ content }) => content.text)
  return { ...service, run, inbox, waiting }
}

/**
 * Listening for both ends also keeps a rejection from counting as unhandled while the clock moves.
 * The caller still gets the result or the failure from `work`.
 */
async function until<Answer>(work: Promise<Answer>): Promise<Answer> {
  let isDone = false
  const done = () => {
    isDone = true
  }
  work.then(done, done)
  await passTime(100, () => isDone)
  return work
}

test('a line waits, can be changed and taken back', async () => {
  const { inbox, waiting } = await answering()
  const heard = vi.fn()
  inbox.subscribe(heard)
  const posted = await inbox.queue('c', 'Later')
  if (!posted.ok) throw new Error('not posted')
  // A line that was taken keeps the state 'sending' and merely gains its id.
  expect(inbox.local('c')).toMatchObject([{ text: 'Later', state: 'sending', injectionId: posted.injectionId }])
  expect(await inbox.edit('c', posted.injectionId, 'Much later')).toBe(true)
  expect(await waiting()).toEqual(['Much later'])
  expect(await inbox.withdraw('c', posted.injectionId)).toBe('withdrawn')
  // Long enough for the 10 second timer that removes a taken line from the local ones.
  await passTime(10)
  expect([await waiting(), inbox.local('c'), inbox.left().has(posted.injectionId)]).toEqual([[], [], true])
  expect(heard).toHaveBeenCalled()
})

test('a line whose answer is lost waits once', async () => {
  const { inbox, waiting, traffic } = await answering()
  // The line arrived, so the client finds it in the inbox after its first wait and reports
  // success.
  traffic.addFault({ path: INBOX, method: 'POST', answer: CUT_AFTER })
  expect(await until(inbox.queue('c', 'Only once'))).toMatchObject({ ok: true })
  traffic.addFault({ path: INBOX, method: 'POST', answer: CUT_AFTER })
  // Four cuts use up all look-ups, after waits of 1, 2, 4 and 8 seconds. The line then counts as
  // failed although the service has it.
  traffic.addFault({ path: INBOX, method: 'GET', answer: CUT_BEFORE, times: 4 })
  expect(await until(inbox.queue('c', 'Not twice'))).toEqual({ ok: false })
  const failed = inbox.local('c').find(({ state }) => state === 'failed')
  // The first retry can't read the inbox and so must not send. The second finds the line there and
  // takes it over without posting it again.
  traffic.addFault({ path: INBOX, method: 'GET', answer: CUT_BEFORE })
  expect(await inbox.retry(failed?.localId ?? '')).toEqual({ ok: false })
  expect(await inbox.retry(failed?.localId ?? '')).toMatchObject({ ok: true })
  expect(await waiting()).toEqual(['Only once', 'Not twice'])
})

test('a withdrawal without an answer is repeated before the words go another way', async () => {
  const { inbox, waiting, traffic } = await answering()
  await inbox.queue('c', 'One')
  await inbox.queue('c', 'Two')
  const lines = await inbox.waiting('c')
  // The first line is out but the client can't know, so it asks again. Both texts must still
  // arrive together in one call.
  traffic.addFault({ path: INBOX, method: 'DELETE', answer: CUT_AFTER })
  const compose = vi.fn()
  await until(inbox.returnQueued('c', lines, compose))
  expect([compose.mock.calls, await waiting()]).toEqual([[[['One', 'Two']]], []])
})

test('what was taken out is handed over whatever happens', async () => {
  const { inbox, waiting, traffic } = await answering()
  await inbox.queue('c', 'One')
  await inbox.queue('c', 'Two')
  // Skipping one request lets the first line out; each try for the second then fails.
  traffic.addFault({ path: INBOX, method: 'DELETE', skip: 1, answer: CUT_BEFORE, times: 'always' })
  const compose = vi.fn()
  // The call rejects, yet the text that was already taken out reaches `compose`.
  await expect(until(inbox.returnQueued('c', await inbox.waiting('c'), compose))).rejects.toThrow()
  expect([compose.mock.calls, await waiting()]).toEqual([[[['One']]], ['Two']])
  // Whether this line was out stayed unknown, so its words were kept as a failed line. The retry
  // finds it in the inbox, which is why it waits there once and not twice.
  const kept = inbox.local('c').find(({ state }) => state === 'failed')
  expect(kept?.text).toBe('Two')
  await inbox.retry(kept?.localId ?? '')
  expect(await waiting()).toEqual(['Two'])
})

test('a stranded line that cannot be sent waits again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { inbox, waiting } = await answering()
  await inbox.steer('c', 'Now')
  const lines = await inbox.waiting('c')
  const fails = () => Promise.reject(new Error('No network'))
  // The line was taken out before sending failed, so its text is posted again.
  expect([await inbox.deliverStranded('c', lines, fails), await waiting()]).toEqual([null, ['Now']])
  const send = vi.fn()
  // The lines are read afresh because the reposted one has a new id; the old id counts as having
  // left and would be passed over.
  expect([await inbox.deliverStranded('c', await inbox.waiting('c'), send), await waiting()]).toEqual(['Now', []])
  expect(send).toHaveBeenCalledWith('Now')
  const onGone = vi.fn()
  // A 404 means "withdrawn" only after a lost answer. On a first try it is thrown, as for this
  // unknown id.
  const gone = [{ ...lines[0], id: 'x' }] as typeof lines
  await expect(inbox.deliverStranded('c', gone, send, onGone)).rejects.toMatchObject({ status: 404 })
})
