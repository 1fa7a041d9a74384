/*
 * Draws the gallery's sections in a browser page and expects the accessibility check to find
 * nothing. The first test takes each section in both themes, then repeats the check in each accent
 * for the texts that `accentedTexts` finds. The second follows the steps in `OVERLAYS` and checks
 * only what they added to the body. Theme and accent sit on the root element, which the tests
 * share, so `beforeEach` returns a clean-up that takes them off again.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { atRest, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { beforeEach, expect, test } from 'vitest'
import { type Locator, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { accentedTexts } from './accented-texts'
import { ACCENT_IDS, applyAccent } from './accents'
import { loadSections } from './section-list'
import { Stage } from './stage'

const sections = await loadSections()

beforeEach(() => {
  const still = document.createElement('style')
  // With nothing moving or fading, a check can't meet a half-transparent text whose contrast is
  // low only for a moment.
  still.textContent = '* { animation: none !important; transition: none !important }'
  document.head.append(still)
  return () => {
    still.remove()
    document.documentElement.removeAttribute('class')
    applyAccent(document.documentElement, '')
  }
})

// `id` is also put beside `section` so that `$id` in the title finds it. Three sections in two
// themes would make six tests.
test.for(['light', 'dark'].flatMap((theme) => sections.map((section) => ({ theme, id: section.id, section }))))(
  '$id draws in $theme, and an accessibility check finds nothing, whatever the accent',
  { timeout: 120_000 },
  async ({ theme, section }) => {
    document.documentElement.className = theme
    const { container } = await render(<Stage sections={[section]} />)
    // `undefined` means that no element carries the mark; otherwise the failed comparison prints
    // the section's own failure text.
    expect(container.querySelector('[data-section-failure]')?.textContent).toBeUndefined()
    expect(await accessibilityProblems(container)).toEqual([])

    const texts = accentedTexts(container)
    for (const accent of texts.length > 0 ? ACCENT_IDS : []) {
      applyAccent(document.documentElement, accent)
      // The accent stands in front on both sides, so that a failure says in which accent the
      // problems arose.
      expect([accent, ...(await accessibilityProblems(texts))]).toEqual([accent])
    }
  },
)

const control = (name: string): Locator =>
  page
    .getByRole('button', { name, exact: true })
    .or(page.getByRole('combobox', { name, exact: true }))
    .or(page.getByRole('menuitem', { name, exact: true }))

const press = async (name: string) => (await atRest(control(name))).click()
const hover = async (name: string) => (await atRest(control(name))).hover()
// No real right-click: the driver never lets go of that button, and every later click would fail.
const openMenu = async (name: string) => sendPointer(await atRest(control(name)), 'contextmenu')

/** One overlay of each kind: the section that has it, and what opens it. */
const OVERLAYS: Record<string, [section: string, ...steps: (() => Promise<void>)[]]> = {
  'a floating window': ['dialogs', () => press('Window')],
  'a modal dialog': ['dialogs', () => press('Modal')],
  'a question': ['dialogs', () => press('Question')],
  'a sheet': ['dialogs', () => press('Sheet right')],
  'a drawer': ['drawers', () => press('bottom, adaptive')],
  'a bottom sheet': ['drawers', () => press('Glass')],
  'a popover': ['popovers', () => press('Side bottom')],
  'a tooltip': ['tips', () => hover('Reading')],
  'a menu and its submenu': ['menus', () => press('Width standard'), () => press('Sort by')],
  'a context menu': ['menus', () => openMenu('Right-click, or press and hold')],
  'a select': ['menus', () => press('Access, default')],
  'an item menu and what a submenu draws': ['item-menus', () => press('As a dropdown'), () => press('Rename')],
  "an item menu's drawer": ['item-menus', () => press('As a drawer'), () => press('Rename')],
  'a command palette': ['commands', () => press('Open the palette')],
  'a command picker': ['commands', () => press('Pick')],
  'a hover card': ['peek-surfaces', () => hover('Plain hover card')],
  "a peek's hover card": ['peek-surfaces', () => hover('Hover card')],
  "a peek's popover": ['peek-surfaces', () => press('Popover')],
  "a peek's window": ['peek-surfaces', () => press('Window')],
  "a peek's sheet": ['peek-surfaces', () => press('Sheet')],
  'a notice': ['notices', () => press('Buttons')],
}

test.for(Object.entries(OVERLAYS))('with %s open, an accessibility check finds nothing', async ([, [id, ...steps]]) => {
  pretendMouse()
  await render(<Stage sections={sections.filter((section) => section.id === id)} />)
  // A copy, since `children` is a live collection and would take in the overlay as well. Within
  // this test the name hides the imported `page`, which `control` still uses.
  const page = new Set(document.body.children)
  for (const step of steps) await step()
  // Asked anew at each use, because an overlay may add its elements late.
  const opened = () => [...document.body.children].filter((element) => !page.has(element))
  // The overlay may appear after the last step has returned, and checking an empty list would
  // prove nothing.
  await expect.poll(opened).not.toEqual([])
  for (const theme of ['light', 'dark']) {
    document.documentElement.className = theme
    expect(await accessibilityProblems(opened())).toEqual([])
  }
})
