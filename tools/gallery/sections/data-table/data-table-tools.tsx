/*
 * Puts the toolbar, saved views, grouping and row actions of the data table through their paces
 * with the sample orders. The first table is controlled from outside: its region facet and
 * grouping column live in React state, and its views come from a shared store. The other two take
 * four orders each and differ in how their tools are laid out. Row actions only raise a toast, so
 * the orders stay as they are.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { RowAction } from '@quendal/design-system/table-contexts'
import { ArchiveGlyph, FlagGlyph, ReceiptGlyph } from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'
import { useStoredViews } from './stored-views'

export const title = 'Data table: tools, views and actions'

const orderId = ({ id }: Order) => id
const WAIT_MS = 800

/**
 * Built from the order of each row, so that the toasts can name its id. A paid order gets a
 * disabled “Send invoice” rather than a shorter list.
 */
const actionsOf = ({ id, paid }: Order): readonly RowAction[] => [
  {
    id: 'invoice',
    label: 'Send invoice',
    icon: ReceiptGlyph,
    disabled: paid,
    onClick: () => toast.success(`Sent for ${id}`),
  },
  { id: 'flag', label: 'Flag', icon: FlagGlyph, onClick: () => toast.success(`Flagged ${id}`) },
  {
    id: 'archive',
    label: 'Archive',
    icon: ArchiveGlyph,
    tone: 'destructive',
    onClick: () => toast.success(`Gone: ${id}`),
  },
]

/**
 * The region facet is applied here, before the rows reach the table. An empty region means no
 * restriction, which is why its option is labelled “All”; orders from the East, the West or
 * without a region appear only under it. Refresh stays pending for WAIT_MS, and adding always
 * rejects, so both the waiting and the failing state can be seen.
 */
function WholeToolbar() {
  const store = useStoredViews('data-table-tools')
  // Null stands for no grouping.
  const [columnId, setColumnId] = useState<string | null>(null)
  const [region, setRegion] = useState('')
  return (
    <OrvekDataTable
      tableId="gallery-tools"
      data={ORDERS.filter((order) => !region || order.region === region)}
      columns={ORDER_COLUMNS}
      getRowId={orderId}
      rowActions={actionsOf}
      viewTabsStore={store}
      grouping={{ columnId, onColumnIdChange: setColumnId, rowNoun: 'order' }}
      toolbar={{
        title: 'Orders',
        titleCount: { value: ORDERS.length, label: 'orders' },
        searchScopes: true,
        layeredFilters: {},
        facets: [
          {
            id: 'region',
            type: 'button-group',
            label: 'Region',
            value: region,
            onChange: setRegion,
            options: ['', 'North', 'South'].map((value) => ({ value, label: value || 'All' })),
          },
        ],
        refresh: { onRefresh: () => new Promise((resolve) => setTimeout(resolve, WAIT_MS)) },
        add: { onAdd: () => Promise.reject(new Error('New orders are closed for today.')) },
      }}
    />
  )
}

export default function DataTableToolsSection() {
  const few = ORDERS.slice(0, 4)
  return (
    <>
      <Example title="Views, filters, tools and actions">
        <WholeToolbar />
      </Example>
      <Example title="One row, whose tools fold">
        <OrvekDataTable
          data={few}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          selection={false}
          getRowHref={({ id }) => `#${id}`}
          toolbar={{ title: 'Late orders', singleRow: true, searchMatch: true, refresh: { onRefresh() {} } }}
        />
      </Example>
      <Example title="Tools in a sheet">
        <OrvekDataTable
          data={few}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          toolbar={{ title: 'Orders', overflow: { mode: 'sheet' }, anyOf: {} }}
        />
      </Example>
    </>
  )
}
