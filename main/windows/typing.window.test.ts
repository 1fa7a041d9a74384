/*
 * Types with a real keyboard into a page that is still loading, and shows that the words count
 * until the next page replaces it.
 */
import { realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { isTypedIn, noteTyping } from './typing'

const { start, site, desktop } = realSide()

test('what is typed before all of a page has come counts until another page is there', async () => {
  const { layer } = await start()
  const { page } = openWindow(layer)
  noteTyping(page)
  const html = `<!doctype html><textarea autofocus></textarea><iframe src="/late?fault=hang"></iframe>`
  const shown = new Promise((resolve) => page.once('document-ready', () => resolve(null)))
  // Not awaited yet, because the frame's hanging request keeps the load open; the field can be
  // used from 'document-ready' on.
  const loaded = page.load(site().address('/app', { html }))
  await shown
  const onScreen = await desktop().window('A window')
  await desktop().activate(onScreen)
  await desktop().read(onScreen)
  await desktop().type('words')
  await expect.poll(() => page.evaluate('document.querySelector("textarea").value')).toBe('words')
  expect([page.isLoading(), isTypedIn(page)]).toEqual([true, true])
  // Removing the frame lets the load finish, which must not wipe the note: only a navigation does.
  await page.evaluate('document.querySelector("iframe").remove()')
  await loaded
  expect(isTypedIn(page)).toBe(true)
  await page.load(site().address('/next'))
  expect(isTypedIn(page)).toBe(false)
})
