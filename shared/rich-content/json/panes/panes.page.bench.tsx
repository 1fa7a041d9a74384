/*
 * Times the viewer on JSON of two sizes and reports the large run as a ratio of the small one, so
 * that the limits depend little on the machine. Each run mounts a fresh viewer, waits for the
 * first tree item, then expands, scrolls, searches and opens the path explorer in that order.
 * Opening may grow roughly with the text, while pauses and element counts are held to limits that
 * are nearly flat.
 */
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { longestPause, longJson, press, until } from '../testing/long-texts'
import { OrvekJson } from '../viewer'

async function measure(text: string) {
  const start = performance.now()
  const { container, unmount } = await render(<OrvekJson label="Long" text={text} defaultView="tree" />)
  const tree = () => container.querySelector('[role=tree]') as HTMLElement
  await until(() => tree()?.querySelector('[role=treeitem]'))
  const opening = performance.now() - start
  const pauses = {
    'opening every level of the tree': await longestPause(press(container, 'All')),
    'scrolling the tree': await longestPause(async () => {
      for (let part = 1; part <= 10; part++) {
        tree().scrollTop = (tree().scrollHeight * part) / 10
        await new Promise(requestAnimationFrame)
      }
    }),
    'searching the tree': await longestPause(() => page.getByRole('textbox').fill('person 99')),
    'opening the path explorer': await longestPause(press(container, 'Path explorer')),
  }
  const elements = container.querySelectorAll('*').length
  await unmount()
  return { opening, pauses, elements }
}

benchmark('The tree and the paths of 10 MB of JSON against 1 MB', async (row) => {
  const records = longJson.records ?? String
  // This run's result is dropped: it bears the costs of first use, which would otherwise inflate
  // the small figures and make the ratios look better.
  await measure(records(1))
  const small = await measure(records(1))
  const large = await measure(records(10))
  row('until the tree stands', ratio(large.opening, small.opening), 'at most 12×')
  for (const [action, pause] of Object.entries(large.pauses)) {
    const least = small.pauses[action as keyof typeof small.pauses]
    row(`the longest pause while ${action}`, ratio(pause, least), 'at most 2×')
  }
  row('elements on the page', ratio(large.elements, small.elements), 'about 1×')
})
