/*
 * Checks the order and the moments at which timers run during one long advance.
 */
import { expect, test } from 'vitest'
import { FakeClock } from './clock'

test('timers run at their own moments, also those that a promise sets on the way', async () => {
  const clock = new FakeClock(0)
  const notes: string[] = []
  const note = (what: string) => () => notes.push(`${what} ${clock.now()}`)
  const stop = clock.every(40, note('tick'))
  clock.after(10, note('cancelled'))()
  // Resolves at 30, so its timer is set for 30 + 20 = 50, between the ticks at 40 and 80.
  void new Promise<void>((resolve) => clock.after(30, resolve)).then(() => clock.after(20, note('second')))
  await clock.advance(100)
  expect({ notes, now: clock.now(), timers: clock.pendingTimers }).toEqual({
    notes: ['tick 40', 'second 50', 'tick 80'],
    now: 100,
    timers: 1,
  })
  stop()
  expect(clock.pendingTimers).toBe(0)
})
