/*
 * Drives one opener under fake timers through waiting, sharing, aborting and warning. The opener
 * is shared by all tests and its state belongs to the slot, so each test ends with a reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { heardConsole } from '../../testing/console'
import { createKitOpener } from '.'

const SLOT = 'quendal.test.opener'
/**
 * The request text is its own key, so two pending requests with equal text share one promise.
 */
const opener = createKitOpener<string, string>(SLOT, { hostHint: '<Host />', dedupeKey: (request) => request })

function recordingHost() {
  const shown = new Map<string, (answer: string) => void>()
  return { shown, show: vi.fn((request: string, settle: (answer: string) => void) => void shown.set(request, settle)) }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Runs before the real timers return, so that a pending warning is cleared by the same fake
  // clock that set it.
  opener._reset()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('requests wait for the host of any opener of the slot, and equal ones share one answer', async () => {
  const heard = heardConsole()
  const answers = Promise.all([opener.open('a'), opener.open('b'), opener.open('a')])
  // Stays below the 5000 ms after which the warning would come.
  vi.advanceTimersByTime(2000)
  const host = recordingHost()
  createKitOpener<string, string>(SLOT)._registerHost(host)
  expect(host.show.mock.calls.map(([request]) => request)).toEqual(['a', 'b'])
  host.shown.get('a')?.('first')
  // The entry is already settled, so this answer is dropped.
  host.shown.get('a')?.('too late')
  host.shown.get('b')?.('second')
  expect(await answers).toEqual(['first', 'second', 'first'])

  // Settling freed the key, so the same text is a new request and is shown a third time.
  opener.open('a')
  expect(host.show).toHaveBeenCalledTimes(3)
  // Only the registered host can be taken away; another object leaves it in place.
  opener._unregisterHost(recordingHost())
  expect(opener._hasHost()).toBe(true)
  opener._unregisterHost(host)
  expect(opener._hasHost()).toBe(false)
  vi.runAllTimers()
  expect(heard.error).toEqual([])
})

test('an aborted request is never shown, and leaves no warning behind', async () => {
  await expect(opener.open('a', { signal: AbortSignal.abort() })).rejects.toMatchObject({
    name: 'AbortError',
    message: 'The quendal.test.opener request was aborted before the user answered it.',
  })
  const caller = new AbortController()
  const answer = opener.open('b', { signal: caller.signal, onAbortResolveWith: 'called off' })
  caller.abort()
  expect(await answer).toBe('called off')
  // The abort emptied the queue, which also cancels the warning timer.
  expect(vi.getTimerCount()).toBe(0)
  const host = recordingHost()
  opener._registerHost(host)
  expect(host.show).not.toHaveBeenCalled()
})

test.for([
  [false, 5000, ''],
  [true, 30_000, ' (a lazy host was told to mount and never registered)'],
] as const)('without a host (a lazy one told: %s) it warns once, after %d ms', ([lazy, ms, clause]) => {
  const heard = heardConsole()
  opener.open('a')
  const wanted = vi.fn()
  // A request is already waiting, so the listener is called at once. When the timer fires at 5000
  // ms, 25,000 of the 30,000 ms remain and it is set again for that long.
  if (lazy) opener.onHostWanted(wanted)
  expect(wanted).toHaveBeenCalledTimes(lazy ? 1 : 0)
  vi.advanceTimersByTime(ms - 1)
  expect(heard.error).toEqual([])
  vi.advanceTimersByTime(1)
  // The warning was already given, so this request sets no new timer and the message still counts
  // 1.
  opener.open('b')
  vi.runAllTimers()
  expect(heard.error).toEqual([
    `[@quendal/kit/opener] 1 request(s) on "${SLOT}" have been waiting ${ms}ms with no host registered${clause}, so the awaiting code is stuck and the user sees nothing. REMEDY: mount <Host /> once, near the root of this provider tree.`,
  ])
})

test('a listener that throws harms only itself', () => {
  const heard = heardConsole()
  const next = vi.fn()
  opener.onHostWanted(() => {
    throw new Error('broken')
  })
  // Listeners run in the order they were added, so this one is reached only if the throw before it
  // was caught.
  opener.onHostWanted(next)
  opener.open('a')
  expect(next).toHaveBeenCalledOnce()
  expect(heard.error).toEqual([`[@quendal/kit/opener] a listener of "${SLOT}" threw`])
})
