// The drawing worker as it is built: only there its parts are files that may import each other.
import { join } from 'node:path'
import { localSettings } from '@quendal/settings'
import { inPage, realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { build } from 'vite'
import { expect, test } from 'vitest'
import { CONTENT_POLICY } from '../../../../main/built/built-form'
import { pageConfigFor } from '../../../../tools/build/target'
import type { DrawingPage } from './testing/drawing-page/main'

declare const drawing: DrawingPage

const { start, desktop } = realSide()

test('each text gets its own drawing, and one answer', async () => {
  // It is deleted together with the desktop's folder.
  const folder = join(desktop().home, 'drawing-page')
  const root = join(import.meta.dirname, 'testing/drawing-page')
  await build(pageConfigFor({ outFolder: folder, settings: localSettings(1) }, { root }))
  const { layer } = await start()
  layer.ownFiles.allow(folder, { contentPolicy: CONTENT_POLICY })
  const { page } = openWindow(layer)
  await page.loadFile(join(folder, 'index.html'))
  await expect.poll(() => page.evaluate('typeof drawing')).toBe('object')
  const texts = [
    'flowchart TD\n  A[Apples]',
    'sequenceDiagram\n  A->>B: Pears',
    'pie\n  "Plums" : 1',
    'mindmap\n  Cherries',
  ]
  for (const text of texts) {
    const word = text.match(/Apples|Pears|Plums|Cherries/)?.[0]
    expect(await inPage(page, (source) => drawing.draw(source), text)).toContain(word)
  }
  expect(await inPage(page, () => drawing.told)).toEqual(
    texts.flatMap((_, at) => [`${at + 1} begun`, `${at + 1} drawn`]),
  )
})
