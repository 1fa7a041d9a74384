import type { DataPort } from '@quendal/data/entity'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { frameCoreFor } from '../frame/context'
import { pretendHost } from '../testing/pretend-host'
import { type RowWrites, rowWritesOf } from './use-row-writes'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const NO_ANSWER = () => new Promise<never>(() => {})
const STALE = { ok: false, error: { code: 'stale_read', message: 'This row was not read yet.' } } as const

test.for<
  [what: string, unanswered: Partial<DataPort>, write: (writes: RowWrites) => unknown, where: string, told: object]
>([
  [
    'a write that nobody answers is told as one that may have been saved',
    { create: NO_ANSWER },
    ({ create }) => create({ name: 'Rye' }),
    'create(orders)',
    { message: 'No answer came back, so this may have been saved. Look before you try again.', retryable: false },
  ],
  [
    'one whose row could not be read first has saved nothing',
    { update: async () => STALE, get: NO_ANSWER },
    ({ update }) => update('orders-1', { name: 'Rye' }),
    'update(orders)',
    { message: 'No answer came back, so nothing was saved.', retryable: true },
  ],
])('%s', async ([, unanswered, write, where, told]) => {
  const { channel } = pretendHost({ tables: { orders: [{ name: 'Tea' }] } })
  Object.assign(channel.data, unanswered)
  const announceRefusal = vi.fn()
  const ends = vi.fn()
  const frame = { ...frameCoreFor(channel), parent: null, announceRefusal }
  const written = write(rowWritesOf(frame, 'orders', { begins() {}, ends }))
  const refused = expect(written).rejects.toMatchObject({ code: 'unreachable' })
  await vi.advanceTimersByTimeAsync(60_000)
  await refused
  expect(announceRefusal.mock.calls).toMatchObject([[told, where, undefined]])
  expect(ends).toHaveBeenCalledTimes(1)
})
