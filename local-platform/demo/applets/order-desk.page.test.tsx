import type { AnnounceRefusal } from '@quendal/applets/contract'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { Pages } from '@quendal/applets/kit/pages/pages'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import type { DataPortColumn } from '@quendal/data/entity'
import { button } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { orderDesk } from './order-desk'
import NewOrderPage from './order-desk/new-order'
import OrderPage from './order-desk/order'

const field = (name: string) => page.getByRole('textbox', { name })

async function openAt(path: readonly string[], announceRefusal?: AnnounceRefusal) {
  const facts = { customer: 'Hillside Hotel', status: 'packed', amount: '469', ordered_on: '2026-12-30' }
  const order = { name: 'Order 1', ...facts, note: 'Call' }
  const host = pretendHost({ record: { pages: orderDesk.pages }, tables: { orders: [order] } })
  const { columns } = host.data.port
  host.data.port.columns = async (source) => {
    const read = await columns(source)
    const choices = ['open', 'packed'].map((value) => ({ value, label: value }))
    const chosen = (column: DataPortColumn) =>
      column.key === 'status' ? { ...column, required: true, choices } : column
    return read.ok ? { ...read, data: read.data.map(chosen) } : read
  }
  const led = vi.fn<(path: string) => Promise<void>>()
  host.channel.nav.go = led
  async function goTo(next: readonly string[]) {
    host.channel.nav.current = async () => ({ path: next, params: {} })
    host.emit('nav', { path: next, params: {} })
  }
  await goTo(path)
  const stored = new Map<string, unknown>()
  const kept = {
    read: async (_: string, name: string) => stored.get(name),
    write: async (_: string, name: string, value: unknown) => void stored.set(name, value),
  }
  await render(
    <AppletFrame host={host.channel} kept={kept} announceRefusal={announceRefusal}>
      <Pages components={{ 'order.tsx': OrderPage, 'new-order.tsx': NewOrderPage }} />
    </AppletFrame>,
  )
  return { host, stored, goTo, led }
}

async function openOrder(announceRefusal?: AnnounceRefusal) {
  const { host } = await openAt(['orders', 'orders-1'], announceRefusal)
  await expect.element(field('Note')).toHaveValue('Call')
  return { host, row: () => host.data.rows('orders')[0] }
}

test('a new order that somebody has only looked at is no half-written one, and half a one keeps its day', async () => {
  const { stored } = await openAt(['new'])
  await expect.element(page.getByRole('combobox', { name: 'Status' })).toHaveTextContent('open')
  expect([...stored.values()]).toEqual([])
  await field('Note').fill('Call')
  await expect.poll(() => [...stored.values()]).toEqual([{ ordered_on: expect.any(String), note: 'Call' }])
})

test('at midnight, an order that nobody has begun gets the new day before somebody does', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 59, 40), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  await openAt(['new'])
  await expect.element(field('Ordered_on')).toHaveValue('2026-12-31')
  vi.advanceTimersByTime(30_000)
  await expect.element(field('Ordered_on')).toHaveValue('2027-01-01')
})

test('an order on its way is not added once more, takes no words that would be lost, and calls nobody back', async () => {
  const { host, goTo, led } = await openAt(['new'])
  const { create } = host.data.port
  const { promise, resolve } = Promise.withResolvers<void>()
  host.data.port.create = async (...order) => {
    await promise
    return create(...order)
  }
  await field('Customer').fill('Hillside Hotel')
  await button('Add order').click()
  await goTo(['orders', 'orders-1'])
  await expect.element(field('Note')).toHaveValue('Call')
  await goTo(['new'])
  await expect.element(field('Customer')).toHaveValue('Hillside Hotel')
  await expect.element(button('Add order')).toBeDisabled()
  await expect.element(field('Note')).toBeDisabled()

  await goTo(['orders', 'orders-1'])
  await expect.element(field('Note')).toHaveValue('Call')
  resolve()
  await expect.poll(() => host.data.rows('orders')).toHaveLength(2)
  await goTo(['new'])
  await expect.element(field('Customer')).toHaveValue('')
  expect(led).not.toHaveBeenCalled()
})

test('an order that may not have been added says so also after a look at another page', async () => {
  heardConsole()
  const { host, goTo } = await openAt(['new'], vi.fn())
  await field('Customer').fill('Hillside Hotel')
  host.data.refusals.push({ code: 'unreachable', message: 'No answer came back.' })
  await button('Add order').click()
  const reason = page.getByText('No answer came back.')
  await expect.element(reason).toBeVisible()
  await goTo(['orders', 'orders-1'])
  await expect.element(field('Note')).toHaveValue('Call')
  await goTo(['new'])
  await expect.element(reason).toBeVisible()
})

