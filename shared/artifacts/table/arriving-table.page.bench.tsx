import { benchmark } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { StreamingTableGate } from './streaming-table-gate'

const LINES_AT_ONCE = 10

const tableOf = (rows: number) => [
  '| Order | Customer | Amount |',
  '| --- | --- | ---: |',
  ...Array.from({ length: rows }, (_, row) => `| ${row + 1} | Customer ${row % 97} | ${(row * 37) % 1000} |`),
]

/** How long it takes until all of the rows have arrived, some at a time. */
async function arrive(rows: number): Promise<number> {
  const lines = tableOf(rows)
  const drawn = (count: number) => (
    <StreamingTableGate content={`${lines.slice(0, count).join('\n')}\n`} isStreamActive />
  )
  const { container, rerender, unmount } = await render(drawn(12))
  await expect.poll(() => container.querySelector('table')).not.toBeNull()
  const start = performance.now()
  for (let count = 12; count < lines.length; count += LINES_AT_ONCE) await rerender(drawn(count))
  const took = performance.now() - start
  await unmount()
  return took
}

benchmark('A table that arrives', async (row) => {
  await arrive(200)
  const [small, large] = [await arrive(1000), await arrive(2000)]
  row('2,000 rows, by the cost of 1,000', Number((large / small).toFixed(2)), 2.5)
})
