/*
 * Feeds metric blocks to ChartBlock, first live ones when a platform is running, then a fixed list
 * covering numbers, charts, tables, comparisons, stuck records and refusals. The fixed rows are
 * built in the shape of aggregate answers: groups, measures and a row count. Live asks the store
 * for the same kind of rows and turns each answer into a block. A press on a chart reaches the
 * page through the registered host, which puts the label into the note.
 */
import { createRecordsClient, type TableField } from '@quendal/records'
import { ChartBlock, type ChartBlockProps, type MetricBlock } from '@quendal/records-ui/chart-block'
import { registerKindHost } from '@quendal/rich-content/host'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import { isPlatformRunning, type RecordsStore, recordsStore } from '../../records-store'
import { LONG_NAME } from '../../samples'

export const title = 'Metrics'

const MIDNIGHT = 'T00:00:00+00:00'
const FIELDS = [
  { id: 'f1', key: 'amount', label: 'Amount', type: 'range', format: 'currency', unit: 'EUR' },
  { id: 'f2', key: 'status', label: 'Status', type: 'list', format: 'status' },
  { id: 'f3', key: 'city', label: 'City', type: 'text' },
]
const AMOUNT = { op: 'sum', key: 'amount' }

/**
 * The measure's name joins the operation and the key, so sum_amount is what AMOUNT refers to. A
 * count of 4 gives a sum of 5002.
 */
const row = (groups: object, count: number) => ({
  groups,
  measures: { count, sum_amount: count * 1250.5 },
  row_count: count,
})
/**
 * Eight weekly starts, four in April and four in May. Week 0 gives (0 + 1) * 7 - 3 = 4, so
 * 2026-04-04, and week 7 gives 2026-05-25. The padding keeps the day at two digits, as an ISO date
 * needs.
 */
const WEEKS = [12, 15, 11, 18, 24, 21, 30, 34].map((count, week) =>
  row(
    { created_at_week: `2026-0${week < 4 ? 4 : 5}-${String(((week % 4) + 1) * 7 - 3).padStart(2, '0')}${MIDNIGHT}` },
    count,
  ),
)
const STATES = Object.entries({ Open: 34, Paid: 121, Late: 8, Refused: 4 }).map(([status, count]) =>
  row({ status }, count),
)
/**
 * Nine rows, three states for each city, the last city being an empty name. The city's place is
 * added to the count, so New is 9 in Lisbon, 10 in Porto and 11 in the third. The rows stay in
 * city order, and the first three are therefore Lisbon's.
 */
const BOTH = ['Lisbon', 'Porto', ''].flatMap((city, place) =>
  Object.entries({ New: 9, Won: 4, Lost: 2 }).map(([status, count]) => row({ city, status }, count + place)),
)
const WEEK = { key: 'created_at', by: 'week' } as const
/**
 * Each window starts where the one before ends: the prior window's end and the current one's start
 * are both midnight on 1 May.
 */
const COMPARE = {
  key: 'created_at',
  period: 'month',
  window: { from: `2026-05-01${MIDNIGHT}`, to: `2026-06-01${MIDNIGHT}` },
  prior_window: { from: `2026-04-01${MIDNIGHT}`, to: `2026-05-01${MIDNIGHT}` },
}
/**
 * The two periods are matched by position, not by date. The counts 20, 24, 28 and 32 add up to the
 * 104 in the block's totals, and change_pct runs from -12.5 to 11.5, so falls and rises both
 * appear.
 */
const COMPARED = [0, 1, 2, 3].map((position) => ({
  position,
  measures: { count: 20 + 4 * position },
  prior_measures: { count: 30 - position },
  delta: { count: { change_pct: position * 8 - 12.5 } },
  row_count: 20,
}))
/**
 * The second record has neither title nor state, and null for its days, so its id is all there is
 * to show.
 */
const STUCK = [
  { record_id: 'r1', title: 'Order 1024', state: 'Waiting', days_unchanged: 41 },
  { record_id: 'r2-without-a-title', days_unchanged: null },
]

/**
 * Totals are written by hand beside the rows: from 140 to 165 orders is a rise of 17.86 percent.
 * Each block must differ from the others in more than dataLabels and centerValue, because the rest
 * of it, as JSON, is its React key.
 */
