/*
 * Checks how values and texts reach the views of artifacts: first `shownValue` by itself, then
 * pictures and markdown drawn through the stage.
 */
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { shownValue } from '.'

beforeEach(freshHost)

// A value that is no string is answered as it stands, even a falsy one: 0 wins over the text [1].
// The text null is read as JSON and gives null, while hello is no JSON and stays a text.
test.for([
  [{ data: '[1, 2]' }, [1, 2]],
  [{ data: 'hello' }, 'hello'],
  [{ data: 'null' }, null],
  [{ data: '', raw: '[1]' }, null],
  [{ raw: '{"a": 1}' }, { a: 1 }],
  [{ data: 0, raw: '[1]' }, 0],
] as const)('%j holds the value %j', ([given, value]) => {
  expect(shownValue(given)).toEqual(value)
})

const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

test('a picture has the address of its value, else that of its text', async () => {
  const { rerender } = await render(<ArtifactStageView canvasType="image" data={{ url: DOT }} raw="other" />)
  const picture = page.getByRole('img', { name: 'Image' })
  await expect.element(picture).toHaveAttribute('src', DOT)
  // This value has no `url`, so the address comes from the text, and the title names the picture.
  await rerender(<ArtifactStageView canvasType="image" data={{}} raw={DOT} metadata={{ title: 'A dot' }} />)
  await expect.element(page.getByRole('img', { name: 'A dot' })).toHaveAttribute('src', DOT)
})

test('a document is drawn as markdown, and a blank one not at all', async () => {
  const { container, rerender } = await render(<ArtifactStageView canvasType="markdown" raw="# Tides" />)
  await expect.element(page.getByRole('heading', { name: 'Tides' })).toBeVisible()
  await rerender(<ArtifactStageView canvasType="markdown" data=" " raw=" " />)
  await expect.poll(() => container.querySelector('[data-markdown-artifact]')).toBeNull()
})
