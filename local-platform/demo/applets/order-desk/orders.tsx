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
      columns={['name', 'customer', 'status', 'amount', 'ordered_on']}
      onOpen={(order) => navigate(`/orders/${order._id}`)}
    />
  )
}
