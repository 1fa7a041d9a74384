/*
 * Checks at chosen times which presses count as use of the page. Clicks sent through the browser
 * reach the listeners of `watchPageUse`, while mocks of `performance.now` and of the event's
 * `timeStamp` say when each was heard and made. The last test calls `pressedAt` alone, with both
 * the page's clock and the clock of the day held still.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { wasPageUsedSince, watchPageUse } from './page-use'
import { pressedAt } from './pressed-at'

/** Presses the page at a time of the test's choice, of which the page hears later. */
function clock() {
  const now = vi.spyOn(performance, 'now')
  const made = vi.spyOn(Event.prototype, 'timeStamp', 'get')
  onTestFinished(() => {
    now.mockRestore()
    made.mockRestore()
  })
  return async (madeAt: number, heardAt = madeAt) => {
    now.mockReturnValue(heardAt)
    made.mockReturnValue(madeAt)
    await userEvent.click(document.body)
  }
}

test('what opens between the halves of a double press, or while the page is busy, was not pressed', async () => {
  onTestFinished(watchPageUse())
  const press = clock()
  const isUsed = () => wasPageUsedSince(10_100, 10_100)
  await press(10_000)
  // Only 200 ms after the first, less than CALM_MS, so the run still counts as begun at 10,000,
  // before the opening at 10,100.
  await press(10_200)
  expect(isUsed()).toBe(false)
  // A pause of 700 ms begins a new run at 10,900, which is after the opening.
  await press(10_900)
  expect(isUsed()).toBe(true)
  // Made at 20,000 and heard at 21,000. Dated by its hearing, it would count for what opened at
  // 20,500.
  await press(20_000, 21_000)
  expect(wasPageUsedSince(20_500, 20_500)).toBe(false)
})

test('whoever types on for long has seen what has opened meanwhile', async () => {
  onTestFinished(watchPageUse())
  const press = clock()
  const used: boolean[] = []
  for (const at of [30_000, 30_400, 30_800, 31_200]) {
    await press(at)
    used.push(wasPageUsedSince(30_100, 30_100))
  }
  // Gaps of 400 ms never begin a new run, so only BLIND_MS can decide: 30,800 is 700 ms after the
  // opening, 31,200 is 1,100 ms after it.
  expect(used).toEqual([false, false, false, true])
})

/** Later than any that this page has seen. */
const DAY = Date.UTC(2100, 0)

// The order of the rows matters. The first leaves its lateness in the shared slot as the least so
// far, and the two late rows get their 300 ms by comparison with it.
test.for<[string, sleptMs: number, timeStamp: number, madeAt: number]>([
  ['is made when it is heard', 0, 50_000, 50_000],
  ['is heard late by a busy page', 0, 49_700, 49_700],
  ['is yet to come', 0, 50_007, 50_000],
  ['comes after the clock of the screen has begun anew', 0, 50_000 - 2 ** 32, 50_000],
  ['comes after the computer has slept for a moment', 20_000, 30_000, 50_000],
  ['is heard late after such a sleep', 20_000, 29_700, 49_700],
  ['comes after a sleep that was longer than the page is old', 80_000, 0, 50_000],
])('a press that %s is as old as it is', ([, sleptMs, timeStamp, madeAt]) => {
  vi.spyOn(performance, 'now').mockReturnValue(50_000)
  vi.spyOn(Date, 'now').mockReturnValue(DAY + sleptMs)
  onTestFinished(() => void vi.restoreAllMocks())
  expect(pressedAt({ timeStamp, isTrusted: true })).toBe(madeAt)
})
