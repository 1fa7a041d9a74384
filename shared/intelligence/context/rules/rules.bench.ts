import { benchmark, timeOf } from '@quendal/testing/benchmark'
import { buildContextWire, compareReceipt, resolveContextRow } from '.'

const ROWS = 1000

/** Resolves, writes and compares so many rows. All have one key, which is the hardest case for finding partners. */
function handle(count: number) {
  const keys = Array.from({ length: count }, () => 'note')
  const receipt = { rows: keys.map((key) => ({ key, include: true, chars: 5, max_inline_chars: 200 })) }
  return () => {
    const rows = keys.map((key) => resolveContextRow({ key, label: key, origin: 'page', value: 'Hello' }, {}))
    return [buildContextWire(rows), compareReceipt(rows, receipt)]
  }
}

benchmark('What goes along with a message', async (row) => {
  const [once, tenTimes] = [await timeOf(handle(ROWS)), await timeOf(handle(10 * ROWS))]
  row('ten times 1,000 rows, resolved, written and compared', `${(tenTimes / once).toFixed(1)}x the time`, '10x')
})
