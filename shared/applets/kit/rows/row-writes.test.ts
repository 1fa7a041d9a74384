import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { frameCoreFor } from '../frame/context'
import { pretendHost } from '../testing/pretend-host'
import { rowWritesOf } from './use-row-writes'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a write that nobody answers is told as one that may have been saved', async () => {
  const { channel } = pretendHost({ tables: { orders: [{ name: 'Tea' }] } })
  channel.data.create = () => new Promise(() => {})
  const announceRefusal = vi.fn()
  const ends = vi.fn()
  const frame = { ...frameCoreFor(channel), parent: null, announceRefusal }
  const created = rowWritesOf(frame, 'orders', { begins() {}, ends }).create({ name: 'Rye' })
  const refused = expect(created).rejects.toMatchObject({ code: 'unreachable', retryable: false })
  await vi.advanceTimersByTimeAsync(60_000)
  await refused
  const message = 'No answer came back, so this may have been saved. Look before you try again.'
  expect(announceRefusal.mock.calls).toMatchObject([[{ message }, 'create(orders)', undefined]])
  expect(ends).toHaveBeenCalledTimes(1)
})
