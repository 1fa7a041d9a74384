/*
 * Renders two pieces of rich content at each level, together with two gallery sections, and then
 * judges the page by its placeholders and by what reached the console. The late parts and the
 * sections load at module level, so the test's own time goes to drawing. Listening starts before
 * the render, because names can already be missed in the first pass.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { loadBlockRendererPart, loadChatMarkdown } from '@quendal/rich-content/late-parts'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { loadSections } from '../../section-list'
import { Stage } from '../../stage'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

// These bring hundreds of modules. On a busy computer they would use up the time in which the page has to settle.
await Promise.all([loadBlockRendererPart(), loadChatMarkdown()])
const sections = await loadSections(({ id }) => ['blocks', 'variables-and-tasks'].includes(id))

const LEVELS = ['inline', 'standard', 'full'] as const

test('without a host all is drawn, each missing name is said once, and only what throws on purpose is an error', async () => {
  const { warn } = heardConsole()
  const errors: string[] = []
  vi.spyOn(console, 'error').mockImplementation((...parts) => void errors.push(parts.map(String).join(' ')))
  const { container } = await render(
    <>
      {LEVELS.map((level) => (
        <div key={level}>
          <RichContent level={level} source={'High tide **at four**, {{guest_name}}'} />
          <RichContent level={level} source="Low tide *at ten*" />
        </div>
      ))}
      <Stage sections={sections} />
    </>,
  )
  // The checks below read a settled page: while a placeholder remains, more warnings or failures
  // may still come.
  await expect
    .poll(() => container.querySelectorAll('[data-rich-content-host-loading], [data-block-staged]').length)
    .toBe(0)
  expect(container.querySelectorAll('[data-section-failure]').length).toBe(0)

  // A line holding `registered no "StandardLevel"` gives `StandardLevel`; one that does not match
  // gives `[]`, which `flatMap` drops.
  const missing = warn.flatMap((line) => /registered no "([^"]+)"/.exec(String(line))?.[1] ?? [])
  expect(missing).toContain('StandardLevel')
  // A `Set` keeps first occurrences in order, so `['A', 'B', 'A']` would be compared with `['A',
  // 'B']` and fail.
  expect(missing).toEqual([...new Set(missing)])
  // An empty list would also pass the next check, so this proves that errors were heard at all.
  expect(errors.length).toBeGreaterThan(0)
  expect(errors.filter((line) => !line.includes('throws on purpose'))).toEqual([])
})
