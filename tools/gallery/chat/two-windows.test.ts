/*
 * Runs two windows of one chat against an in-process service, with shared storage and a shared
 * `TestWindows`, to show who owns words whose request hangs. `twoWindows` makes the first window's
 * send hang and then opens the second; the tests either keep the first open or close it. Time is
 * faked, so timers fire only when a test advances the clock.
 */
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openWindow, PERSON, TestWindows } from './testing/open-window'

beforeEach(() => {
  vi.useFakeTimers()
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Two windows of one chat; the first has sent a message that is held up on its way. */
async function twoWindows() {
  const service = agentsInProcess({ answerLine: 0 })
  const storage = new Map<string, string>()
  const windows = new TestWindows()
  const first = openWindow(service, storage, { windows })
  await vi.advanceTimersByTimeAsync(100)
  // Has to stand before `send`, or the message would go through and both tests would lose their
  // premise.
  service.traffic.addFault({ path: '/ai/agents', method: 'POST', answer: { kind: 'hang', when: 'before' } })
  first.chat.write('Hello')
  void first.chat.send()
  await vi.advanceTimersByTimeAsync(100)
  const second = openWindow(service, storage, { windows })
  await vi.advanceTimersByTimeAsync(10_000)
  const saved = () => service.agents.conversation('c', PERSON)?.messages.map(({ role, text }) => `${role}: ${text}`)
  return { first, second, saved }
}

test('a second window leaves the words alone that the first one is sending', async () => {
  const { first, second, saved } = await twoWindows()
  expect(second.chat.getSnapshot().draft).toBe('')
  await vi.advanceTimersByTimeAsync(120_000)
  expect([saved(), second.chat.getSnapshot().draft]).toEqual([['user: Hello', 'assistant: Hello'], ''])
  first.close()
  second.close()
})

test('a second window has the words back when the first one is gone', async () => {
  const { first, second, saved } = await twoWindows()
  // Closed while the message still hangs, so the service never saves it and the words return as
  // the second window's draft.
  first.close()
  await vi.advanceTimersByTimeAsync(120_000)
  expect([saved(), second.chat.getSnapshot().draft]).toEqual([undefined, 'Hello'])
  second.close()
})
