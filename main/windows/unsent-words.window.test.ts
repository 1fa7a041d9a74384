/*
 * Checks in real windows what counts as somebody's unsent words. The first test runs the field
 * script alone over bare markup; the others go through `holdsWords` with a real mouse, so the
 * notes on typing and use take part as well.
 */
import { realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { holdsWords, noteTyping } from '.'
import { FILLED_FIELD_SCRIPT } from './unsent-words'

const { start, site, desktop } = realSide()

test('only what somebody has written keeps a page open, and nothing else that it has for them', async () => {
  const { page } = openWindow((await start()).layer)
  const holds = async (html: string) => {
    await page.load(site().address('/', { html }))
    return page.evaluate(FILLED_FIELD_SCRIPT, 'apart')
  }
  // Each of these is left out by a rule of its own, such as the blank textarea, whose value trims
  // to nothing. The cases below are appended to them, so a true can only come from the added
  // field.
  const others =
    '<input type="checkbox"><input type="color"><input type="submit" value="Send"><p contenteditable="false">Hello Ada</p><textarea> </textarea><input type="search" value="Dear"><form data-applet-sent><textarea>Dear</textarea></form><iframe></iframe>'
  expect(await holds(others)).toBe(false)
  // A query does not enter a shadow root, so this one is found only if the script calls itself on
  // it.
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

/** A page, and the mouse on it: 30 points from its left, and as far from its top as is said. */
async function pageForMouse(html: string) {
  const { layer } = await start()
  const { page } = openWindow(layer)
  noteTyping(page)
  await page.load(site().address('/', { html }))
  // The list and the label begin 50 points down, so a press at 100 hits them in one test and a
  // press at 20 passes above.
  async function press(fromTop: number, button: number): Promise<void> {
    const window = await desktop().window('A window')
    await desktop().activate(window)
    const { x, y } = await desktop().areaOf(window)
    await desktop().run('xdotool', 'mousemove', x + 30, y + fromTop, 'click', button)
  }
  return { page, press, holds: () => holdsWords(layer.clock, page) }
}

test('what somebody has pasted by the mouse alone keeps its page open too', async () => {
  const { page, press, holds } = await pageForMouse(
    '<!doctype html><input value="Ada"><textarea style="position: fixed; inset: 50px 0 0; width: 100%"></textarea>',
  )
  // The preset "Ada" would satisfy the field script, but nobody has used the page yet, so
  // `holdsWords` answers before running it.
  expect(await holds()).toBe(false)
  await desktop().run('sh', '-c', 'printf Dear | xclip -selection primary >/dev/null 2>&1')
  await press(100, 2)
  await expect.poll(() => page.evaluate('document.querySelector("textarea").value')).toBe('Dear')
  expect(await holds()).toBe(true)
})

test('so does an answer that somebody has chosen in a form by the mouse alone', async () => {
  const { press, holds } = await pageForMouse(
    '<!doctype html><form><input type="radio" name="to" checked><label style="position: fixed; inset: 50px 0 0"><input type="radio" name="to">By post</label></form>',
  )
  await press(20, 1)
  // The page has been used, but the checked button is the preset one, which is no answer.
  expect(await holds()).toBe(false)
  await press(100, 1)
  await expect.poll(holds).toBe(true)
})

const LIST = '<select style="position: fixed; inset: 50px 0 auto; height: 50px"><option>By post<option>By hand</select>'

// The list without a form fails for want of one. The search and the filter do have a submit
// button, so only the rule about searches can turn them down.
test.for([
  ['in a form keeps its page open', `<form onsubmit="return false">${LIST}<button>Send</button></form>`, true],
  ['for what is shown doesn’t', LIST, false],
  ['in a search doesn’t', `<form action="/">${LIST}<button>Show</button></form>`, false],
  ['in a filter doesn’t', `<form method="get">${LIST}<button>Show</button></form>`, false],
] as const)('what somebody has chosen from a list %s', async ([, html, isHeld]) => {
  const { page, press, holds } = await pageForMouse(
    `<!doctype html>${html}<style>button { position: fixed; inset: 150px 0 auto; height: 50px }</style>`,
  )
  const shown = () => desktop().run('xdotool', 'search', '--onlyvisible', '--class', '.')
  const closed = await shown()
  await press(70, 1)
  // The opened list is a window of its own, so a change in the visible windows tells that it can
  // take keys.
  await expect.poll(shown).not.toBe(closed)
  await desktop().run('xdotool', 'key', '--delay', 200, 'Down', 'Return')
  await expect.poll(() => page.evaluate('document.querySelector("select").value')).toBe('By hand')
  expect(await holds()).toBe(isHeld)
  if (!isHeld) return
  await press(170, 1)
  // Sending marks the button as `:user-valid`, which ends the answer's hold. The form's handler
  // keeps the page in place, so no navigation is behind this.
  await expect.poll(holds).toBe(false)
})
