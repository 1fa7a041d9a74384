import { named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { useEffect, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { cleanup, render } from 'vitest-browser-react'
import type { AppletPage } from '../../contract'
import { AppletFrame } from '../frame/applet-frame'
import { type PretendHost, pretendHost } from '../testing/pretend-host'
import { WritingBox } from '../writing-box/writing-box'
import { Link } from './link'
import { navigate } from './navigation'
import { Pages, type PagesProps } from './pages'
import { usePage } from './use-page'

beforeEach(() => localStorage.clear())

const PAGES: readonly AppletPage[] = [
  { path: '/', title: 'Orders', file: 'orders' },
  { path: '/orders/:id', title: '', file: 'order', parent: '/' },
  { path: '/stock', title: '', file: 'stock' },
]

function hostAt(path: readonly string[] = []): PretendHost {
  const host = pretendHost({ record: { pages: PAGES } })
  let route = { path, params: {} }
  host.channel.nav.current = async () => route
  host.channel.nav.go = async (to) => {
    route = { path: to.split('/').filter(Boolean), params: {} }
    host.emit('nav', route)
  }
  return host
}

function Order() {
  const { params } = usePage()
  const [note, setNote] = useState('')
  const [isRead, setIsRead] = useState(false)
  useEffect(() => {
    const reading = setTimeout(() => setIsRead(true))
    return () => clearTimeout(reading)
  }, [])
  if (!isRead) return <p>Opening…</p>
  return (
    <>
      <h2>Order {params.id}</h2>
      <WritingBox key={params.id} label="Note" value={note} onValueChange={setNote} />
      <button type="button" onClick={() => setNote('')}>
        Send
      </button>
    </>
  )
}

function Stock(): never {
  throw new Error('No shelf.')
}

const COMPONENTS = { orders: () => <Link to="/orders/7">The seventh</Link>, order: Order, stock: Stock }

const show = (host: PretendHost, props: PagesProps = {}) =>
  render(
    <AppletFrame host={host.channel}>
      <Pages components={COMPONENTS} {...props} />
    </AppletFrame>,
  )

test('people go from page to page, and a page that stopped is left behind', async () => {
  heardConsole()
  await show(hostAt())
  await page.getByRole('link', { name: 'The seventh' }).click()
  await expect.element(page.getByRole('heading', { name: 'Order 7' })).toBeVisible()
  await expect.element(page.getByRole('tab', { name: 'Orders' })).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('tab', { name: 'Stock' }).click()
  await expect.element(page.getByText('This part stopped: No shelf.')).toBeVisible()
  await navigate('/orders/8')
  await expect.element(page.getByRole('heading', { name: 'Order 8' })).toBeVisible()
})

test('whoever opens a page by keyboard is at its heading, and who changes tabs stays there', async () => {
  await show(hostAt())
  const tab = page.getByRole('tab', { name: 'Orders' })
  const link = page.getByRole('link', { name: 'The seventh' })
  await expect.element(link).toBeVisible()
  link.element().focus()
  await pressTo('{Enter}', page.getByRole('heading', { name: 'Order 7' }))
  await tab.click()
  await expect.element(link).toBeVisible()
  await expect.element(tab).toHaveFocus()
})

test('a path without a page says so', async () => {
  await show(hostAt(['lost', 'place']), { layout: 'sidebar' })
  await expect.element(page.getByText('No page at /lost/place')).toBeVisible()
  await page.getByRole('button', { name: 'Orders' }).click()
  await expect.element(page.getByRole('link', { name: 'The seventh' })).toBeVisible()
})

test('a typed text is there again after a reload, in its own record alone, until it was sent', async () => {
  const note = () => named('textbox', 'Note')
  await show(hostAt(['orders', '7']))
  await note().fill('Ring twice')
  await cleanup()
  await show(hostAt(['orders', '8']))
  await expect.element(page.getByRole('heading', { name: 'Order 8' })).toBeVisible()
  await expect.element(note()).toHaveValue('')
  await cleanup()

  await show(hostAt(['orders', '7']))
  await expect.element(note()).toHaveValue('Ring twice')
  await note().fill('Ring three times')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect.poll(() => localStorage.length).toBe(1)
  await cleanup()
  await show(hostAt(['orders', '7']))
  await expect.element(note()).toHaveValue('')
})
