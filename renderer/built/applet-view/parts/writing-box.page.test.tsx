import { NumberInput } from '@quendal/design-system/number-input'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WritingBox } from '.'

test('a box for texts moves nothing when it arrives, and offers no menu', async () => {
  const before: number[] = []
  // As soon as they are drawn: the boxes themselves can come before the test goes on.
  const note = (place: HTMLElement | null) => {
    if (place && !place.querySelector('textarea')) before.push(place.clientHeight)
  }
  const boxes = [1, 2, 3].map((rows) => (
    <div key={rows} ref={note}>
      <WritingBox rows={rows} label={`${rows} high`} value="" onValueChange={() => {}} />
    </div>
  ))
  const { container } = await render(boxes)
  await expect.element(page.getByLabelText('3 high')).toBeVisible()
  expect([...container.children].map(({ clientHeight }) => clientHeight)).toEqual(before)
  expect(container.querySelector('button')).toBeNull()
})

test('a box of one line is as high as the field beside it, until its text needs more', async () => {
  const box = (value: string) => (
    <div style={{ width: 300 }}>
      <WritingBox rows={1} label="Shelf" value={value} onValueChange={() => {}} />
      <NumberInput aria-label="Boxes" />
    </div>
  )
  const { rerender } = await render(box('Oil'))
  const height = (name: string) => page.getByLabelText(name).element().getBoundingClientRect().height
  await expect.element(page.getByLabelText('Shelf')).toBeVisible()
  expect(height('Shelf')).toBe(height('Boxes'))
  await rerender(box('Oil from the hills, in the second row from the left'))
  expect(height('Shelf')).toBeGreaterThan(height('Boxes'))
})
