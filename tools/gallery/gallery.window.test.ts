import { globSync } from 'node:fs'
import { join } from 'node:path'
import { realSide } from '@quendal/window-layer/testing/real-side'
import {
  HEARD,
  type ReadNode,
  readAll,
  startAccessibility,
  startScreenReader,
} from '@quendal/window-layer/testing/screen-reader'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { beforeAll, expect, test } from 'vitest'
import { type GalleryServer, startGallery } from './server'

const { start, desktop } = realSide()
let gallery: GalleryServer
beforeAll(async () => {
  gallery = await startGallery({ port: 0, watches: false })
  return () => gallery.close()
})

// Those with the most controls that show only an icon. `ORVEK_SECTIONS='*/*' ./test gallery.window` asks for all, which
// takes half an hour, and 'forms/*' for those of one group.
const SAMPLE = '{buttons/buttons,forms/dates,content/tables,layout/sidebars}'

const files = globSync(`${process.env.ORVEK_SECTIONS ?? SAMPLE}.tsx`, { cwd: join(import.meta.dirname, 'sections') })
const sections = files.filter((file) => !file.includes('.test.')).map((file) => file.replace('.tsx', ''))
const groups = Map.groupBy(sections.sort(), (section) => section.split('/')[0] ?? '')

const CONTROLS = /button|link|check box|entry|combo box|slider|menu item|page tab/

/** Each control without a name, by its role and the last words before it. */
function namelessIn(found: readonly ReadNode[]): string[] {
  const wordsBefore = (at: number) => found.slice(0, at).findLast(({ name, lines }) => name.trim() || lines[0]?.trim())
  return found.flatMap(({ role, name }, at) => {
    if (!CONTROLS.test(role) || name.trim() !== '') return []
    const before = wordsBefore(at)
    return `${role} after "${before?.name.trim() || before?.lines[0]}"`
  })
}

/** Ends once the page has stopped drawing: its contents have come. Some samples never stop, or load for ever. */
const UNTIL_DRAWN = `new Promise((done) => {
  const observer = new MutationObserver(() => {
    clearTimeout(quiet)
    quiet = setTimeout(end, 500)
  })
  const end = () => done(observer.disconnect())
  let quiet = setTimeout(end, 500)
  setTimeout(end, 10_000)
  observer.observe(document, { subtree: true, childList: true, characterData: true })
}).then(() => null)`

const MOST_MS = 150_000

test.for([...groups])(
  'a screen reader can ask for every line of the sections in "%s", and each control has a name',
  { timeout: sections.length * MOST_MS },
  async ([, inGroup]) => {
    await startAccessibility(desktop())
    const { layer } = await start({}, HEARD)
    await startScreenReader(desktop())
    const faults: Record<string, unknown> = {}
    for (const section of inGroup) {
      // A page that has died takes only its own window along.
      const { window, page } = openWindow(layer)
      await page.load(`${gallery.address}?stage=1&section=${section.split('/')[1]}`)
      const isDrawn = () => page.evaluate('document.querySelector("main[data-stage]") !== null')
      await expect.poll(isDrawn, { interval: 500 }).toBe(true)
      await page.evaluate(UNTIL_DRAWN)

      const { found, failed } = await readAll(desktop())
      const nameless = namelessIn(found)
      if (failed) faults[section] = { failed, last: found.slice(-3) }
      else if (nameless.length > 0) faults[section] = nameless
      window.destroy()
    }
    expect(faults).toEqual({})
  },
)
