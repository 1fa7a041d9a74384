import { whenStill } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { loadSections } from '../../section-list'
import { Stage } from '../../stage'

const sections = await loadSections(({ id }) => id.startsWith('diagram-') || id === 'visual-maps')

afterEach(() => document.documentElement.removeAttribute('class'))

test.for(sections.map((section) => [section.id, section] as const))(
  '%s: an accessibility check finds nothing',
  async ([, section]) => {
    const { container } = await render(<Stage sections={[section]} />)
    // A map that still arrives waits for its text, and a diagram shows itself once it is arranged.
    const waits = '.size-full[aria-busy=true], p[aria-busy=true], [data-graph-opening]'
    const waiting = () => container.querySelectorAll(waits).length
    await expect.poll(waiting, { timeout: 120_000 }).toBe(0)
    // Graphs say that they are still being arranged. The check waits until these words have gone.
    await expect.poll(() => container.textContent, { timeout: 120_000 }).not.toContain('Checking layout')
    for (const theme of ['light', 'dark']) {
      document.documentElement.className = theme
      await whenStill()
      expect(await accessibilityProblems(container)).toEqual([])
    }
  },
)
