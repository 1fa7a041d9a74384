/*
 * Renders each Mermaid section in a browser, waits until nothing is busy, and checks its
 * accessibility in both themes.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { loadSections } from '../../section-list'
import { Stage } from '../../stage'

/**
 * Awaited at the top, because the tests are made from this list.
 */
const sections = await loadSections(({ id }) => id.startsWith('mermaid-'))

// The theme is a class on the root element, outside the rendered container, and would otherwise
// reach the next test.
afterEach(() => document.documentElement.removeAttribute('class'))

test.for(sections.map((section) => [section.id, section] as const))(
  '%s: everything is drawn in the end, and an accessibility check finds nothing',
  async ([, section]) => {
    const { container } = await render(<Stage sections={[section]} />)
    // Counts anew at each poll.
    const waiting = () => container.querySelectorAll('[aria-busy=true]').length
    await expect.poll(waiting, { timeout: 120_000 }).toBe(0)
    for (const theme of ['light', 'dark']) {
      document.documentElement.className = theme
      expect(await accessibilityProblems(container)).toEqual([])
    }
  },
)
