import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import KindFrames from '../../../../tools/gallery/sections/rich-content/kind-frames'

const asksBeforeLeaving = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

test('a tick made offline is still there when its message comes back, and is saved once when the network does', async () => {
  await render(<KindFrames />)
  const press = (name: string) => page.getByRole('button', { name }).click()
  const potatoes = page.getByRole('checkbox', { name: 'Four potatoes' })
  await press('Network offline')
  expect(asksBeforeLeaving()).toBe(false)
  await potatoes.click()
  await expect.poll(asksBeforeLeaving).toBe(true)
  await press('Leave the message')
  await expect.element(potatoes).not.toBeInTheDocument()
  await press('Come back')
  await expect.element(potatoes).toBeChecked()
  await expect.element(page.getByText('Writes to the database: 0')).toBeVisible()

  await press('Network online')
  await expect.element(page.getByText('The database has this list.')).toBeVisible()
  await expect.poll(asksBeforeLeaving).toBe(false)
  await press('Leave the message')
  await press('Come back')
  await expect.element(potatoes).toBeChecked()
  await expect.element(page.getByText('Writes to the database: 1')).toBeVisible()
})
