/*
 * Checks the displayed age, machine-readable date and hover text of relative times, first against
 * a faked clock and then after a change of time zone.
 */
import { arriveInAuckland, beforeTravel } from '@quendal/testing/travel'
import { act } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { RelativeTime } from '.'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('times share one clock that ticks on the half minute; what is no date shows the fallback', async () => {
  // The clock starts ten seconds before a half-minute boundary, with the first value 5 minutes 50
  // seconds old.
  vi.useFakeTimers({ now: Date.UTC(2030, 0, 1, 12, 5, 50), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  const { container, unmount } = await render(
    <>
      <RelativeTime value="2030-01-01 12:00:00" />
      <RelativeTime value={Date.UTC(2030, 0, 1, 9)} showTitle={false} />
      <RelativeTime value="soon" options={{ fallback: 'Never' }} />
    </>,
  )
  const shown = () =>
    [...container.querySelectorAll('time')].map(({ textContent, dateTime, title }) => [
      textContent,
      dateTime,
      title !== '',
    ])
  expect(shown()).toEqual([
    ['5m ago', '2030-01-01T12:00:00.000Z', true],
    ['3h ago', '2030-01-01T09:00:00.000Z', false],
    ['Never', '', false],
  ])
  expect(vi.getTimerCount()).toBe(1)
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // This reaches 12:06:00, where the shared tick makes that age exactly six minutes.
  await act(() => vi.advanceTimersByTime(10_000))
  expect(shown()[0]?.[0]).toBe('6m ago')
  await unmount()
  // The last listener leaving must also stop the timer.
  expect(vi.getTimerCount()).toBe(0)
})

test('whoever has travelled reads when it was by the clocks around them', async () => {
  beforeTravel()
  const { container } = await render(<RelativeTime value="2027-01-01T16:51:00Z" />)
  await arriveInAuckland()
  // In January Auckland is 13 hours ahead of UTC, so 16:51 becomes 5:51 on the next day.
  expect(container.querySelector('time')?.title).toBe('Jan 2, 2027, 5:51 AM')
})
