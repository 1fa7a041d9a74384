import { NoticeHost } from '@quendal/design-system/notice-cards'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { show } from '../../testing/in-page'
import { copyPressedPhones } from './phone-links'

test('a person’s press on a phone number copies it and says so, and a page’s own press does nothing', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(copyPressedPhones())
  await show(
    <>
      <a href="tel:+12065550100;ext=12">Call us</a>
      <NoticeHost />
    </>,
  )
  const link = page.getByRole('link', { name: 'Call us' })
  // The test's page must not leave for the address.
  const stay = (event: Event) => event.preventDefault()
  window.addEventListener('click', stay)
  onTestFinished(() => window.removeEventListener('click', stay))
  ;(link.element() as HTMLElement).click()
  expect(writeText).not.toHaveBeenCalled()
  await link.dblClick()
  await expect.element(page.getByText('Copied +12065550100')).toBeVisible()
  expect(writeText.mock.calls).toEqual([['+12065550100']])
})
