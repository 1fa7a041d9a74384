import { Kind, RowsTable, useAggregate, useColumns, useRows } from '@quendal/applets/react'

const BY_STATUS = { measures: [{ op: 'count' }], groupBy: ['status'] }

function OrdersByStatus() {
  const { columns } = useColumns('orders')
  const { groups } = useAggregate('orders', BY_STATUS)
  const statuses = columns.find(({ key }) => key === 'status')?.choices ?? []
  const data = groups.map(({ groups, measures }) => ({
    name: statuses.find(({ value }) => value === groups.status)?.label ?? 'None',
    Orders: Number(measures.count),
  }))
  return data.length > 0 && <Kind kind="chart" value={{ type: 'bar', title: 'Orders by status', data }} />
}

export default function Figures() {
  const { rows, status } = useRows('orders')
  return (
    <div className="flex flex-col gap-3">
      <h2 className="font-semibold text-lg">Worth by customer</h2>
      <RowsTable
        source="orders"
        rows={rows}
        status={status}
        columns={['name', 'customer', 'status', { field: 'amount', total: 'sum' }, 'ordered_on']}
        drill="customer"
      />
      <OrdersByStatus />
    </div>
  )
}
