/*
 * Shows the summary figures of a data table, then its quick filters and tools outside a table. One
 * list of metrics feeds both the full table, where figures are worked out from the orders, and the
 * standalone boxes, whose source settings stand for loading, failing or ready numbers. The filter
 * bars below hold their own choice in local state, and the two tool holders receive the same pair
 * of buttons.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { TableSummaryBox } from '@quendal/data-table/around/summary/table-summary-box'
import { ToolbarFacets } from '@quendal/data-table/around/tools/toolbar-facets'
import { ToolsOverflowMenu } from '@quendal/data-table/around/tools/tools-overflow-menu'
import { ToolsSheet } from '@quendal/data-table/around/tools/tools-sheet'
import type { SummaryMetric, SummarySettings } from '@quendal/data-table/model/settings/summary-settings'
import type { ToolbarFacet } from '@quendal/data-table/model/settings/toolbar-settings'
import { Button } from '@quendal/design-system/control-button'
import { useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Data table: summary and tools'

/**
 * Counts over the whole of ORDERS, so the number beside an option stays the same whichever option
 * is chosen.
 */
const countOf = (status: string) => ORDERS.filter((order) => order.status === status).length

/**
 * The ids matter beyond this list: a source's metrics object gives its numbers under them, as {
 * all: 2000, Open: 412 } does below. Each status doubles as id, label and filter value, so it must
 * be spelled as in the orders.
 */
const METRICS: readonly SummaryMetric<Order>[] = [
  { id: 'all', label: 'Orders', value: ({ rows }) => rows.length },
  ...['Open', 'Packed', 'Returned'].map((status) => ({
    id: status,
    label: status,
    description: `Orders whose status is “${status}”`,
    filter: { columnId: 'status', value: { kind: 'select' as const, value: status } },
    // Counts whatever rows it is given and doesn't look at their status itself. The row type is
    // written out because this object is built inside map.
    value: ({ rows }: { readonly rows: readonly Order[] }) => rows.length,
  })),
  { id: 'clients', label: 'Clients', value: ({ rows }) => new Set(rows.map(({ client }) => client)).size, href: '#' },
]
const SUMMARY: SummarySettings<Order> = { metrics: METRICS }

/**
 * The name of each entry serves as React key, title and caption, so no two may be equal. The last
 * entry gives numbers for two of the five metric ids only.
 */
const SOURCES: readonly [string, SummarySettings<Order>][] = [
  ['While the source counts', { metrics: METRICS, source: { isLoading: true } }],
  ['When it could not', { metrics: METRICS, source: { error: new Error('Timed out'), onRetry: () => {} } }],
  [
    'Large, with hints',
    { metrics: METRICS, variant: 'large', hints: 'shown', source: { metrics: { all: 2000, Open: 412 } } },
  ],
]

const orderId = ({ id }: Order) => id

/**
 * Each use has its own state, so a press in one of the three bars leaves the other two alone. The
 * empty value belongs to “All”, which carries no count.
 */
function Facets({ countState }: { countState?: 'known' | 'pending' | 'failed' }) {
  const [value, setValue] = useState('Open')
  const facets: readonly ToolbarFacet[] = [
    {
      id: 'status',
      type: 'button-group',
      label: 'Status',
      value,
      onChange: setValue,
      countSlot: 4,
      options: [
        { value: '', label: 'All' },
        ...['Open', 'Packed'].map((status) => ({ value: status, label: status, count: countOf(status) })),
      ],
    },
  ]
  return <ToolbarFacets facets={facets} countState={countState} />
}

const Tools = () => (
  <>
    <Button variant="quiet">Columns</Button>
    <Button variant="quiet">Refresh</Button>
  </>
)

export default function DataTableSummarySection() {
  return (
    <>
      <Example title="A press on a figure filters">
        <OrvekDataTable
          tableId="summed"
          data={ORDERS}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          summary={SUMMARY}
          pageSize={5}
        />
      </Example>
      {SOURCES.map(([name, summary]) => (
        <Example key={name} title={name}>
          <div className="w-full min-w-0">
            <TableSummaryBox summary={summary} context={undefined} caption={name} />
          </div>
        </Example>
      ))}
      <Example title="Quick filters outside a table">
        <Facets />
        <Facets countState="pending" />
        <Facets countState="failed" />
      </Example>
      <Example title="Tools without room">
        <ToolsOverflowMenu>
          <Tools />
        </ToolsOverflowMenu>
        <ToolsSheet>
          <Tools />
        </ToolsSheet>
      </Example>
    </>
  )
}