test('an order takes its changes beside those of others, and asks before it replaces what they wrote', async () => {
  const { host, row } = await openOrder()
  await field('Note').fill('Call on Friday')
  host.data.write('orders', 'orders-1', { amount: '512' })
  await expect.element(field('Amount')).toHaveValue('512')
  await button('Save').click()
  await expect.element(page.getByText('Saved.')).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call on Friday', amount: '512' })

  await field('Note').fill('Call on Monday')
  host.data.write('orders', 'orders-1', { note: 'Called', amount: '600' })
  await expect.element(field('Amount')).toHaveValue('600')
  await button('Save').click()
  const question = page.getByRole('alertdialog', { name: 'This was changed meanwhile' })
  await expect.element(question.getByText('Note: Called')).toBeVisible()
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect.element(question).not.toBeInTheDocument()
  await expect.element(field('Note')).toHaveValue('Call on Monday')
  expect(row()).toMatchObject({ note: 'Called' })

  await button('Save').click()
  await question.getByRole('button', { name: 'Save mine' }).click()
  await expect.element(page.getByText('Saved.')).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call on Monday', amount: '600' })
})

test('what somebody was writing in an order still stands there when a colleague archives it', async () => {
  const { host } = await openOrder()
  await field('Note').fill('Call on Friday')
  host.data.port.get = async () => ({ ok: true, data: null })
  host.data.write('orders', 'orders-1', {})
  await expect.element(page.getByText('This order is not here any more.')).toBeVisible()
  await expect.element(page.getByText('Note: Call on Friday')).toBeVisible()
})

test('a save that takes long says so, and what is typed meanwhile is still to be saved', async () => {
  const { host, row } = await openOrder()
  const { update } = host.data.port
  const { promise, resolve } = Promise.withResolvers<void>()
  host.data.port.update = async (...change) => {
    await promise
    return update(...change)
  }
  await field('Note').fill('Call on Friday')
  await button('Save').click()
  await expect.element(page.getByText('Saving…')).toBeVisible()
  await field('Note').click()
  await userEvent.keyboard('{End}, early')
  resolve()
  await expect.element(page.getByText(/Not saved yet/)).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call on Friday' })
  await expect.element(field('Note')).toHaveValue('Call on Friday, early')
  await button('Save').click()
  await expect.element(page.getByText('Saved.')).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call on Friday, early' })
})

test('a note is written into an emptied field at once, and replaces another one only when the person says so', async () => {
  const { host, row } = await openOrder()
  const write = button('Write a note')
  const answer = (run: string, text: string) =>
    host.emitRun({ requestId: run }, { type: 'text', delta: text }, { type: 'status', status: 'completed' })
  const question = page.getByRole('alertdialog', { name: 'Replace the note?' })
  await write.click()
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect.element(question).not.toBeInTheDocument()
  expect(host.started).toEqual([])
  await write.click()
  await question.getByRole('button', { name: 'Replace' }).click()
  await expect.poll(() => host.asked.includes('on run:run-1')).toBe(true)
  answer('run-1', 'Ring first')
  await expect.element(field('Note')).toHaveValue('Ring first')

  await field('Note').fill('')
  await write.click()
  await expect.element(page.getByText('This runs an AI step.')).toBeVisible()
  await write.click()
  await expect.poll(() => host.asked.includes('on run:run-2')).toBe(true)
  answer('run-2', 'Ring first')
  await expect.element(field('Note')).toHaveValue('Ring first')

  await field('Note').fill('Call')
  await expect.element(write).toBeDisabled()
  await field('Amount').fill('480')
  await button('Save').click()
  await expect.element(page.getByText('Saved.')).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call', amount: '480' })
})

test('an order that is saved from the notice of its refusal says so', async () => {
  heardConsole()
  const announce = vi.fn<AnnounceRefusal>()
  const { host, row } = await openOrder(announce)
  await field('Note').fill('Call on Friday')
  host.data.refusals.push({ code: 'stale_write', message: 'Somebody else wrote first.' })
  await button('Save').click()
  await expect.element(page.getByText('Somebody else wrote first.')).toBeVisible()
  await expect.element(page.getByText(/Not saved yet/)).toBeVisible()
  await announce.mock.lastCall?.[2]?.()
  await expect.element(page.getByText('Saved.')).toBeVisible()
  expect(row()).toMatchObject({ note: 'Call on Friday' })
  await expect.element(page.getByText(/Not saved yet/)).not.toBeInTheDocument()
})

test('whoever archives an order is at the list at once, and not called there later from another page', async () => {
  const { host, led } = await openAt(['orders', 'orders-1'])
  host.data.port.archive = () => new Promise(() => {})
  await button('Archive order').click()
  await expect.poll(() => led.mock.calls).toEqual([['/']])
})

test('what somebody had not saved of an order stands there again when they restore it from the archive', async () => {
  const { host, goTo, led } = await openAt(['orders', 'orders-1'])
  host.data.port.archive = async () => ({ ok: true, data: undefined })
  await field('Note').fill('Call on Friday')
  await button('Archive order').click()
  await expect.poll(() => led.mock.calls).toEqual([['/']])
  await goTo(['new'])
  await expect.element(button('Add order')).toBeVisible()
  await goTo(['orders', 'orders-1'])
  await expect.element(field('Note')).toHaveValue('Call on Friday')
})
