import { expect, test, vi } from 'vitest'
import { runInSlices, type SliceClock, type Steps } from './run-in-slices'

/** Each step takes as long as it says. */
function testClock(stepMs: number) {
  let now = 0
  let pauses = 0
  const clock: SliceClock = {
    now: () => now,
    pause: () => {
      pauses++
      return Promise.resolve()
    },
  }
  function* count(to: number): Steps<number> {
    for (let step = 0; step < to; step++) {
      now += stepMs
      yield
    }
    return to
  }
  return { clock, count, pauses: () => pauses }
}

test('a long task gives way every few milliseconds, a short one only before it begins', async () => {
  const { signal } = new AbortController()
  const long = testClock(2)
  expect(await runInSlices(long.count(40), signal, long.clock)).toBe(40)
  expect(long.pauses()).toBe(11)
  const short = testClock(0)
  await runInSlices(short.count(40), signal, short.clock)
  expect(short.pauses()).toBe(1)
})

test('an abort ends the task at the next pause', async () => {
  const abort = new AbortController()
  const { clock, count } = testClock(10)
  const running = runInSlices(count(1000), abort.signal, clock)
  abort.abort(new Error('a newer question'))
  await expect(running).rejects.toThrow('a newer question')
})

test('between the slices of a long task the page draws now and then, and mostly goes on at once', async () => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  const timers = vi.spyOn(globalThis, 'setTimeout')
  function* busy(): Steps<void> {
    for (let slice = 0; slice < 25; slice++) {
      now += 9
      yield
    }
  }
  await runInSlices(busy(), new AbortController().signal)
  // One before it begins, and one each 50 ms.
  expect(timers).toHaveBeenCalledTimes(5)
  vi.restoreAllMocks()
})
