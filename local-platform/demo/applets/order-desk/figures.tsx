import { Kind, useAggregate, useRows } from '@quendal/applets/react'
import { formatCount, formatMoney } from '@quendal/kit/format'

const ALL = { measures: [{ op: 'count' }, { op: 'sum', key: 'amount' }] }
const BY_CUSTOMER = {
  measures: [{ op: 'sum', key: 'amount', order: 'desc' as const }],
  groupBy: ['customer'],
}
const EUROS = { currency: 'EUR', digits: 0 }

const Figure = ({ label, value }: { label: string; value: string }) => (
  <div className="min-w-40 flex-1 rounded-lg border border-border p-4">
    <div className="text-muted-foreground text-sm">{label}</div>
    <div className="font-semibold text-2xl tabular-nums">{value}</div>
  </div>
)

export default function Figures() {
  const { groups, error } = useAggregate('orders', ALL)
  const [all] = groups
  const byCustomer = useAggregate('orders', BY_CUSTOMER).groups
  const customers = useRows('customers', { pageSize: 100 }).rows
  const data = byCustomer.map(({ groups, measures }) => ({
    name: String(customers.find(({ _id }) => _id === groups.customer)?.name ?? 'Others'),
    value: Number(measures.sum_amount),
  }))
  if (error) {
    return <p role="alert">{error.code === 'unreachable' ? 'These figures need a connection.' : error.message}</p>
  }
  return (
    <div className="flex flex-col gap-6">
      <div className="flex flex-wrap gap-3">
        <Figure label="Orders" value={all ? formatCount(all.measures.count) : '…'} />
        <Figure label="Worth" value={all ? formatMoney(all.measures.sum_amount, EUROS) : '…'} />
      </div>
      {data.length > 0 && <Kind kind="chart" value={{ type: 'bar', title: 'Worth by customer', data }} />}
    </div>
  )
}
