// The worker as it is built: only there its parts are files, and the policy of built pages holds.
import { join } from 'node:path'
import { localSettings } from '@quendal/settings'
import { inPage, realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { build } from 'vite'
import { expect, test } from 'vitest'
import { CONTENT_POLICY } from '../../../../../main/built/built-form'
import { pageConfigFor } from '../../../../../tools/build/target'
import type { ColouringPage } from './testing/colouring-page/main'

/**
 * The page's own script puts `colouring` on its window, so the name has a value only in there.
 * Here it gives types to the functions that are evaluated in the page.
 */
declare const colouring: ColouringPage

const { start, desktop } = realSide()

test('a built page colours code of several languages, in both themes', async () => {
  // It is deleted together with the desktop's folder.
  const folder = join(desktop().home, 'colouring-page')
  const root = join(import.meta.dirname, 'testing/colouring-page')
  await build(pageConfigFor({ outFolder: folder, settings: localSettings(1) }, { root }))
  const { layer } = await start()
  layer.ownFiles.allow(folder, { contentPolicy: CONTENT_POLICY })
  const { page } = openWindow(layer)
  await page.loadFile(join(folder, 'index.html'))
  // The page's script sets the global in its own time, so the first call has to wait for it.
  await expect.poll(() => page.evaluate('typeof colouring')).toBe('object')
  for (const [code, language, theme] of [
    ['let a = "b"', 'ts', 'orvek'],
    ['def a(): return "b"', 'python', 'github'],
    ['let c = "d"', 'ts', 'github'],
  ] as const) {
    // The page counts distinct light colours, and a missing colour counts as one of them. So a
    // number above 2 needs at least two real colours, which code left plain can't reach.
    expect(await inPage(page, (...asked) => colouring.colour(...asked), code, language, theme)).toBeGreaterThan(2)
  }
})
