import { RowsTable, useRows } from '@quendal/applets/react'

export default function Figures() {
  const { rows, status } = useRows('orders')
  return (
    <section aria-labelledby="worth">
      <h2 id="worth" className="pb-3 font-semibold text-lg">
        Worth by customer
      </h2>
      <RowsTable
        source="orders"
        rows={rows}
        status={status}
        columns={['name', 'customer', 'status', { field: 'amount', total: 'sum' }, 'ordered_on']}
        drill="customer"
      />
    </section>
  )
}
