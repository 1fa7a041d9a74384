import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import DiagramArtifact from './'
import { DiagramFromSource } from './diagram-from-source'

const TEXT = JSON.stringify({
  title: 'Rivers',
  layout: { direction: 'LR' },
  nodes: [{ id: 'spring', label: 'Spring', description: 'High in the *hills*' }, { id: 'sea' }],
  edges: [{ source: 'spring', target: 'sea' }],
})

beforeEach(() => {
  freshHost()
  registerKindHost({ unifiedBlocks: true })
})

test('a diagram waits for its whole text, then arranges itself, and can be read as an outline', async () => {
  const { rerender } = await render(<DiagramArtifact raw={TEXT.slice(0, 40)} isStreamActive />)
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
  await rerender(<DiagramArtifact raw={TEXT} />)
  const left = (name: string) => page.getByTitle(name, { exact: true }).element().getBoundingClientRect().left
  await expect.element(page.getByTitle('Spring')).toBeVisible()
  await expect.poll(() => left('sea') - left('Spring')).toBeGreaterThan(200)

  const outline = page.getByRole('button', { name: 'Outline' })
  await expect.element(outline).toHaveAttribute('aria-expanded', 'false')
  await outline.click()
  await expect.element(page.getByText('High in the hills')).toBeVisible()
})

test('an artifact that is no diagram shows what was written, and a blank one nothing', async () => {
  const { container, rerender } = await render(<DiagramArtifact raw="" mode="canvas" />)
  expect(container.textContent).toBe('')
  await rerender(<DiagramArtifact raw="boxes and lines" mode="canvas" />)
  await expect.element(page.getByText('Its text could not be read.')).toBeVisible()
})

test('in a canvas there is the diagram alone', async () => {
  await render(<DiagramArtifact raw={TEXT} mode="canvas" />)
  await expect.element(page.getByTitle('Spring')).toBeVisible()
  expect(page.getByRole('button', { name: 'Outline' }).elements()).toEqual([])
})

test('a block of an answer shows its source where that is no diagram', async () => {
  const place = { messageId: 'm', conversationId: 'c', blockIndex: 0 }
  await render(<DiagramFromSource source="boxes and lines" {...place} />)
  await expect.element(page.getByText('boxes and lines')).toBeVisible()
})
