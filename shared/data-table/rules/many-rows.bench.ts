import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { groupingSteps } from '@quendal/data-table/rules/grouping/group-rows'
import { matchSteps } from '@quendal/data-table/rules/search/match-rows'
import { createSearchIndex } from '@quendal/data-table/rules/search/search-index'
import { runAtOnce, type Steps } from '@quendal/kit/run-in-slices'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'

interface Order {
  readonly id: string
  readonly client: string
  readonly status: string
  readonly total: number
}
const COLUMNS: TableColumn<Order>[] = [
  { accessorKey: 'id' },
  { accessorKey: 'client' },
  { accessorKey: 'status' },
  { accessorKey: 'total', format: { id: 'currency' } },
]
const ordersOf = (count: number): readonly Order[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `SO-${at}`,
    client: `Client ${(at * 7919) % 5000}`,
    status: ['open', 'packed', 'shipped'][at % 3] ?? '',
    total: (at * 104_729) % 100_000,
  }))

const BLANK: TableQueryState = {
  page: 1,
  pageSize: 0,
  search: '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: {},
  sort: null,
}

/** Of a hundred stretches without a pause, one is longer. The very longest is the engine's, which clears up. */
function longStep(steps: Steps<unknown>): number {
  const times: number[] = []
  for (;;) {
    const began = performance.now()
    const { done } = steps.next()
    times.push(performance.now() - began)
    if (done) return times.sort((one, other) => other - one)[Math.floor(times.length / 100)] ?? 0
  }
}

benchmark('The rules of a table, over many rows', async (row) => {
  const index = createSearchIndex()
  const asked = (rows: readonly Order[], state: Partial<TableQueryState>) => () =>
    matchSteps(rows, COLUMNS, { ...BLANK, ...state }, { index: rows.length <= 100_000 ? index : undefined })
  const [few, twice] = [ordersOf(50_000), ordersOf(100_000)]
  const many = ordersOf(1_000_000)
  const tasks = {
    search: { search: 'client 12' },
    sort: { sort: { id: 'client', direction: 'asc' } },
    filter: { columnFilters: { total: { kind: 'number', min: 5000 } } },
  } as const
  for (const [name, state] of Object.entries(tasks)) {
    const timed = (rows: readonly Order[]) => timeOf(() => runAtOnce(asked(rows, state)()), 3)
    row(`${name}: twice the rows take`, ratio(await timed(twice), await timed(few)), '2×')
    // 1 is a frame of 16 ms.
    row(
      `${name}: a long stretch without a pause, of a million rows, in frames`,
      ratio(longStep(asked(many, state)()), 16),
      '< 1×',
    )
  }
  const grouped = groupingSteps({ columnId: 'client', readCell: ({ client }: Order) => client, rows: many })
  row('grouping: the same', ratio(longStep(grouped), 16), '< 1×')
})
