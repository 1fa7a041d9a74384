/*
 * Feeds real clicks and made events with chosen times to the watch on presses, to check that a
 * press counts from when it was made and not from when the page hears of it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { savesNeedPresses, wasPageUsedSince } from './page-use'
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
  // Without this watch `usedAt` is null, and `wasPageUsedSince` answers true whatever was pressed.
  onTestFinished(savesNeedPresses())
  const press = clock()
  const isUsed = () => wasPageUsedSince(10_100, 10_100)
  await press(10_000)
  // Only 200 ms after the first, so `beganAt` stays 10,000, before the opening at 10,100.
  await press(10_200)
  expect(isUsed()).toBe(false)
  await press(10_900)
  expect(isUsed()).toBe(true)
  await press(20_000, 21_000)
  expect(wasPageUsedSince(20_500, 20_500)).toBe(false)
})

test('a press is as old as it is, unless the clock of the system has begun anew or the computer has slept', () => {
  vi.spyOn(performance, 'now').mockReturnValue(5000)
  onTestFinished(() => void vi.restoreAllMocks())
  // 4700 is kept; 5007 lies ahead of now and is cut to 5000; the negative one and 0 fail
  // `timeStamp > 0`.
  const times = [4700, 5007, 5000 - 2 ** 32, 0].map((timeStamp) =>
    pressedAt(Object.defineProperty(new Event('click'), 'timeStamp', { value: timeStamp })),
  )
  expect(times).toEqual([4700, 5000, 5000, 5000])
})
