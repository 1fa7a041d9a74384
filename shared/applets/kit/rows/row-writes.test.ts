import type { DataPort } from '@quendal/data/entity'
import { rowKeys } from '@quendal/data/query'
import { portRowSource } from '@quendal/records/data-port'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AnnounceRefusal } from '../../contract'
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

test('a form that is saved before a colleague’s change has come here saves, and asks about, only what was changed in it', async () => {
  const { channel, data } = pretendHost({ tables: { pets: [{ name: 'Bingo', fee: 8000, note: '' }] } })
  const announceRefusal = vi.fn<AnnounceRefusal>()
  const frame = { ...frameCoreFor(channel), parent: null, announceRefusal }
  const { update } = rowWritesOf(frame, 'pets', { begins() {}, ends() {} })
  const source = portRowSource(frame.queryClient, frame.dataScope, 'pets')
  frame.queryClient.setQueryData(rowKeys.row(source, 'pets-1'), data.rows('pets')[0])

  data.write('pets', 'pets-1', { fee: 12_500 })
  await update('pets-1', { name: 'Bingo', fee: 8000, note: 'Limps' })
  expect(data.rows('pets')).toMatchObject([{ name: 'Bingo', fee: 12_500, note: 'Limps' }])
  expect(announceRefusal).not.toHaveBeenCalled()

  data.write('pets', 'pets-1', { fee: 15_000, note: 'Bites' })
  await expect(update('pets-1', { name: 'Bingo', fee: 12_500, note: 'Limps a lot' })).rejects.toThrow()
  await vi.waitFor(() => expect(announceRefusal).toHaveBeenCalled())
  const [told, , again] = announceRefusal.mock.lastCall ?? []
  expect(told?.message).toContain('Note is “Bites” now, and “Limps a lot” if you try again.')
  await again?.()
  expect(data.rows('pets')).toMatchObject([{ name: 'Bingo', fee: 15_000, note: 'Limps a lot' }])
})
