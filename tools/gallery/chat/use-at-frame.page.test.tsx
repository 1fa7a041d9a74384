/*
 * Checks in a browser page that `useAtFrame` redraws at most once a frame while a turn store
 * changes far more often, and that the last change still shows.
 */
import { createTurnStore } from '@quendal/intelligence/turn'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { useAtFrame } from './use-at-frame'

const frame = () => new Promise((resolve) => requestAnimationFrame(resolve))

test('an answer of thousands of lines is drawn at most once a frame, and its end is drawn', async () => {
  const { subscribe, getSnapshot, apply } = createTurnStore()
  let drawings = 0
  function Answer() {
    drawings += 1
    return <p>{useAtFrame(subscribe, getSnapshot).text.length}</p>
  }
  const { container } = await render(<Answer />)
  await frame()
  drawings = 0
  const FRAMES = 10
  for (let drawn = 0; drawn < FRAMES; drawn += 1) {
    for (let line = 0; line < 500; line += 1) apply({ type: 'text', delta: 'a' })
    await frame()
  }
  await expect.poll(() => container.textContent).toBe('5000')
  // Ten rounds of 500 changes give the 5000 characters; one drawing beyond the ten is allowed for
  // a frame after the loop.
  expect(drawings).toBeLessThanOrEqual(FRAMES + 1)
})
