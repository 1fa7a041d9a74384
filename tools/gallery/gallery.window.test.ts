import { realSide } from '@quendal/window-layer/testing/real-side'
import { HEARD, readAll, startAccessibility, startScreenReader } from '@quendal/window-layer/testing/screen-reader'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { beforeAll, expect, test } from 'vitest'
import { type GalleryServer, startGallery } from './server'

const { start, desktop } = realSide()
let gallery: GalleryServer
beforeAll(async () => {
  gallery = await startGallery({ port: 0 })
  return () => gallery.close()
})

/** Those with the most controls that show only an icon. */
const SECTIONS = ['buttons', 'dates', 'tables', 'sidebars']

const CONTROLS = /button|link|check box|entry|combo box|slider|menu item|page tab/

test.for(SECTIONS)(
  'a screen reader can ask for every line of "%s", and each control has a name',
  {
    timeout: 200_000,
  },
  async (section) => {
    await startAccessibility(desktop())
    const { layer } = await start({}, HEARD)
    await startScreenReader(desktop())
    const { page } = openWindow(layer)
    await page.load(`${gallery.address}?stage=1&section=${section}`)
    const isDrawn = () => page.evaluate('document.querySelector("main[data-stage]") !== null')
    await expect.poll(isDrawn, { timeout: 90_000, interval: 500 }).toBe(true)

    const { found, failed } = await readAll(desktop())
    expect({ failed, last: failed && found.slice(-3) }).toEqual({})
    expect(found.filter(({ role, name }) => CONTROLS.test(role) && name.trim() === '')).toEqual([])
  },
)
