/*
 * Crashes a home page, a strip and a built page twice in a row and counts the loads that follow,
 * covering both the revival at once and the one held back until focus.
 */
import { expect, test } from 'vitest'
import { copiesOnPlatform } from '../testing/start-copy'

const { withAda } = copiesOnPlatform()

test('the home, a strip and a built page come back when their process dies; the second time, at the next focus', async () => {
  const copy = await withAda([])
  await copy.open('order-desk', 'built')
  await copy.askStrip('order-desk', 'strip:open', true, { width: 300, height: 400 })
  const pages = [copy.fake.page(copy.homeWindow.page), copy.stripPage('order-desk'), copy.page('order-desk')]
  const before = pages.map(({ seen }) => seen.loads.length)
  const newLoads = () => pages.map(({ seen }, index) => seen.loads.length - (before[index] ?? 0))
  async function crashAll(): Promise<void> {
    for (const page of pages) await page.crash()
    await copy.settled()
  }

  await crashAll()
  expect({ newLoads: newLoads(), open: copy.appWindow('order-desk').strip?.isOpen() }).toEqual({
    newLoads: [1, 1, 1],
    open: false,
  })
  // This crash falls within ten seconds of the revival, so each load only waits on its window's
  // focus and the counts stay at 1.
  await crashAll()
  expect(newLoads()).toEqual([1, 1, 1])
  await copy.fake.window(copy.homeWindow).focus()
  // One focus of the app's window brings back both its strip and its built page.
  await copy.focus('order-desk')
  expect(newLoads()).toEqual([2, 2, 2])
})
