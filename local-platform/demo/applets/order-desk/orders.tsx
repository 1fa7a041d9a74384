import { navigate, RowsTable, useRows } from '@quendal/applets/react'

const NEWEST_FIRST = [
  { column: 'ordered_on', direction: 'desc' },
  { column: 'name', direction: 'desc' },
] as const

export default function Orders() {
  const { rows, status } = useRows('orders', { sort: NEWEST_FIRST })
  return (
    <RowsTable
      source="orders"
      rows={rows}
      status={status}
      columns={['name', 'customer', 'status', { field: 'amount', total: 'sum' }, 'ordered_on']}
      editable
      groups
      views
      archive
      panel={({ note }) => <p className="max-w-prose">{String(note || 'No note yet.')}</p>}
      onOpen={(order) => navigate(`/orders/${order._id}`)}
    />
  )
}
