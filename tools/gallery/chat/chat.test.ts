/*
 * Runs whole chats against an agent service in the same process and on a fake clock, mainly to
 * check that a person's words end up once, with the service or in the field. Windows from one
 * `chatFor` share service, storage and window registry, so closing one and calling `open` acts as
 * a reload. Tests put faults into the traffic, move the clock with `seconds`, and compare
 * snapshots with what the service holds.
 */
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openWindow, PERSON, TestWindows } from './testing/open-window'
// Loaded ahead, since time flies while a test waits for them.
import '@quendal/intelligence/outcome/read-outcome'
import '@quendal/intelligence/start'

// The clock is faked before any window opens, because a chat refreshes from its constructor on and
// may set timers then.
beforeEach(() => {
  vi.useFakeTimers()
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * The async variant lets promises settle between timers, which the chat's chains of awaited calls
 * need. `seconds(2)` moves the clock by 2000 ms.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

/**
 * `lives` is spread last and so overrides the short `answerLine`. Tests that act in the middle of
 * an answer pass a larger one.
 */
async function chatFor(lives = {}) {
  const service = agentsInProcess({ answerLine: 0.01, ...lives })
  const storage = new Map<string, string>()
  const windows = new TestWindows()
  const open = () => openWindow(service, storage, { windows })
  const window = open()
  await seconds(1)
  const say = (text: string, { chat } = window) => {
    chat.write(text)
    return chat.send()
  }
  // Asks the service and not a window, so a message that was sent twice shows up twice.
  const said = () =>
    (service.agents.conversation('c', PERSON)?.messages ?? [])
      .filter(({ role }) => role === 'user')
      .map(({ text }) => text)
  return { ...service, window, open, say, said }
}

const HANG_BEFORE = { kind: 'hang', when: 'before' } as const

test.each(['/cx/conversations', '/ai/cancel'])(
  'a turn that is stopped comes back, although the window closes before %s has answered',
  async (path) => {
    const { window, open, say, said, traffic } = await chatFor({ answerLine: 10 })
    void say('Hello')
    await seconds(2)
    // Added only now, so that it catches requests from the Stop onwards and not those of the first
    // send.
    traffic.addFault({ path, method: 'POST', answer: HANG_BEFORE })
    // Not awaited, since it can't finish while its request hangs.
    void window.chat.stop()
    await seconds(1)
    window.close()
    const next = open()
    await seconds(1)
    traffic.release('go-on')
    await seconds(20)
    expect([next.chat.getSnapshot().draft, said()]).toEqual(['Hello', []])
    next.close()
  },
)

test('a line that arrives behind a reload stands there once', async () => {
  const { window, open, say, said, traffic } = await chatFor({ answerLine: 1 })
  void say('One two three four')
  await seconds(2)
  traffic.addFault({ path: '/ai/conversations', method: 'POST', answer: HANG_BEFORE })
  void say('Later')
  await seconds(1)
  window.close()
  const next = open()
  await seconds(10)
  // The new window knows `Later` only from the shared storage. Its post may still arrive, so it
  // must not return to the field, where it could be sent a second time.
  expect(next.chat.getSnapshot()).toMatchObject({ draft: '', unconfirmed: ['Later'] })
  traffic.release('go-on')
  await seconds(40)
  expect([next.chat.getSnapshot().draft, said()]).toEqual(['', ['One two three four', 'Later']])
  next.close()
})

test('two windows that take the same line back have it once', async () => {
  const { window, open, say } = await chatFor({ answerLine: 5 })
  const other = open()
  void say('One two three four')
  await seconds(2)
  await say('Later')
  await seconds(6)
  const { waiting } = other.chat.getSnapshot()
  // Both windows get the same list in the same tick. They share the stored words, so each draft
  // must read `Later` once.
  await Promise.all([other.chat.takeBack(waiting), window.chat.takeBack(waiting)])
  await seconds(1)
  expect([window, other].map(({ chat }) => chat.getSnapshot().draft)).toEqual(['Later', 'Later'])
  window.close()
  other.close()
})

test("an agent's question outlives a reload, also when the answer's stream is gone, and is answered once", async () => {
  const { window, open, say, said } = await chatFor({ endedAnswer: 5 })
  // The two run side by side because the send may need time to pass, and only `seconds` makes it
  // pass.
  await Promise.all([say('question'), seconds(5)])
  const question = { message: 'Which city is it about?', inputs: [{ name: 'city', label: 'Which city?' }] }
  expect(window.chat.getSnapshot().asked).toMatchObject(question)
  window.close()
  await seconds(60)
  const next = open()
  await seconds(1)
  expect(next.chat.getSnapshot().asked).toMatchObject(question)
  // The first call marks the question as being sent before it awaits anything, so the second
  // returns at once.
  await Promise.all([next.chat.answer({ city: 'Oslo' }), next.chat.answer({ city: 'Oslo' }), seconds(5)])
  expect(next.chat.getSnapshot()).toMatchObject({ asked: null, notice: null })
  expect(said()).toEqual(['question', expect.stringContaining('Oslo')])
  next.close()
})

test('a broken answer is marked as such after a reload', async () => {
  const { window, open, say } = await chatFor()
  await Promise.all([say('failure'), seconds(5)])
  window.close()
  const next = open()
  await seconds(1)
  // The new window never followed this run, so the mark has to come from what the service saved.
  const { messages, brokenOff } = next.chat.getSnapshot()
  expect(brokenOff.get(messages.at(-1)?.request_id ?? '')).toBe('failed')
  next.close()
})

test('a message that the service refuses is back in the field, to be tried again', async () => {
  const { window, say, said, traffic } = await chatFor()
  const answer = { kind: 'status', status: 503, body: { code: 'unavailable' } } as const
  traffic.addFault({ path: '/ai/agents', method: 'POST', answer })
  await say('Hello')
  expect(window.chat.getSnapshot()).toMatchObject({ draft: 'Hello', canRetry: true })
  // The refused text is already the draft, so a bare `send` repeats it, as the Retry button does.
  await Promise.all([window.chat.send(), seconds(5)])
  expect([window.chat.getSnapshot().notice, said()]).toEqual([null, ['Hello']])
  window.close()
})

test('a Stop that was lost is told only while the answer is open', async () => {
  const { window, say, traffic } = await chatFor({ answerLine: 2 })
  void say('One two three four')
  await seconds(5)
  traffic.addFault({ path: '/ai/cancel', method: 'POST', answer: { kind: 'cut', when: 'before' } })
  await window.chat.stop()
  expect(window.chat.getSnapshot().notice).toContain("The Stop didn't reach the agent.")
  // Long enough for the answer to end by itself. The next look at the saved chat then drops this
  // notice, as there is nothing left to stop.
  await seconds(60)
  expect(window.chat.getSnapshot()).toMatchObject({ answer: null, notice: null })
  window.close()
})
