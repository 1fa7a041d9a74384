import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { atRest, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems, colorProblems } from '@quendal/testing/accessibility'
import { beforeEach, expect, test } from 'vitest'
import { type Locator, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { accentedTexts } from '../accented-texts'
import { ACCENT_IDS, applyAccent } from '../accents'
import { loadSections, type WantedSections } from '../section-list'
import { Stage } from '../stage'

/** Each by its name: the section that has it, and what opens it. */
type Overlays = Record<string, [section: string, ...steps: (() => Promise<void>)[]]>

/** Tests that an accessibility check finds nothing in the sections, nor in these overlays of theirs. */
export async function checkSections(wanted: WantedSections, overlays: Overlays = {}): Promise<void> {
  const sections = await loadSections(wanted)

  beforeEach(() => {
    const still = document.createElement('style')
    still.textContent = '* { animation: none !important; transition: none !important }'
    document.head.append(still)
    return () => {
      still.remove()
      document.documentElement.removeAttribute('class')
      applyAccent(document.documentElement, '')
    }
  })

  test.for(['light', 'dark'].flatMap((theme) => sections.map((section) => ({ theme, id: section.id, section }))))(
    '$id draws in $theme, and an accessibility check finds nothing, whatever the accent',
    { timeout: 120_000 },
    async ({ theme, section }) => {
      document.documentElement.className = theme
      const { container } = await render(<Stage sections={[section]} />)
      expect(container.querySelector('[data-section-failure]')?.textContent).toBeUndefined()
      expect(await accessibilityProblems(container)).toEqual([])

      let texts: Element[] | undefined
      // A part that loads late may take the place of another.
      const changes = new MutationObserver(() => {
        texts = undefined
      })
      changes.observe(container, { subtree: true, childList: true, characterData: true, attributes: true })
      for (const accent of ACCENT_IDS) {
        texts ??= accentedTexts(container)
        if (texts.length === 0) return
        applyAccent(document.documentElement, accent)
        // Only colours change, but what has loaded late was never checked as a whole.
        const problems = await (accent === ACCENT_IDS.at(-1) ? accessibilityProblems(texts) : colorProblems(texts))
        expect([accent, ...problems]).toEqual([accent])
      }
    },
  )

  test.for(Object.entries(overlays))(
    'with %s open, an accessibility check finds nothing',
    async ([, [id, ...steps]]) => {
      pretendMouse()
      await render(<Stage sections={sections.filter((section) => section.id === id)} />)
      const page = new Set(document.body.children)
      for (const step of steps) await step()
      // What a table opens lies in a layer that stands there from the beginning, and so do the notices.
      const isOpened = (element: Element) =>
        !page.has(element) ||
        (element.matches('[data-slot="mac-look-layer"]') && element.childElementCount > 0) ||
        element.querySelector('[data-slot="notice-card"]') !== null
      const opened = () => [...document.body.children].filter(isOpened)
      await expect.poll(opened).not.toEqual([])
      for (const theme of ['light', 'dark']) {
        document.documentElement.className = theme
        expect(await accessibilityProblems(opened())).toEqual([])
      }
    },
  )
}

const control = (name: string): Locator =>
  page
    .getByRole('button', { name, exact: true })
    .or(page.getByRole('combobox', { name, exact: true }))
    .or(page.getByRole('menuitem', { name, exact: true }))

export const press = async (name: string): Promise<void> => (await atRest(control(name))).click()

export const hover = async (name: string): Promise<void> => (await atRest(control(name))).hover()

// No real right-click: the driver never lets go of that button, and every later click would fail.
export const openMenu = async (name: string): Promise<void> => sendPointer(await atRest(control(name)), 'contextmenu')
