import { BlockEditProvider } from '@quendal/rich-content/artifacts/fields'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { CanvasPresentationProvider } from '@quendal/rich-content/canvas'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

beforeEach(freshHost)

const PIE =
  '{"type": "pie", "title": "Costs", "data": [{"label": "Rent", "value": 70}, {"label": "Food", "value": 30}]}'

test('a chart arrives without a word of its half text, and tells what is wrong with a whole one', async () => {
  const { container, rerender } = await render(
    <ArtifactStageView canvasType="chart" raw='{"type": "ba' isStreamActive />,
  )
  await expect.element(page.getByText('building…')).toBeVisible()
  expect(page.getByRole('alert').elements()).toEqual([])
  await rerender(<ArtifactStageView canvasType="chart" raw='{"type": "bar", "data": []}' />)
  await expect.element(page.getByText('Chart `data` must be a non-empty array of objects.')).toBeVisible()
  await page.getByRole('button', { name: 'Show source' }).click()
  await expect.element(page.getByText('{"type": "bar", "data": []}')).toBeVisible()
  await rerender(<ArtifactStageView canvasType="chart" raw={PIE} />)
  await expect.element(page.getByText('Costs').first()).toBeVisible()
  await expect.poll(() => container.querySelectorAll('[data-pie-label]').length).toBe(2)
})

function Editable() {
  const [source, setSource] = useState(PIE)
  return (
    <BlockEditProvider source={source} replace={(_, next) => setSource(next)}>
      <ArtifactStageView canvasType="chart" raw={source} />
    </BlockEditProvider>
  )
}

test('a press on the legend of a pie changes that row', async () => {
  await render(<Editable />)
  await page.getByRole('button', { name: 'Food' }).click()
  await page.getByRole('textbox').first().fill('Books')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('button', { name: 'Books' })).toBeVisible()
})

test('in an upright canvas bars lie on their side, and their legend below', async () => {
  const { container } = await render(
    <CanvasPresentationProvider value={{ isFullscreen: false, isNarrow: true, width: 360, height: 640 }}>
      <ArtifactStageView canvasType="chart" raw='{"type": "bar", "data": [{"name": "May", "a": 1, "b": 2}]}' />
    </CanvasPresentationProvider>,
  )
  await expect
    .poll(() => container.querySelector('[data-chart-bars=horizontal][data-chart-legend=bottom]'))
    .not.toBeNull()
})
