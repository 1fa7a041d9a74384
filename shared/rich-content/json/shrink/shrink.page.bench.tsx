/*
 * Measures the tool in a real page with 1 MB and with 10 MB of JSON and compares the two, so the
 * limits don't hang on the speed of a machine. Opening, cutting the lists and the longest pause
 * are taken from the same run.
 */
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { render } from 'vitest-browser-react'
import { longestPause, longJson, press, until } from '../testing/long-texts'
import { JsonTruncator } from './truncator'

async function measure(text: string) {
  const start = performance.now()
  const { container, unmount } = await render(
    <div style={{ height: 600, width: 1200 }}>
      <JsonTruncator initialValue={text} />
    </div>,
  )
  const result = () => container.querySelector('[aria-label=Result]')?.textContent ?? ''
  await until(() => result().includes('Person 0'))
  const opening = performance.now() - start

  const pressed = performance.now()
  let shrinking = 0
  const pause = await longestPause(async () => {
    await press(container, 'Arrays')()
    await until(() => result().includes('more items removed'))
    shrinking = performance.now() - pressed
  })
  await unmount()
  return { opening, shrinking, pause }
}

benchmark('Shrinking 10 MB of JSON against 1 MB', async (row) => {
  const records = longJson.records ?? String
  // Loads all that comes late.
  await measure(records(1))
  const small = await measure(records(1))
  const large = await measure(records(10))
  // Ten times the text may take up to twelve times as long, which leaves little above linear
  // growth. The pause may at most double, since the work is done in slices.
  row('until the fields and the result stand', ratio(large.opening, small.opening), 'at most 12×')
  row('until its lists are cut', ratio(large.shrinking, small.shrinking), 'at most 12×')
  row('the longest pause while they are', ratio(large.pause, small.pause), 'at most 2×')
})
