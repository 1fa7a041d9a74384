import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { show } from '../testing/in-page'
import { BottomBar } from './bottom-bar'

test('bars at the bottom hide neither each other nor what has the keyboard', async () => {
  await show(
    <div style={{ height: 3000, paddingTop: 1500 }}>
      <button type="button">Pay</button>
      <BottomBar>Getting a part</BottomBar>
      <BottomBar>Updated</BottomBar>
    </div>,
  )
  const bottomOf = (words: string) => page.getByText(words).element().getBoundingClientRect().bottom
  const topOf = (words: string) => page.getByText(words).element().getBoundingClientRect().top
  await expect.element(page.getByText('Updated')).toBeVisible()
  expect(bottomOf('Getting a part')).toBeLessThanOrEqual(topOf('Updated'))

  await expect
    .poll(() => {
      page.getByText('Pay').element().scrollIntoView({ block: 'nearest' })
      return bottomOf('Pay') <= topOf('Getting a part')
    })
    .toBe(true)
})
