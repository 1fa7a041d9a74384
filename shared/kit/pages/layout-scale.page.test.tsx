import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { cssScaleOf } from './layout-scale'

test.for([
  [0.5, 0.5],
  [1.01, 1],
  [0, 1],
])('under a transform of %d the scale is %d, also for an element without a layout width', async ([drawn, scale]) => {
  const { container } = await render(
    <div style={{ width: 200, transform: `scale(${drawn})` }}>
      <p>Text</p>
      <svg aria-hidden="true" />
    </div>,
  )
  expect(['p', 'svg'].map((tag) => cssScaleOf(container.querySelector(tag)))).toEqual([scale, scale])
})