const BLOCKS: readonly (MetricBlock & Partial<Pick<ChartBlockProps, 'dataLabels' | 'centerValue'>>)[] = [
  {
    kind: 'number',
    title: 'Orders',
    rows: [row({}, 165)],
    measures: [{ op: 'count' }, AMOUNT],
    target: { value: 200, progress: 0.82 },
  },
  {
    kind: 'number',
    title: 'Orders in May',
    rows: [row({}, 165)],
    compare: COMPARE,
    totals: { current: 165, prior: 140, change_pct: 17.86 },
  },
  { kind: 'number', title: 'Refunds', rows: [row({}, 0)] },
  { kind: 'column', bucket: WEEK, rows: WEEKS, target: { value: 300, pace: 25 } },
  { kind: 'line', bucket: WEEK, rows: WEEKS, measures: [AMOUNT], says: 'Without what was refunded.' },
  {
    kind: 'column',
    title: 'Against April',
    bucket: WEEK,
    rows: COMPARED,
    compare: COMPARE,
    totals: { current: 104, change_pct: -6.3 },
  },
  { kind: 'donut', group_by: ['status'], rows: STATES, dataLabels: 'value', centerValue: true },
  { kind: 'bar', group_by: ['status'], rows: STATES, dataLabels: 'value' },
  { kind: 'stacked', group_by: ['city', 'status'], rows: BOTH },
  { kind: 'stacked', group_by: ['city'], rows: BOTH },
  { kind: 'table', group_by: ['city'], rows: BOTH.slice(0, 3), measures: [AMOUNT, { op: 'count' }] },
  { kind: 'table', title: 'Stages', group_by: ['status', 'city'], rows: BOTH },
  { kind: 'stuck', rows: STUCK },
  { kind: 'column', title: LONG_NAME, rows: [] },
  {
    kind: 'column',
    title: 'Margins',
    refused: 'This metric needs the column Cost, which is archived.',
    sqlstate: '22023',
  },
  { kind: 'column', refused: 'permission denied', sqlstate: '42501' },
]

/** The running platform's orders. */
function Live({ store }: { store: RecordsStore }) {
  const [blocks, setBlocks] = useState<readonly MetricBlock[]>([])
  const [fields, setFields] = useState<readonly TableField[]>([])
  // Runs again whenever store is another object, so the caller should pass one that stays the same
  // between renders.
  useEffect(() => {
    const records = createRecordsClient(store.config)
    const table_id = store.orders.id
    // Asks for a count and wraps the answer as a block. The question uses groupBy while the block
    // uses group_by, so the names are mapped by hand. A failed read becomes a block with the
    // error's message as its refusal, and is drawn like the others.
    const ask = async (kind: string, question: { groupBy?: string[]; bucket?: typeof WEEK }): Promise<MetricBlock> => {
      const read = await records.recordAggregate({ table_id, measures: [{ op: 'count' }], ...question })
      const shown = { kind, group_by: question.groupBy, bucket: question.bucket }
      return read.ok ? { ...shown, rows: read.data } : { ...shown, refused: read.error.message }
    }
    // Both blocks appear together, once the slower answer is in. They are keyed by kind below, so
    // a further question needs a kind of its own.
    void Promise.all([ask('number', {}), ask('donut', { groupBy: ['status'] })]).then(setBlocks)
    // The fields load apart from the blocks. If that read fails, the list stays empty and the
    // blocks are still drawn.
    void records.fields({ table_id }).then((read) => read.ok && setFields(read.data))
  }, [store])
  return blocks.map((block) => (
    <ChartBlock key={block.kind} block={block} subject="orders" tableName="Orders" fields={fields} />
  ))
}

export default function Metrics() {
  const [opened, setOpened] = useState('')
  // Registered once on mount. The arrow returns what registerKindHost gives back, which React
  // takes as the effect's cleanup.
  useEffect(() => registerKindHost({ openRecords: ({ label }) => setOpened(label) }), [])
  return (
    <Example
      title="Metrics"
      note={opened ? `Opened: ${opened}` : 'Press a bar.'}
      className="grid items-start gap-3 sm:grid-cols-2"
    >
      {isPlatformRunning() && <Live store={recordsStore()} />}
      {BLOCKS.map(({ dataLabels, centerValue, ...block }) => (
        <ChartBlock
          key={JSON.stringify(block)}
          block={block}
          subject="orders"
          tableName="Orders"
          fields={FIELDS}
          dataLabels={dataLabels}
          centerValue={centerValue}
        />
      ))}
    </Example>
  )
}
