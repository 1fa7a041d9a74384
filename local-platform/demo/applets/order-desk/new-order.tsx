import { calendarDay, navigate, useColumns, useKept, useRows } from '@quendal/applets/react'
import { Button } from '@quendal/design-system'
import type { FormEvent } from 'react'
import { NotSaved } from './not-saved'
import { OrderFields, type OrderValues } from './order-fields'

export default function NewOrder() {
  const { create, status, writeError } = useRows('orders', { pageSize: 1 })
  // Half an order is still there after a look at the list.
  const [written, keepWritten, kept] = useKept<OrderValues | undefined>('new order')
  const { columns } = useColumns('orders')
  // A field that needs a choice would take its first one by itself, and that would pass for half an order.
  const firstStatus = columns.find(({ key }) => key === 'status')?.choices?.[0]?.value
  const values: OrderValues = { status: firstStatus, ordered_on: calendarDay(new Date()), ...written }

  async function save(event: FormEvent) {
    event.preventDefault()
    const { data } = await create(values)
    await keepWritten(undefined)
    await navigate(`/orders/${data._id}`)
  }
  function change(field: string, value: unknown) {
    // Half an order keeps the day on which it was begun: at midnight it would move into another year.
    void keepWritten({ ordered_on: calendarDay(new Date()), ...written, [field]: value })
  }
  // An empty form would fill in its first status, and that would replace what was written.
  if (kept.status === 'loading') return null
  return (
    <form onSubmit={save} className="flex max-w-3xl flex-col gap-5">
      <OrderFields values={values} onChange={change} />
      <div className="flex flex-wrap items-center gap-3">
        <Button type="submit" disabled={!values.customer || status === 'saving'}>
          Add order
        </Button>
        {!values.customer && <span className="text-footnote text-muted-foreground">Needs a customer</span>}
        {status !== 'saving' && <NotSaved error={writeError} />}
      </div>
    </form>
  )
}
