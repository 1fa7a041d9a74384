import { Button } from '@quendal/design-system/button'
import { doubleKey, doublePress } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import type { ReactNode } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type Locator, userEvent } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import type { ActionResult, FrameOptions, LeadReceipt, ValueKeeper } from '../../contract'
import { AppletFrame } from '../frame/applet-frame'
import { type PretendHost, type PretendHostOptions, pretendHost } from '../testing/pretend-host'
import { useAction } from './use-action'
import { useBusinessTime } from './use-business-time'
import { useKept } from './use-kept'
import { useLead } from './use-lead'
import { useValue } from './use-value'

const framed =
  ({ channel }: PretendHost, options: FrameOptions = {}) =>
  ({ children }: { children: ReactNode }) => (
    <AppletFrame host={channel} {...options}>
      {children}
    </AppletFrame>
  )

test('all parts show a shared value, also when another page sets it', async () => {
  const host = pretendHost()
  const { result } = await renderHook(() => [useValue('city'), useValue('city')] as const, { wrapper: framed(host) })
  await expect.poll(() => result.current[0][0]).toBeNull()
  void result.current[0][1]('Porto')
  await expect.poll(() => result.current[1][0]).toBe('Porto')
  await host.channel.surface.setValue('city', 'Rome')
  await expect.poll(() => result.current.map(([value]) => value)).toEqual(['Rome', 'Rome'])
})

test('an action says how it went', async () => {
  const host = pretendHost()
  const { result } = await renderHook(() => useAction('send'), { wrapper: framed(host) })
  const error = { code: 'action_not_found', message: 'This page has no action named "send".', retryable: false }
  expect(await result.current.run()).toEqual({ ok: false, error })
  await expect.poll(() => result.current).toMatchObject({ status: 'error', error })
})

test('whoever has gone on is told that an action was refused, and of what', async () => {
  const host = pretendHost()
  const { promise, resolve } = Promise.withResolvers<ActionResult>()
  host.channel.surface.runAction = () => promise
  const announceRefusal = vi.fn()
  function Send() {
    const { run } = useAction('send')
    return <Button onClick={() => void run({ to: 'Ann', text: 'Your refund is on its way.' })}>Send</Button>
  }
  const show = (part: ReactNode) => (
    <AppletFrame host={host.channel} announceRefusal={announceRefusal}>
      {part}
    </AppletFrame>
  )
  const { getByRole, rerender } = await render(show(<Send />))
  await getByRole('button', { name: 'Send' }).click()
  await rerender(show('Bob'))
  const error = { code: 'unreachable', message: 'Nothing was sent.', retryable: true }
  resolve({ ok: false, error })
  await expect.poll(() => announceRefusal.mock.calls[0]?.[0].message).toMatch(/Ann.*refund.*Nothing was sent\./s)
})

test.for<
  [what: string, pressTwice: (button: Locator) => Promise<void>, pressAgain: (button: Locator) => Promise<void>]
>([
  ['a double press', doublePress, (button) => button.click()],
  ['Enter pressed twice', () => doubleKey('{Enter}'), () => userEvent.keyboard('{Enter}')],
])('%s has an action done once, however fast that is', async ([, pressTwice, pressAgain]) => {
  const host = pretendHost()
  const runAction = vi.fn(async () => ({ ok: true, data: null }) as const)
  host.channel.surface.runAction = runAction
  function Send() {
    const { run } = useAction('send')
    return <Button onClick={() => run({ to: 'Ben' })}>Send</Button>
  }
  const { getByRole } = await render(<Send />, { wrapper: framed(host) })
  const button = getByRole('button', { name: 'Send' })
  button.element().focus()
  await pressTwice(button)
  expect(runAction).toHaveBeenCalledOnce()
  await pressAgain(button)
  expect(runAction).toHaveBeenCalledTimes(2)
})

const keeper = (fields: Partial<ValueKeeper> = {}): ValueKeeper => ({
  read: async (appletId, name) => `${name} of ${appletId}`,
  write: async () => {},
  ...fields,
})

