import { calendarDay, navigate, useRows } from '@quendal/applets/react'
import { Button } from '@quendal/design-system'
import { type FormEvent, useState } from 'react'
import { NotSaved } from './not-saved'
import { OrderFields, type OrderValues } from './order-fields'

export default function NewOrder() {
  const { create, status, writeError } = useRows('orders', { pageSize: 1 })
  const [values, setValues] = useState<OrderValues>({ ordered_on: calendarDay(new Date()) })

  async function save(event: FormEvent) {
    event.preventDefault()
    const { data } = await create(values)
    await navigate(`/orders/${data._id}`)
  }
  return (
    <form onSubmit={save} className="flex max-w-3xl flex-col gap-5">
      <OrderFields values={values} onChange={(change) => setValues((before) => ({ ...before, ...change }))} />
      <div className="flex flex-wrap items-center gap-3">
        <Button type="submit" disabled={!values.customer || status === 'saving'}>
          Add order
        </Button>
        {status !== 'saving' && <NotSaved error={writeError} />}
      </div>
    </form>
  )
}
