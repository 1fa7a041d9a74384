import { calendarDay, navigate, useColumns, useKept, useRows, useValue } from '@quendal/applets/react'
import { Button, useHydratedNow } from '@quendal/design-system'
import { type FormEvent, useEffect } from 'react'
import { NotSaved } from './not-saved'
import { OrderFields, type OrderValues } from './order-fields'

/** Whoever has gone on to another page while their order was being added isn't called away from there. */
let isShown = false

export default function NewOrder() {
  const { create } = useRows('orders', { pageSize: 1 })
  // Half an order is still there after a look at the list.
  const [written, keepWritten, kept] = useKept<OrderValues | undefined>('new order')
  const { columns } = useColumns('orders')
  // A field that needs a choice would take its first one by itself, and that would pass for half an order.
  const firstStatus = columns.find(({ key }) => key === 'status')?.choices?.[0]?.value
  // What the form shows has to follow the clock, or the day would change with the first word that is written after midnight.
  const today = calendarDay(useHydratedNow())
  const values: OrderValues = { status: firstStatus, ordered_on: today, ...written }

  // Shared with whoever comes back to this page meanwhile, as another press would add the order twice.
  const [isAdding, setAdding] = useValue<boolean>('adding an order')
  const [refusal, setRefusal] = useValue<string>('why the order was not added')
  useEffect(() => {
    isShown = true
    return () => {
      isShown = false
    }
  }, [])

  async function save(event: FormEvent) {
    event.preventDefault()
    void setAdding(true)
    void setRefusal('')
    try {
      const { data } = await create(values)
      await keepWritten(undefined)
      if (isShown) await navigate(`/orders/${data._id}`)
    } catch (thrown) {
      void setRefusal((thrown as Error).message)
      throw thrown
    } finally {
      void setAdding(false)
    }
  }
  function change(field: string, value: unknown) {
    // Half an order keeps the day on which it was begun: at midnight it would move into another year.
    void keepWritten({ ordered_on: today, ...written, [field]: value })
  }
  // An empty form would fill in its first status, and that would replace what was written.
  if (kept.status === 'loading') return null
  return (
    <form onSubmit={save} className="flex max-w-3xl flex-col gap-5">
      <OrderFields values={values} onChange={change} disabled={Boolean(isAdding)} />
      <div className="flex flex-wrap items-center gap-3">
        <Button type="submit" disabled={!values.customer || Boolean(isAdding)}>
          Add order
        </Button>
        {!values.customer && <span className="text-footnote text-muted-foreground">Needs a customer</span>}
        {isAdding ? <span role="status">Adding…</span> : <NotSaved error={refusal ? { message: refusal } : null} />}
      </div>
    </form>
  )
}
