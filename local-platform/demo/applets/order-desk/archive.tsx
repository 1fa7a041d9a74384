import { ArchivedRows, useRows } from '@quendal/applets/react'

export default function Archive() {
  const { total } = useRows('orders', { archived: true, pageSize: 200 })
  if (total === 0) return <p className="text-muted-foreground">No order has been archived yet.</p>
  return <ArchivedRows source="orders" label="Archived orders" />
}