test.for<[what: string, kept: ValueKeeper | undefined, record: PretendHostOptions['record'], answer: unknown]>([
  ['is read', keeper(), {}, ['view of applet-1', { status: 'ready', error: null }]],
  ['has no place', undefined, {}, [undefined, { status: 'error', error: 'This page keeps nothing for this Applet.' }]],
  [
    'belongs to no saved applet',
    keeper(),
    { id: '' },
    [undefined, { status: 'ready', error: 'Save this Applet first: an unsaved one keeps nothing.' }],
  ],
  [
    'cannot be read',
    keeper({ read: () => Promise.reject(new Error('Full.')) }),
    {},
    [undefined, { status: 'error', error: 'Full.' }],
  ],
])('a kept value that %s', async ([, kept, record, answer]) => {
  heardConsole()
  const host = pretendHost({ record })
  const { result } = await renderHook(() => useKept('view'), { wrapper: framed(host, { kept }) })
  await expect.poll(() => [result.current[0], result.current[2]]).toEqual(answer)
})

test('a value that is set before the kept one is read stays, and a failure to keep it is told', async () => {
  const { error } = heardConsole()
  const { promise, resolve } = Promise.withResolvers<unknown>()
  const kept = keeper({ read: () => promise, write: () => Promise.reject(new Error('Full.')) })
  const { result } = await renderHook(() => useKept('view'), { wrapper: framed(pretendHost(), { kept }) })
  await result.current[1]('newer')
  resolve('older')
  await expect.poll(() => result.current[2]).toEqual({ status: 'ready', error: 'Full.' })
  expect(result.current[0]).toBe('newer')
  expect(error).toContain('[applets] the kept value "view" was not kept')
})

test("a visitor's answers are sent once for two presses, and a refusal is told", async () => {
  const { promise, resolve } = Promise.withResolvers<LeadReceipt>()
  const sendLead = vi.fn(() => promise)
  const { result } = await renderHook(() => useLead(), { wrapper: framed(pretendHost(), { sendLead }) })
  await expect(result.current.send({})).rejects.toMatchObject({ code: 'invalid_argument', retryable: false })
  const sent = [result.current.send({ name: 'Cleo' }), result.current.send({ name: 'Cleo' })]
  resolve({ sent: false })
  const nothing = {
    code: 'lead_refused',
    message: 'The details could not be sent. Nothing was saved.',
    retryable: true,
  }
  for (const one of sent) await expect(one).rejects.toMatchObject(nothing)
  expect(sendLead).toHaveBeenCalledTimes(1)
  await expect.poll(() => result.current.status).toBe('error')
})

test('the business time zone is read again when it was changed', async () => {
  const zones: (string | null)[] = [null, 'Asia/Tokyo']
  const saved = new Set<() => void>()
  const host = pretendHost({
    channel: {
      businessZone: async () => ({ ok: true, data: { zone: zones.shift() ?? null } }),
      onBusinessZoneChanged(listener) {
        saved.add(listener)
        return () => void saved.delete(listener)
      },
    },
  })
  const { result } = await renderHook(() => useBusinessTime(), { wrapper: framed(host) })
  await expect.poll(() => result.current.status).toBe('unset')
  for (const tell of saved) tell()
  await expect.poll(() => result.current.zone).toBe('Asia/Tokyo')
  const without = await renderHook(() => useBusinessTime(), { wrapper: framed(pretendHost()) })
  expect(without.result.current).toMatchObject({ status: 'failed', zone: undefined })
})

test('an app that stays open overnight is told of the new day', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 59, 50), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { result, act } = await renderHook(() => useBusinessTime().today, { wrapper: framed(pretendHost()) })
  expect(result.current).toBe('2026-12-31')
  await act(() => void vi.advanceTimersByTime(40_000))
  expect(result.current).toBe('2027-01-01')
})
