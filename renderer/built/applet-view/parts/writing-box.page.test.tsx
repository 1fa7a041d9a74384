import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WritingBox } from '.'

test('a box for texts moves nothing when it arrives, and offers no menu', async () => {
  const boxes = [1, 2, 3].map((rows) => (
    <div key={rows}>
      <WritingBox rows={rows} label={`${rows} high`} value="" onValueChange={() => {}} />
    </div>
  ))
  const { container } = await render(boxes)
  const heights = () => [...container.children].map(({ clientHeight }) => clientHeight)
  expect(container.querySelector('textarea')).toBeNull()
  const before = heights()
  await expect.element(page.getByLabelText('3 high')).toBeVisible()
  expect(heights()).toEqual(before)
  expect(container.querySelector('button')).toBeNull()
})
