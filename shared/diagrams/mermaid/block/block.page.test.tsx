/*
 * Tests the diagram block in a browser with a fake Mermaid library that records the themes it is
 * given and draws the source as plain text. The tests can therefore read from the page which text
 * was drawn, and from `themes` which style won. Both `themes` and `person` are shared by the tests
 * and reset before each one, along with local storage and the host.
 */
import { toast } from '@quendal/kit/notify'
import { IslandBlockOptionsContext } from '@quendal/rich-content/contexts/islands'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { MermaidConfiguration } from '../engine/library'
import { useMermaidPreferences, useSetMermaidPreferences } from '../preferences'
import MermaidBlock from '.'

const themes: unknown[] = []
let person = 'ada'

beforeEach(() => {
  freshHost()
  localStorage.clear()
  themes.length = 0
  person = 'ada'
  registerKindHost({
    unifiedBlocks: true,
    loadMermaid: async () => ({
      // Themes are added in the order in which they are applied, so a test can compare the whole
      // sequence; a configuration without a theme adds nothing.
      initialize: ({ theme }: MermaidConfiguration) => void (theme && themes.push(theme)),
      parse: async () => true,
      async render(id, source) {
        // A text with "people" comes out 9000 wide unless it already runs LR, which gives the
        // block a reason to turn it.
        const width = source.includes('people') && !source.includes(' LR') ? 9000 : 200
        return { svg: `<svg id="${id}" viewBox="0 0 ${width} 100"><text y="50">${source}</text></svg>` }
      },
      registerLayoutLoaders() {},
    }),
    app: { useHostUser: () => ({ id: person }), useThemeMode: () => 'light' },
  })
})
afterEach(() => vi.restoreAllMocks())

/**
 * Opens the menu once and clicks the labels one after another, so a nested entry is named by its
 * path, such as "Diagram style" and then "Theme: base".
 */
const choose = async (...labels: string[]) => {
  await page.getByRole('button', { name: 'More actions' }).click()
  for (const label of labels) await page.getByRole('menuitem', { name: label }).click()
}

test('what the platform says of a diagram goes before its text, and the nearest style wins', async () => {
  const block = (theme: string) => (
    <IslandBlockOptionsContext value={{ theme }}>
      <MermaidBlock
        content="flowchart TD content"
        serverData={{ source: 'flowchart TD server', title: 'Parcels' }}
        metadata={{ mermaid: { theme: 'forest', look: 'sepia' } }}
        artifactVersion={3}
      />
    </IslandBlockOptionsContext>
  )
  const { rerender } = await render(block('neutral'))
  await expect.element(page.getByText('flowchart TD server')).toBeVisible()
  await expect.element(page.getByText('Parcels')).toBeVisible()
  // The version badge appears only above 1.
  await expect.element(page.getByText('v3')).toBeVisible()
  await rerender(block('sepia'))
  // "sepia" is not taken as a theme, so the choice falls from the surrounding options to the
  // metadata's "forest".
  await expect.poll(() => themes).toEqual(['neutral', 'forest'])
  await choose('Diagram style', 'Theme: base')
  // What the person picks in the menu goes before both the options and the metadata.
  await expect.poll(() => themes).toEqual(['neutral', 'forest', 'base'])
})

test('a default style is kept for each person, and never said to be kept where it is not', async () => {
  const [success, error] = [vi.spyOn(toast, 'success'), vi.spyOn(toast, 'error')]
  const { unmount } = await render(<MermaidBlock content="flowchart TD a" metadata={{ theme: 'dark' }} />)
  await choose('Diagram style', 'Save as my default')
  // No binding for storing preferences is registered yet, so the save has to end in the error
  // toast.
  await expect.poll(() => error.mock.lastCall?.[0]).toBe('Diagram style not saved')
  await unmount()

  registerKindHost({ app: { useMermaidPreferences, useSetMermaidPreferences } })
  const again = await render(<MermaidBlock content="flowchart TD a" metadata={{ theme: 'dark' }} />)
  await choose('Diagram style', 'Save as my default')
  await expect.poll(() => success.mock.lastCall?.[0]).toBe('Default diagram style saved')
  await again.unmount()

  // Renders without metadata, so the theme can only come from the person's stored default or the
  // general one. The list is emptied first, so that its last entry belongs to this render.
  const shownTo = async (id: string) => {
    person = id
    themes.length = 0
    const shown = await render(<MermaidBlock content={`flowchart TD ${id}`} />)
    await expect.element(page.getByText(`flowchart TD ${id}`)).toBeVisible()
    await shown.unmount()
    return themes.at(-1)
  }
  // Ada saved "dark" above and gets it back, while Ben has saved nothing and sees "default".
  expect([await shownTo('ben'), await shownTo('ada')]).toEqual(['default', 'dark'])
})

test('only an app that keeps files offers to save there', async () => {
  const offers = async () => {
    const { unmount } = await render(<MermaidBlock content="flowchart TD a" />)
    await page.getByRole('button', { name: 'More actions' }).click()
    await expect.element(page.getByRole('menuitem', { name: 'Export diagram' })).toBeVisible()
    // Counting elements doesn't wait, so the export entry has to be visible first; otherwise a
    // menu that is still closed would also count 0.
    const found = page.getByRole('menuitem', { name: 'Save to my files' }).elements().length
    await unmount()
    return found
  }
  expect(await offers()).toBe(0)
  registerKindHost({ uploadToFiles: async () => ({}) })
  expect(await offers()).toBe(1)
})

test('a wide flowchart runs to the right also when its last words come with its end, until somebody rewrites it', async () => {
  const { rerender } = await render(<MermaidBlock content={'flowchart TD\npeo'} isStreamActive />)
  // "people" is completed in the same update that ends the stream. The block must take this as the
  // end of the arriving text, not as a rewrite, or it would keep TD.
  await rerender(<MermaidBlock content={'flowchart TD\npeople'} />)
  await expect.element(page.getByText('flowchart LR people')).toBeVisible()
  // The stream is over, so this change is a rewrite: the drawing is still 9000 wide, but its
  // direction stays.
  await rerender(<MermaidBlock content={'flowchart TD\nour people'} />)
  await expect.element(page.getByText('flowchart TD our people')).toBeVisible()
})

test('while the text arrives there is nothing to press', async () => {
  const { rerender } = await render(<MermaidBlock content="flowchart TD a" isStreamActive />)
  await expect.element(page.getByText('Drawing', { exact: true })).toBeVisible()
  expect(page.getByRole('button', { name: 'More actions' }).elements()).toEqual([])
  await rerender(<MermaidBlock content="flowchart TD a" />)
  await expect.element(page.getByRole('button', { name: 'More actions' })).toBeVisible()
})
