import { changePagePerson, tokenClient } from '@quendal/auth/testing/clients'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { button, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { useDataPort } from '@quendal/records/data-port'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { FrameOptions } from '../../contract'
import { JobOutput } from '../jobs/job-output'
import { useJob } from '../jobs/use-job'
import { useRows } from '../rows/use-rows'
import { pretendHost } from '../testing/pretend-host'
import { AppletFrame } from './applet-frame'
import { useFrame } from './context'
import { useActionHandlers } from './page-actions'
import { AppletPartBoundary } from './part-boundary'

test('an applet shows itself once its first reads have answered, and a frame without any at once', async () => {
  const host = pretendHost({ tables: { orders: [{ name: 'Tea' }] } })
  const { promise, resolve } = Promise.withResolvers<void>()
  const { list } = host.data.port
  host.data.port.list = async (...asked) => {
    await promise
    return list(...asked)
  }
  const Names = () => useRows('orders').rows.map(({ name }) => <p key={String(name)}>{String(name)}</p>)
  const waiting = () => document.querySelectorAll('[data-applet-first-answer]').length
  await render(
    <>
      <AppletFrame host={host.channel}>
        <h1>Orders</h1>
        <Names />
      </AppletFrame>
      <AppletFrame host={pretendHost().channel}>Ready</AppletFrame>
    </>,
  )
  await expect.element(page.getByText('Ready')).toBeVisible()
  await expect.element(page.getByText('Orders')).not.toBeVisible()
  expect(waiting()).toBe(1)
  resolve()
  await expect.element(page.getByText('Tea')).toBeVisible()
  expect(waiting()).toBe(0)
})

test('a frame inside another mounts its surface under it, and gets what belongs to the page', async () => {
  const [outer, inner] = [pretendHost(), pretendHost({ record: { id: 'inner', surfaceName: 'applets/inner' } })]
  const seen: FrameOptions[] = []
  function Part() {
    const { viewerPays, renderApplet, leadMissing } = useFrame()
    seen.push({ viewerPays, renderApplet, leadMissing })
    return <p>{useDataPort()?.port === inner.channel.data ? 'its own data' : 'none'}</p>
  }
  const { unmount } = await render(
    <AppletFrame host={outer.channel} viewerPays={false} renderApplet={() => null} leadMissing="No.">
      <AppletFrame host={inner.channel}>
        <Part />
      </AppletFrame>
    </AppletFrame>,
  )
  await expect.element(page.getByText('its own data')).toBeVisible()
  expect(seen.at(-1)).toEqual({ viewerPays: false, renderApplet: undefined, leadMissing: undefined })
  await expect.poll(() => inner.asked).toContain('mount applets/inner in applets/applet-1')
  await unmount()
  expect(inner.asked).toEqual(expect.arrayContaining(['unmount applets/inner', 'off actions']))
})

test('what is asked of the page is always answered', async () => {
  const host = pretendHost()
  const completeAction = vi.fn(async () => {})
  host.channel.surface.completeAction = completeAction
  function Part() {
    const [days, setDays] = useState(1)
    useActionHandlers({
      plan: (input, { by, viewerId }) => {
        setDays(days + 1)
        return [input, by, viewerId, days]
      },
      fail: () => Promise.reject('No room.'),
    })
    return <p>{days} days</p>
  }
  await render(
    <AppletFrame host={host.channel}>
      <Part />
    </AppletFrame>,
  )
  await expect.poll(() => host.asked).toContain('on actions')
  host.emit('actions', { action: 'plan', input: 'x', runId: '1', by: 'agent' })
  await expect.element(page.getByText('2 days')).toBeVisible()
  for (const [index, action] of ['plan', 'fail', 'constructor'].entries()) {
    host.emit('actions', { action, input: 'y', runId: String(index + 2) })
  }
  await expect.poll(() => completeAction.mock.calls.length).toBe(4)
  const refused = (code: string, message: string) => ({ ok: false, error: { code, message, retryable: false } })
  expect(Object.fromEntries(completeAction.mock.calls as unknown as [string, unknown][])).toEqual({
    1: { ok: true, data: ['x', 'agent', 'ada', 1] },
    2: { ok: true, data: ['y', 'applet', 'ada', 2] },
    3: refused('internal', 'No room.'),
    4: refused('action_unhandled', 'This page has no handler for "constructor".'),
  })
})

test('a part that throws says so in its place, and can be tried again', async () => {
  heardConsole()
  const { channel, reports } = pretendHost()
  const state = { isBroken: true }
  function Part() {
    if (state.isBroken) throw new Error('No rows.')
    return <p>Drawn</p>
  }
  const boundary = (resetKey: string) => (
    <AppletPartBoundary channel={channel} where="page:orders" resetKey={resetKey}>
      <Part />
    </AppletPartBoundary>
  )
  const { rerender } = await render(boundary('a'))
  await expect.element(page.getByText('This part stopped: No rows.')).toBeVisible()
  expect(reports).toMatchObject([{ code: 'render_failed', message: 'No rows.', where: 'page:orders' }])
  await rerender(boundary('b'))
  await expect.element(page.getByRole('alert')).toBeVisible()
  state.isBroken = false
  await button('Try again').click()
  await expect.element(page.getByText('Drawn')).toBeVisible()
})

test('a part outside any frame draws, and is told what is missing', async () => {
  heardConsole()
  function Part() {
    const { status, error } = useRows('orders')
    return (
      <p>
        {status}: {error?.message}
      </p>
    )
  }
  await render(<Part />)
  await expect.element(page.getByText('error: This part of the Applet is not inside an AppletFrame.')).toBeVisible()
})

test.for<[what: string, viewer: string | null, next: string, text: string, output: string]>([
  ['somebody else finds nothing of the former viewer', 'ada', 'ben', '', ''],
  ['a visitor who signs in keeps what was entered', null, 'cleo', 'Hello', 'Dear Ada'],
])('%s', async ([, userId, next, text, output]) => {
  const host = pretendHost()
  host.channel.viewer = async () => ({ userId, organizationIds: [], activeOrganizationId: null, guest: !userId })
  function Part() {
    const job = useJob('note')
    return (
      <>
        <input aria-label="Note" />
        <button type="button" onClick={() => job.run()}>
          Run
        </button>
        <output>{job.text}</output>
        <JobOutput job={job} />
      </>
    )
  }
  await changePagePerson(userId)
  await render(
    <AppletFrame host={host.channel}>
      <Part />
    </AppletFrame>,
  )
  await named('textbox', 'Note').fill('Hello')
  await button('Run').click()
  await expect.poll(() => host.asked).toContain('on run:run-1')
  host.emitRun({ requestId: 'run-1' }, { type: 'text', delta: 'Dear ' })
  await expect.element(page.getByRole('status')).toHaveTextContent('Dear')

  await tokenClient(tokenFor(next)).store.session()
  host.emitRun({ requestId: 'run-1' }, { type: 'text', delta: 'Ada' })
  await expect.element(named('textbox', 'Note')).toHaveValue(text)
  await expect.element(page.getByRole('status')).toHaveTextContent(output)
})
