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

test('ten answers with six diagrams each show all of them, and the worker answers each request once', async () => {
  // It is deleted together with the desktop's folder.
  const folder = join(desktop().home, 'drawing-page')
  const root = join(import.meta.dirname, 'testing/drawing-page')
  await build(pageConfigFor({ outFolder: folder, settings: localSettings(1) }, { root }))
  const { layer } = await start()
  layer.ownFiles.allow(folder, { contentPolicy: CONTENT_POLICY })
  const { page } = openWindow(layer)
  await page.loadFile(join(folder, 'index.html'))
  await expect.poll(() => page.evaluate('typeof drawing')).toBe('object')
  const words = ['Apples', 'Pears', 'Plums', 'Cherries', 'Figs', 'Dates']
  const texts = [
    'flowchart TD\n  A[Apples]',
    'sequenceDiagram\n  A->>B: Pears',
    'pie\n  "Plums" : 1',
    'mindmap\n  Cherries',
    'stateDiagram-v2\n  Figs --> [*]',
    'timeline\n  2026 : Dates',
  ]
  for (let answer = 0; answer < 10; answer += 1) {
    const drawings = await inPage(page, (sources) => Promise.all(sources.map((source) => drawing.draw(source))), texts)
    expect(drawings.map((svg) => words.filter((word) => svg.includes(word)))).toEqual(words.map((word) => [word]))
  }
  const requests = Array.from({ length: 10 * texts.length }, (_, at) => at + 1)
  expect(await inPage(page, () => drawing.told)).toEqual(requests.flatMap((id) => [`${id} begun`, `${id} drawn`]))
})
