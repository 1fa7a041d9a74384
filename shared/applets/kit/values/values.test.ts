import { describe, expect, test, vi } from 'vitest'
import { type AppletChannel, appletRefusal } from '../../contract'
import { frameCoreFor } from '../frame/context'
import { pretendHost } from '../testing/pretend-host'
import { businessTimeIn } from './business-time'
import { surfaceValueOf } from './surface-value'
import { valueStreamOf } from './value-stream'

describe('a value that parts share', () => {
  /** The host stores what it is given, and tells it when the test says so. */
  async function shared() {
    const host = pretendHost()
    const setValue = async (name: string, value: unknown) => void host.values.set(name, value)
    const channel: AppletChannel = { ...host.channel, surface: { ...host.channel.surface, setValue } }
    const frame = frameCoreFor(channel)
    const value = surfaceValueOf(frame, 'filter')
    value.join()
    await expect.poll(() => host.asked).toContain('on value:filter')
    const tell = (told: unknown) => host.emit(valueStreamOf('filter'), told)
    return { host, channel, value, tell, shown: () => frame.queryClient.getQueryData(value.queryKey) }
  }

  test('is not taken back by older news of what this page wrote', async () => {
    const { channel, value, tell, shown } = await shared()
    const { promise, resolve } = Promise.withResolvers<void>()
    channel.surface.setValue = () => promise
    const writes = [value.set({ a: 1, b: 2 }), value.set('second')]
    tell({ b: 2, a: 1 })
    tell('of another page')
    expect(shown()).toBe('second')
    tell('second')
    tell('of another page')
    expect(shown()).toBe('of another page')
    resolve()
    await Promise.all(writes)
  })

  test('whose change was refused shows what is stored', async () => {
    const { host, channel, value } = await shared()
    host.values.set('filter', 'stored')
    channel.surface.setValue = () => Promise.reject(appletRefusal('no', 'Not now.').error)
    const read = vi.spyOn(value.frame.queryClient, 'invalidateQueries')
    await value.set('refused')
    expect(read).toHaveBeenCalledWith({ queryKey: value.queryKey })
    expect([await value.read(), host.reports]).toMatchObject(['stored', [{ where: 'setValue(filter)' }]])
  })
})

// Late in the evening of the 5th in Porto, which is the 6th in Tokyo.
const now = Date.parse('2026-03-05T22:30:00Z')

test.for([
  ['set', 'Asia/Tokyo', '2026-03-06', 'Mar 6, 2026', '7:30 AM', undefined],
  ['unset', null, '2026-03-05', 'Mar 5, 2026', '10:30 PM UTC', 'Times are in UTC until the business sets where it is'],
] as const)('business time that is %s (%s)', ([status, zone, today, date, time, notice]) => {
  const business = businessTimeIn(status, zone, now)
  expect(business).toMatchObject({ today, notice })
  expect([business.formatDate(now), business.formatTime(now)]).toEqual([date, time])
  expect(['2026-03-05', 'soon', null].map(business.day)).toEqual(['2026-03-05', undefined, undefined])
  // A day is the same day everywhere.
  expect(business.formatDate('2026-03-05', { month: 'short', day: 'numeric' }, { weekday: 'short' })).toBe('Thu, Mar 5')
})
