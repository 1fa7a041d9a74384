/*
 * Guards against an endless loop of drawing and measuring in the scroll edge hook.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { useScrollEdgeAttributes } from './use-scroll-mask-fade'

const nextFrame = () => new Promise(requestAnimationFrame)

test('a strip whose reference is new at each draw comes to rest', async () => {
  let draws = 0
  function Strip() {
    draws++
    const { ref, attributes } = useScrollEdgeAttributes('scroll')
    // The arrow function is new at each draw, so React detaches and attaches the box again, which
    // measures it. The same answer must not cause another draw.
    return (
      <div ref={(element) => ref(element)} {...attributes} style={{ width: 100, overflow: 'auto' }}>
        <div style={{ width: 300 }}>Orders</div>
      </div>
    )
  }
  const { container } = await render(<Strip />)
  await expect.poll(() => container.querySelector('[data-more-end]')).not.toBeNull()
  // Polled until five frames in a row pass without a draw; the first draws after mounting are
  // allowed.
  async function drawsInFiveFrames() {
    const before = draws
    for (let frame = 0; frame < 5; frame++) await nextFrame()
    return draws - before
  }
  await expect.poll(drawsInFiveFrames).toBe(0)
})
