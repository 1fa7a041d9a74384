import { QueryObserver } from '@tanstack/react-query'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createQueryCache } from '.'

test('what is shown again is read again, also after the clock was set back by an hour', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const client = createQueryCache()
  onTestFinished(() => client.clear())
  const read = vi.fn(async () => 'rows')
  async function show() {
    const hide = new QueryObserver(client, { queryKey: ['rows'], queryFn: read }).subscribe(() => {})
    await vi.advanceTimersByTimeAsync(1000)
    hide()
  }
  await show()
  await show()
  expect(read).toHaveBeenCalledTimes(2)
  vi.setSystemTime(Date.now() - 3_600_000)
  await show()
  expect(read).toHaveBeenCalledTimes(3)
})
