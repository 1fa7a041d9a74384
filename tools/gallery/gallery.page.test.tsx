import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { loadSections } from './section-list'
import { Stage } from './stage'

const sections = await loadSections()

afterEach(() => document.documentElement.removeAttribute('class'))

test.for(['light', 'dark'].flatMap((theme) => sections.map((section) => ({ theme, id: section.id, section }))))(
  '$id draws in $theme, and an accessibility check finds nothing',
  { timeout: 120_000 },
  async ({ theme, section }) => {
    document.documentElement.className = theme
    const { container } = await render(<Stage sections={[section]} />)
    expect(container.querySelector('[data-section-failure]')?.textContent).toBeUndefined()
    expect(await accessibilityProblems(container)).toEqual([])
  },
)
