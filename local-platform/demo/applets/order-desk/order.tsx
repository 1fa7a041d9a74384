import { JobButton, JobOutput, Link, navigate, useJob, usePage, useRow, useRows } from '@quendal/applets/react'
import { Button } from '@quendal/design-system'
import { type FormEvent, useState } from 'react'
import { NotSaved } from './not-saved'
import { OrderFields, type OrderValues } from './order-fields'

export default function OrderPage() {
  const { params } = usePage()
  const { row, status, error } = useRow('orders', params.id)
  if (status === 'loading') return <p aria-busy="true">Opening…</p>
  if (row) return <Order key={row._id} order={row} />
  return <p role="alert">{error?.message ?? 'This order is not here any more.'}</p>
}

function Order({ order }: { order: NonNullable<ReturnType<typeof useRow>['row']> }) {
  const { update, archive, status, writeError } = useRows('orders', { pageSize: 1 })
  const note = { source: 'orders', row: order, field: 'note' }
  const job = useJob('note', { keep: { into: note } })
  // Only what was changed here, so that all else follows what others do to the order.
  const [changes, setChanges] = useState<OrderValues>({})
  const isChanged = Object.keys(changes).length > 0
  const [isSaved, setIsSaved] = useState(false)

  async function save(event: FormEvent) {
    event.preventDefault()
    setIsSaved(false)
    await update(order._id, changes)
    setChanges({})
    setIsSaved(true)
  }
  async function putAway() {
    await archive(order._id)
    await navigate('/')
  }
  return (
    <form onSubmit={save} className="flex max-w-3xl flex-col gap-5">
      <Link to="/" className="self-start text-primary-ink underline">
        All orders
      </Link>
      <h2 className="font-semibold text-lg">{String(order.name)}</h2>
      <OrderFields
        values={{ ...order, ...changes }}
        onChange={(change) => setChanges((before) => ({ ...before, ...change }))}
      />
      <div className="flex flex-wrap items-start gap-3">
        {/* Switched off entirely, it would lose the keyboard when it has saved. */}
        <Button type="submit" aria-disabled={!isChanged || status === 'saving'}>
          Save
        </Button>
        <JobButton
          job={job}
          label="Write a note"
          variant="outline"
          variables={{ order: order.name }}
          into={note}
          column="Note"
          disabled={'note' in changes}
        />
        {/* Apart from the button before it, which changes its width under the pointer. */}
        <Button type="button" variant="ghost" onClick={putAway} className="ms-auto">
          Archive order
        </Button>
      </div>
      {isSaved && !isChanged && <p role="status">Saved.</p>}
      {status !== 'saving' && <NotSaved error={writeError} />}
      {job.save?.status === 'error' && <JobOutput job={job} />}
    </form>
  )
}
