import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ArtifactErrorMenu, artifactCanvasRenderers, UnreadableArtifact } from './'
import { artifactWord } from './unreadable-artifact'

beforeEach(freshHost)

test('what can’t be drawn is shown with its source, and reported once', async () => {
  const fileBlockIncident = vi.fn()
  const onRetry = vi.fn()
  registerKindHost({ unifiedBlocks: true, fileBlockIncident })
  const card = (reason: string) => (
    <UnreadableArtifact canvasType="math_problem" source="2 +" {...{ reason, onRetry }} />
  )
  const { rerender } = await render(card('Its text could not be read.'))
  await expect.element(page.getByText('This math problem could not be drawn')).toBeVisible()
  await page.getByRole('button', { name: 'Show source' }).click()
  await expect.element(page.getByText('2 +')).toBeVisible()
  await page.getByRole('button', { name: 'Try again' }).click()
  expect(onRetry).toHaveBeenCalledOnce()
  await rerender(card('It still could not be read.'))
  expect(fileBlockIncident.mock.calls).toEqual([
    [expect.objectContaining({ blockType: 'artifact:math_problem', message: 'Its text could not be read.' })],
  ])
})

test.for([
  ['decision-tree', 'decision tree'],
  ['cloud_computer', 'computer'],
  ['Tide__clock- face', 'tide clock face'],
  [' _-', 'item'],
])('people call a "%s" a %s', ([canvasType = '', word]) => {
  expect(artifactWord(canvasType)).toBe(word)
})

test('the application’s menu of a failure is drawn where there is one', async () => {
  const { container } = await render(<ArtifactErrorMenu error="No tide." />)
  expect(container.textContent).toBe('')
  artifactCanvasRenderers().ErrorMenu = ({ error }) => <p>{`Report: ${error}`}</p>
  await render(<ArtifactErrorMenu error="No tide." />)
  await expect.element(page.getByText('Report: No tide.')).toBeVisible()
  artifactCanvasRenderers().ErrorMenu = undefined
})
