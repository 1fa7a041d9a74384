import { registerAddressNavigator, writeAddressParams } from '@quendal/data-table/rules/address/page-address'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { show } from '../../testing/in-page'
import { goToPlace, pageNavigator, restoreLeftOff, usePageStep } from '.'

const Place = () => <p role="status">{usePageStep().place}</p>
const place = () => page.getByRole('status')

const stopNavigators: (() => void)[] = []
beforeEach(() => {
  // An entry of our own: the first one is the test frame's, and after other tests' frames Back can restore its first address.
  history.pushState(null, '', '?applet=orders&org=north&path=%2Flist')
  stopNavigators.push(registerAddressNavigator(pageNavigator))
})
afterEach(() => {
  for (const stop of stopNavigators.splice(0)) stop()
})

test('another place drops what a table wrote into the address, and Back brings both again', async () => {
  await show(<Place />)
  await expect.element(place()).toHaveTextContent('/list')
  writeAddressParams({ 'table.orders.search': 'anna' }, 'push')
  writeAddressParams({ 'table.orders.page': '2' }, 'replace')
  const searched = location.search
  goToPlace('/order/7?a=1')
  await expect.element(place()).toHaveTextContent('/order/7?a=1')
  expect(Object.fromEntries(new URLSearchParams(location.search))).toEqual({
    applet: 'orders',
    org: 'north',
    path: '/order/7?a=1',
  })
  history.back()
  await expect.element(place()).toHaveTextContent('/list')
  expect(location.search).toBe(searched)
  history.back()
  await expect.poll(() => location.search).toBe('?applet=orders&org=north&path=%2Flist')
})

test('a place that is shown as it was left has the last sort, search and scroll of its table, and no other', async () => {
  await show(
    <>
      <Place />
      <div style={{ height: 5000 }} />
    </>,
  )
  const tables = () =>
    Object.fromEntries([...new URLSearchParams(location.search)].filter(([key]) => /^table/.test(key)))
  window.scrollTo(0, 300)
  writeAddressParams({ 'table.orders.q': 'anna' }, 'push')
  goToPlace('/new', { asLeft: true })
  expect(tables()).toEqual({})
  writeAddressParams({ 'table.customers.q': 'ben' }, 'push')
  window.scrollTo(0, 0)
  goToPlace('/list', { asLeft: true })
  expect(tables()).toEqual({ 'table.orders.q': 'anna' })
  restoreLeftOff(history.state.builtPageStep)
  await expect.poll(() => window.scrollY).toBe(300)
  writeAddressParams({ 'table.orders.q': null, 'table.orders.sort': 'amount.asc' }, 'replace')
  history.back()
  await expect.element(place()).toHaveTextContent('/new')
  expect(tables()).toEqual({ 'table.customers.q': 'ben' })
  goToPlace('/list', { asLeft: true })
  expect(tables()).toEqual({ 'table.orders.sort': 'amount.asc' })
  goToPlace('/new')
  expect(tables()).toEqual({})
})

test('a table that changed and a link to a part of the page leave the way back to where the person was', async () => {
  await show(
    <>
      <Place />
      <a href="#end">End</a>
      <div style={{ height: 5000 }} />
      <p id="end">The end</p>
    </>,
  )
  window.scrollTo(0, 300)
  await expect.poll(() => window.scrollY).toBe(300)
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  const link = document.querySelector('a')
  link?.click()
  await expect.poll(() => window.scrollY).toBeGreaterThan(3000)
  writeAddressParams({ 'table.orders.search': 'anna' }, 'push')
  window.scrollTo(0, 40)
  history.go(-2)
  await expect.poll(() => window.scrollY).toBe(300)
})

test('back from a row’s page, the row has the keyboard as soon as the table has read it', async () => {
  const Rows = () => {
    const { place } = usePageStep()
    const [isRead, setIsRead] = useState(false)
    return (
      <>
        <Place />
        <button type="button" onClick={() => setIsRead(true)}>
          Read
        </button>
        {isRead && place === '/list' && (
          <table>
            <tbody>
              {['a', 'b'].map((id) => (
                <tr key={id} tabIndex={0} data-orvek-row-key={id}>
                  <td>{id}</td>
                </tr>
              ))}
            </tbody>
          </table>
        )}
      </>
    )
  }
  const { unmount } = await show(<Rows />)
  const read = () => page.getByRole('button', { name: 'Read' }).element() as HTMLElement
  const row = () => document.querySelector<HTMLElement>('[data-orvek-row-key=b]')
  read().click()
  await expect.poll(row).not.toBeNull()
  row()?.focus()
  goToPlace('/order/b')
  await expect.element(place()).toHaveTextContent('/order/b')
  await unmount()
  await show(<Rows />)
  history.back()
  await expect.element(place()).toHaveTextContent('/list')
  expect(restoreLeftOff(history.state.builtPageStep)).toBe(true)
  read().click()
  await expect.poll(() => document.activeElement === row()).toBe(true)
})
