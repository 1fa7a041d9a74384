import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, test, vi } from 'vitest'
import { type DeliveryOptions, type DueRow, ErrorDelivery } from './error-delivery'

const MINUTE = 60_000
const knobs = {
  resendAfterMs: 60 * MINUTE,
  urgentDebounceS: 2,
  tickMs: 5 * MINUTE,
  rowsPerHour: 100,
  maxBackoffMin: 30,
}

function setUp(changes: Partial<DeliveryOptions<string, string>> = {}) {
  const clock = new FakeClock(0)
  const ready = Promise.withResolvers<void>()
  const listeners = new Set<(signature: string) => void>()
  let waiting: DueRow[] = []
  const options = {
    ledger: {
      due: (_now: number, _after: number, limit?: number) => waiting.slice(0, limit),
      markSent: (signature: string) => {
        waiting = waiting.filter((row) => row.signature !== signature)
      },
      onChange: (listener: (signature: string) => void) => {
        listeners.add(listener)
        return () => void listeners.delete(listener)
      },
    },
    clock,
    knobs: () => knobs,
    ready: () => ready.promise,
    log: vi.fn(),
    who: vi.fn(async () => 'ada'),
    whoFor: async (due: DueRow, anyone: string) => (due.profile ? null : anyone),
    row: (due: DueRow) => due.signature,
    send: vi.fn<DeliveryOptions<string, string>['send']>(async () => ({ id: 'row' })),
  }
  const record = (count: number, profile: string | null = null) => {
    for (let n = 0; n < count; n++) {
      const signature = crypto.randomUUID()
      waiting.push({ signature, profile, unsent: 1 } as DueRow)
      for (const listener of listeners) listener(signature)
    }
  }
  const delivery = new ErrorDelivery({ ...options, ...changes })
  return { ...options, delivery, becomeReady: ready.resolve, record, waiting: () => waiting.length }
}

test('passes run two seconds after the shell is ready and after a burst, and ask nobody while nothing is due', async () => {
  const { delivery, clock, becomeReady, record, waiting, who } = setUp()
  record(1)
  delivery.start()
  await clock.advance(10 * MINUTE)
  becomeReady()
  await clock.advance(1999)
  expect(waiting()).toBe(1)
  await clock.advance(1)
  expect(waiting()).toBe(0)

  record(2)
  await clock.advance(1000)
  record(2)
  await clock.advance(1000)
  expect(waiting()).toBe(0)
  await clock.advance(60 * MINUTE)
  expect(who).toHaveBeenCalledTimes(2)
})

test('fifty rows a pass, and a hundred in any hour', async () => {
  const { delivery, clock, record, waiting } = setUp()
  record(150)
  const left: number[] = []
  for (const wait of [0, 5, 54, 1]) {
    await clock.advance(wait * MINUTE)
    await delivery.tick()
    left.push(waiting())
  }
  expect(left).toEqual([100, 50, 50, 0])
})

test('rows that nobody can deliver do not hold back the others', async () => {
  const { delivery, record, waiting } = setUp()
  record(60, 'app-removed')
  record(3)
  await delivery.tick()
  expect(waiting()).toBe(60)
})

test('failed passes wait 5, 10, 20 and 30 minutes, and a good one clears the count', async () => {
  const { delivery, clock, becomeReady, record, send, log } = setUp()
  const minutes: number[] = []
  send.mockImplementation(async () => {
    minutes.push(clock.now() / MINUTE)
    return [6, 7].includes(minutes.length) ? { id: 'row' } : { error: 'e'.repeat(300) }
  })
  record(2)
  await delivery.tick()
  delivery.start()
  becomeReady()
  await clock.advance(95 * MINUTE)
  record(1)
  await delivery.tick()
  await clock.advance(5 * MINUTE)
  expect(minutes).toEqual([0, 5, 15, 35, 65, 95, 95, 95, 100])
  expect(log).toHaveBeenLastCalledWith('warn', 'errors.delivery_failed', { message: 'e'.repeat(200) })
})

test('with nobody signed in the rows wait', async () => {
  const { delivery, record, send } = setUp({ who: async () => null })
  record(1)
  await delivery.tick()
  expect(send).not.toHaveBeenCalled()
})

test('a pass that throws is logged and starts no backoff, and passes never overlap', async () => {
  const { delivery, record, who, log, send } = setUp()
  who.mockRejectedValueOnce(new Error('no cookies'))
  record(1)
  await delivery.tick()
  expect(log.mock.calls).toEqual([['warn', 'errors.delivery_pass_failed', { message: 'no cookies' }]])
  await Promise.all([delivery.tick(), delivery.tick()])
  expect(send).toHaveBeenCalledOnce()
})

test('stopping delivers once more and leaves no timer', async () => {
  const { delivery, clock, becomeReady, record, waiting } = setUp()
  delivery.start()
  becomeReady()
  await clock.advance(0)
  record(1)
  await delivery.stop()
  delivery.start()
  delivery.kick()
  await clock.advance(0)
  expect([waiting(), clock.pendingTimers]).toEqual([0, 0])
})
