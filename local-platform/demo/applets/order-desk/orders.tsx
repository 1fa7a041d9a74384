import { navigate, RowsTable, useRows } from '@quendal/applets/react'

export default function Orders() {
  const { rows, status } = useRows('orders', { sort: [{ column: 'ordered_on', direction: 'desc' }] })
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
