import type { PagesMessage } from '@quendal/bridges/contract'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { PagesNotice, partArrived } from './pages-notice'

async function drawNotice() {
  let hear = (_message: PagesMessage) => {}
  const reload = vi.fn(async () => {})
  const onPages = (listener: typeof hear) => {
    hear = listener
    return () => {}
  }
  const bridge = { session: async () => null, reload, onPages, pagesVersion: async () => 'v1' }
  Object.assign(window, { companyApp: bridge })
  await render(<PagesNotice />)
  hear({ waiting: 'parts/chart.js' })
  await expect.element(page.getByText(/^Getting part of this app\./)).toBeVisible()
  return { hear, reload }
}

afterEach(() => {
  partArrived()
  Reflect.deleteProperty(window, 'companyApp')
})

test('a page that waits for a part takes a newer version without asking', async () => {
  const { hear, reload } = await drawNotice()
  hear({ installed: 'v2' })
  expect(reload).toHaveBeenCalledOnce()
})

test('once its part has arrived it only offers Reload', async () => {
  const { hear, reload } = await drawNotice()
  hear({ arrived: 'parts/chart.js' })
  await expect.element(page.getByText(/^Getting part of this app\./)).not.toBeInTheDocument()
  hear({ installed: 'v2' })
  await expect.element(page.getByText(/^This app was updated\./)).toBeVisible()
  expect(reload).not.toHaveBeenCalled()
  await page.getByRole('button', { name: 'Reload' }).click()
  expect(reload).toHaveBeenCalledOnce()
})
