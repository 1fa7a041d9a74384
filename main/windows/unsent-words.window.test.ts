import { realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { FILLED_FIELD_SCRIPT } from '.'

const { start, site } = realSide()

test('only what somebody has written keeps a page open, and nothing else that it has for them', async () => {
  const { page } = openWindow((await start()).layer)
  const holds = async (html: string) => {
    await page.load(site().address('/', { html }))
    return page.evaluate(FILLED_FIELD_SCRIPT, 'apart')
  }
  const others =
    '<input type="checkbox"><input type="color"><input type="submit" value="Send"><p contenteditable="false">Hello Ada</p><textarea> </textarea><input type="search" value="Dear"><iframe></iframe>'
  expect(await holds(others)).toBe(false)
  const inOwnElement = '<p><template shadowrootmode="open"><input value="Dear"></template></p>'
  const fields = [
    '<textarea disabled>Dear</textarea>',
    '<p contenteditable>Dear</p>',
    '<input value="Dear">',
    inOwnElement,
  ]
  for (const written of fields) expect(await holds(others + written), written).toBe(true)

  // Nobody can look into the frame of another site.
  expect(await holds(others)).toBe(false)
  await page.evaluate('document.querySelector("iframe").focus()')
  expect(await page.evaluate(FILLED_FIELD_SCRIPT, 'apart')).toBe(true)
})
