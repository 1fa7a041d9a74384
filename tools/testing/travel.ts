import { act } from 'react'
import { onTestFinished, vi } from 'vitest'

/** Puts the page's clock into the test's hands, so that the computer can travel in the middle of it. */
export function beforeTravel(): void {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  })
}

/**
 * The computer arrives in Auckland, and the page has had a minute to notice: its clock may have ticked just before. No page can set
 * the real zone.
 */
export async function arriveInAuckland(): Promise<void> {
  const { resolvedOptions } = Intl.DateTimeFormat.prototype
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-13 * 60)
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockImplementation(function (this: Intl.DateTimeFormat) {
    return { ...resolvedOptions.call(this), timeZone: 'Pacific/Auckland' }
  })
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  await act(() => void vi.advanceTimersByTime(60_000))
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
}
