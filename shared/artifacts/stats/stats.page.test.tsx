import { recordToasts } from '@quendal/kit/testing/recording-host'
import { BlockEditProvider } from '@quendal/rich-content/artifacts/fields'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

beforeEach(freshHost)

function Editable() {
  const [source, setSource] = useState(
    '{"title": "June", "stats": [{"label": "Guests", "value": "120", "change": "−3%"}]}',
  )
  return (
    <BlockEditProvider source={source} replace={(_, next) => setSource(next)}>
      <ArtifactStageView canvasType="stats" raw={source} />
    </BlockEditProvider>
  )
}

test('a figure is changed where it stands; broken ones say what is wrong', async () => {
  const { rerender } = await render(<Editable />)
  await page.getByRole('button', { name: /Guests/ }).click()
  await page.getByRole('textbox').nth(1).fill('130')
  await userEvent.keyboard('{Enter}{Escape}')
  await expect.element(page.getByText('130')).toBeVisible()
  await rerender(<ArtifactStageView canvasType="stats" raw='{"stats": []}' />)
  await expect.element(page.getByText('Stats `stats` must be a non-empty array.')).toBeVisible()
})

test('what they were written as is copied, which both a notice and the button say', async () => {
  const toasts = recordToasts()
  await render(<Editable />)
  await page.getByRole('button', { name: 'Copy source' }).click()
  await expect.element(page.getByRole('button', { name: 'Copied' })).toBeVisible()
  expect(toasts).toEqual([['success', 'Text copied to clipboard!', undefined]])
})
