/*
 * Runs the diff artifact in a browser through the stage, first with two readable texts and then
 * with one that lacks both.
 */
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

beforeEach(freshHost)

test('two texts are compared side by side, then in one list; what can not be read shows its source', async () => {
  const text = '{"title": "Tides", "old": "at four", "new": "at five"}'
  const { container, rerender } = await render(<ArtifactStageView canvasType="diff" raw={text} />)
  await expect.element(page.getByText('Tides')).toBeVisible()
  // Polled, because the comparison is loaded lazily. The inner `ins` marks the changed word alone,
  // not its line.
  await expect.poll(() => container.querySelector('ins ins')?.textContent).toBe('five')
  expect(container.querySelectorAll('tr').length).toBe(1)
  await page.getByRole('button', { name: 'Unified view' }).click()
  await expect.element(page.getByRole('button', { name: 'Split view' })).toBeVisible()
  // The one row of the split view becomes two lines here, the old text and the new.
  expect(container.querySelectorAll('[data-diff-line-type]').length).toBe(2)

  await rerender(<ArtifactStageView canvasType="diff" raw='{"old": ""}' />)
  await expect.element(page.getByText('Diff needs at least one of `old` / `new`.')).toBeVisible()
})
