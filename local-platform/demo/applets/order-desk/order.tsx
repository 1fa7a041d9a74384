import { JobButton, JobOutput, Link, navigate, useJob, useKept, usePage, useRow, useRows } from '@quendal/applets/react'
import { Button, ConfirmDialog } from '@quendal/design-system'
import { type FormEvent, useCallback, useEffect, useState } from 'react'
import { type Changes, changesSince, contestedFields, valuesOf } from './changes'
import { NotSaved } from './not-saved'
import { OrderFacts, OrderFields, type OrderValues } from './order-fields'

const NO_CHANGES: Changes = {}

export default function OrderPage() {
  const { params } = usePage()
  const { row, status, error } = useRow('orders', params.id)
  if (status === 'loading') return <p aria-busy="true">Opening…</p>
  if (row) return <Order key={row._id} order={row} />
  return (
    <div className="flex flex-col gap-5">
      <WayBack />
      <p role="alert">{error?.message ?? 'This order is not here any more.'}</p>
      <Unsaved id={params.id} />
    </div>
  )
}

/** Somebody may have archived the order while the person wrote in it, and their words stand nowhere else. */
function Unsaved({ id }: { id: string | undefined }) {
  const [changes = NO_CHANGES] = useKept<Changes | undefined>(`draft of ${id}`)
  const fields = Object.keys(changes)
  return (
    fields.length > 0 && (
      <div>
        <p>What you had not saved:</p>
        <OrderFacts values={valuesOf(changes)} fields={fields} />
      </div>
    )
  )
}

const WayBack = () => (
  <Link to="/" className="self-start text-primary-ink underline">
    All orders
  </Link>
)

function Order({ order }: { order: NonNullable<ReturnType<typeof useRow>['row']> }) {
  const { update, archive, status, writeError } = useRows('orders', { pageSize: 1 })
  const note = { source: 'orders', row: order, field: 'note' }
  const job = useJob('note', { keep: { into: note } })
  // Only what was changed here, so that all else follows what others do to the order. It outlasts a look at the list.
  const [changes = NO_CHANGES, keepChanges, kept] = useKept<Changes | undefined>(`draft of ${order._id}`)
  const isChanged = Object.keys(changes).length > 0
  const contested = contestedFields(changes, order)
  const [isAsking, setIsAsking] = useState(false)
  const [isSaved, setIsSaved] = useState(false)
  const [refused, setRefused] = useState<OrderValues | null>(null)
  const isSaving = status === 'saving'
  const isEmptied = changes.note?.to === ''
  const hasNote = Boolean(order.note) && !isEmptied
  const [isReplacing, setIsReplacing] = useState(false)
  const isWriting = !['idle', 'done', 'error'].includes(job.status) || job.save?.status === 'saving'
  const writer = {
    variant: 'outline',
    // Its answer would take the place of words that stand nowhere else.
    disabled: 'note' in changes && !isEmptied,
  } as const

  const noteSaved = useCallback(
    async (values: OrderValues) => {
      setRefused(null)
      await keepChanges((now = NO_CHANGES) => changesSince(values, now))
      setIsSaved(true)
    },
    [keepChanges],
  )
  // The notice of a refusal offers to try again. That this went well shows only in the error, which is gone then.
  useEffect(() => {
    if (refused && !writeError) void noteSaved(refused)
  }, [refused, writeError, noteSaved])

  const isWritten = job.save?.status === 'saved'
  // Whoever has emptied the note has made room for the one that is written there next, also for the same one once more.
  useEffect(() => {
    if (isWritten) void keepChanges((now = NO_CHANGES) => changesSince({ note: '' }, now))
  }, [isWritten, keepChanges])

  function change(field: string, to: unknown) {
    const { from } = changes[field] ?? { from: order[field] }
    void keepChanges({ ...changes, [field]: { from, to } })
  }
  async function save() {
    setIsAsking(false)
    setIsSaved(false)
    setRefused(null)
    const values = valuesOf(changes)
    try {
      await update(order._id, values)
    } catch (refusal) {
      setRefused(values)
      throw refusal
    }
    await noteSaved(values)
  }
  function submit(event: FormEvent) {
    event.preventDefault()
    if (contested.length > 0) setIsAsking(true)
    else void save()
  }
  /** What isn't saved stays, as the order can be restored. */
  async function putAway() {
    const archived = archive(order._id)
    // At once, as it would later call them away from wherever they have gone on to.
    void navigate('/')
    await archived
  }
  // A form without its changes would write over them when it fills in a first status.
  if (kept.status === 'loading') return null
  return (
    <form onSubmit={submit} className="flex max-w-3xl flex-col gap-5">
      <WayBack />
      <h2 className="font-semibold text-lg">{String(order.name)}</h2>
      <OrderFields values={{ ...order, ...valuesOf(changes) }} onChange={change} />
      <div className="flex flex-wrap items-start gap-3">
        {/* Switched off entirely, it would lose the keyboard when it has saved. */}
        <Button type="submit" aria-disabled={!isChanged || isSaving}>
          Save
        </Button>
        {hasNote && !isWriting ? (
          <Button type="button" {...writer} onClick={() => setIsReplacing(true)}>
            Write a note
          </Button>
        ) : (
          <JobButton
            {...writer}
            job={job}
            label="Write a note"
            variables={{ order: order.name }}
            into={note}
            column="Note"
          />
        )}
        {/* Apart from the button before it, which changes its width under the pointer. */}
        <Button type="button" variant="ghost" onClick={putAway} className="ms-auto">
          Archive order
        </Button>
      </div>
      {isSaving && <p role="status">Saving…</p>}
      {isChanged && !isSaving && (
        <p>
          Not saved yet.{' '}
          <button type="button" className="text-primary-ink underline" onClick={() => void keepChanges(undefined)}>
            Undo my changes
          </button>
        </p>
      )}
      {isSaved && !isChanged && <p role="status">Saved.</p>}
      {isChanged && !isSaving && <NotSaved error={writeError} />}
      {(job.save?.status === 'error' || (job.status === 'error' && hasNote)) && <JobOutput job={job} />}
      <ConfirmDialog
        open={isReplacing}
        onOpenChange={setIsReplacing}
        title="Replace the note?"
        description="This runs an AI step."
        confirmLabel="Replace"
        onConfirm={() => {
          setIsReplacing(false)
          void job.run({ order: order.name }, { confirmed: true, into: note })
        }}
      />
      <ConfirmDialog
        open={isAsking}
        onOpenChange={setIsAsking}
        title="This was changed meanwhile"
        description="“Save mine” puts yours in the place of what stands there now:"
        content={<OrderFacts values={order} fields={contested} />}
        confirmLabel="Save mine"
        onConfirm={() => void save()}
      />
    </form>
  )
}
