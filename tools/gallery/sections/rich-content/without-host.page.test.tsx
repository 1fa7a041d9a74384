import { heardConsole } from '@quendal/kit/testing/console'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { loadSections } from '../../section-list'
import { Stage } from '../../stage'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

const sections = await loadSections(({ id }) => ['texts', 'blocks', 'variables-and-tasks'].includes(id))

test('without a host all is drawn, each missing name is said once, and only what throws on purpose is an error', async () => {
  const { warn } = heardConsole()
  const errors: string[] = []
  vi.spyOn(console, 'error').mockImplementation((...parts) => void errors.push(parts.map(String).join(' ')))
  const { container } = await render(<Stage sections={sections} />)
  await expect
    .poll(() => container.querySelectorAll('[data-rich-content-host-loading], [data-block-staged]').length)
    .toBe(0)
  expect(container.querySelectorAll('[data-section-failure]').length).toBe(0)

  const missing = warn.flatMap((line) => /registered no "([^"]+)"/.exec(String(line))?.[1] ?? [])
  expect(missing).toContain('StandardLevel')
  expect(missing).toEqual([...new Set(missing)])
  expect(errors.length).toBeGreaterThan(0)
  expect(errors.filter((line) => !line.includes('throws on purpose'))).toEqual([])
})
