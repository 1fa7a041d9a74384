import { realSide } from '@quendal/window-layer/testing/real-side'
import { HEARD, readAll, startAccessibility, startScreenReader } from '@quendal/window-layer/testing/screen-reader'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, onTestFinished, test } from 'vitest'
import { startGallery } from './server'

const { start, desktop } = realSide()

const CONTROLS = /button|link|check box|entry|combo box|slider|menu item|page tab/

test('a screen reader can ask for every line of every piece, and each control has a name', {
  timeout: 600_000,
}, async () => {
  await startAccessibility(desktop())
  const gallery = await startGallery({ port: 0 })
  onTestFinished(() => gallery.close())
  const { layer } = await start({}, HEARD)
  await startScreenReader(desktop())
  const { page } = openWindow(layer)
  await page.load(`${gallery.address}?stage=1`)
  const isDrawn = () => page.evaluate('document.querySelector("main[data-stage]") !== null')
  await expect.poll(isDrawn, { timeout: 300_000, interval: 500 }).toBe(true)

  const { found, failed } = await readAll(desktop())
  expect({ failed, last: failed && found.slice(-3) }).toEqual({})
  expect(found.length).toBeGreaterThan(1000)
  expect(found.filter(({ role, name }) => CONTROLS.test(role) && name.trim() === '')).toEqual([])
})
