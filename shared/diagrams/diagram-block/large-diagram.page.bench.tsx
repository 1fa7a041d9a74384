/*
 * Measures in a browser how the time to open a diagram grows from 125 to 500 boxes, and how much
 * of it the longest task takes. `opening` renders a made-up diagram, waits for its first line and
 * watches for gaps between timer ticks meanwhile.
 */
import { normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import InteractiveDiagramBlock from '.'

/** Each box hangs from an earlier one, and some from two. */
function diagramOf(count: number) {
  const nodes = Array.from({ length: count }, (_, at) => ({
    id: `${at}`,
    label: `Step ${at} of an order`,
    icon: 'box',
  }))
  // `at` counts from the second box, so it is the number of the box before the target, and no line
  // can point forward or close a circle. For `at` 4 the target is box 5: 28 % 25 is 3, which gives
  // source 1, and 44 % 40 is 4, which gives the second source 0.
  const edges = nodes
    .slice(1)
    .flatMap(({ id }, at) => [
      { source: `${Math.max(0, at - ((at * 7) % 25))}`, target: id },
      ...(at % 5 === 4 ? [{ source: `${Math.max(0, at - ((at * 11) % 40))}`, target: id }] : []),
    ])
  return normalizeDiagramSpec({ nodes, edges })
}

/** How long it takes until the first lines are seen, which come once the boxes stand, and how long the page was held. */
async function opening(count: number): Promise<{ readonly time: number; readonly longestTask: number }> {
  const diagram = diagramOf(count)
  const start = performance.now()
  let last = start
  let longestTask = 0
  // With no delay given, ticks come close together while the page is free. A long gap between two
  // of them is about as long as a task held it.
  const watch = setInterval(() => {
    const now = performance.now()
    longestTask = Math.max(longestTask, now - last)
    last = now
  })
  const { unmount } = await render(<InteractiveDiagramBlock diagram={diagram} />)
  await expect.poll(() => document.querySelector('.react-flow__edge'), { timeout: 60_000 }).not.toBeNull()
  const time = performance.now() - start
  clearInterval(watch)
  await unmount()
  return { time, longestTask }
}

benchmark('A diagram of 500 boxes opens', async (row) => {
  freshHost()
  registerKindHost({ unifiedBlocks: true })
  // The first opening also pays for code that is loaded on demand, so its result is dropped.
  await opening(125)
  const small = await opening(125)
  const large = await opening(500)
  // 500 is four times 125, so a ratio of 4 means that the time grows in step with the boxes.
  row('until it stands, against 125 boxes', ratio(large.time, small.time), '4×')
  row('its longest task, against all of that', ratio(large.longestTask, large.time), '0.07×')
})
