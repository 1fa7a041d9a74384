/*
 * Lets two people edit the same stored orders side by side. A store is made on mount and, where no
 * platform is running, filled with four orders before either window appears. Each window then
 * reads through its own client at once and again every second, and saves its edits row by row with
 * the version it last saw. The windows share no React state for their rows, so a change travels
 * from one to the other only through the store.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { RowChanges } from '@quendal/data-table/model/settings/editing-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { createRecordsClient, type RecordsClient } from '@quendal/records'
import { updateWithRebase } from '@quendal/records-ui/versioned-writes'
import { useEffect, useMemo, useState } from 'react'
import { Example } from '../../example'
import { isPlatformRunning, type RecordsStore, recordsStore } from '../../records-store'

export const title = 'Data table: two people edit it'

/**
 * Name and amount are unknown because they come from a stored document whose contents aren't
 * checked here.
 */
interface SharedOrder {
  readonly id: string
  readonly version: number | undefined
  readonly name?: unknown
  readonly amount?: unknown
}

const COLUMNS: readonly TableColumn<SharedOrder>[] = [
  { accessorKey: 'name', header: 'Order', editable: 'string' },
  { accessorKey: 'amount', header: 'Amount', editable: 'number', align: 'right' },
]
const REREAD_MS = 1000
const SHOWN = 12
const orderId = ({ id }: SharedOrder) => id

/**
 * Reads one page of at most SHOWN rows. A failed result becomes a thrown error, so callers have a
 * single way to handle failure. Id and version are written after the spread document, so fields of
 * the same name inside it can't replace them.
 */
async function readOrders(client: RecordsClient, table_id: string): Promise<readonly SharedOrder[]> {
  const page = await client.listPage({ table_id, limit: SHOWN })
  if (!page.ok) throw new Error(page.error.message, { cause: page.error })
  return page.data.rows.map(({ id, version, document }) => ({ ...document, id, version: version ?? undefined }))
}

/** Changes of other values of the same row are joined. Of the same value, the later person is told. */
async function saveOrders(client: RecordsClient, changes: RowChanges, rows: readonly SharedOrder[]): Promise<void> {
  // Rows are saved one after the other, and the first failure ends the loop. If the second of
  // three rows fails, the first stays saved and the third isn't tried.
  for (const [id, patch] of Object.entries(changes)) {
    // The row as the editor had it supplies the version and the values the change was based on. If
    // it isn't among the rows, the version is undefined and the base is an empty object.
    const seen = rows.find((row) => row.id === id)
    const saved = await updateWithRebase(client, id, patch, seen?.version, { ...seen })
    if (!saved.ok) throw new Error(saved.error.message, { cause: saved.error })
  }
}

/** One person's window: it has a client of its own, and hears of the other's changes by reading again. */
function PersonsTable({ store, person }: { store: RecordsStore; person: string }) {
  // Memoized so that the client keeps its identity between renders. A new one each time would
  // restart the effect below, and its timer, after every read.
  const client = useMemo(() => createRecordsClient(store.config), [store])
  const [rows, setRows] = useState<readonly SharedOrder[]>([])
  const table = store.orders.id
  useEffect(() => {
    // A failed read is logged and leaves the rows in place; the next tick tries again.
    const reread = () => void readOrders(client, table).then(setRows, console.error)
    // Without this first call the table would stay empty until the timer fires after a second.
    reread()
    const timer = setInterval(reread, REREAD_MS)
    return () => clearInterval(timer)
  }, [client, table])
  return (
    <section aria-label={person} className="flex min-w-0 flex-col gap-2">
      <h4 className="font-medium">{person}</h4>
      <OrvekDataTable
        data={rows}
        columns={COLUMNS}
        getRowId={orderId}
        selection={false}
        spreadsheet
        showToolbar={false}
        editing={{ enabled: true, autoSave: true, onSave: (changes, seen) => saveOrders(client, changes, seen) }}
      />
    </section>
  )
}

/**
 * Writes Order 2 to Order 5 with the amounts 40, 80, 120 and 160. The store is returned only after
 * the write has settled, so it can be passed straight on to setStore.
 */
async function withSomeOrders(store: RecordsStore): Promise<RecordsStore> {
  const rows = Array.from({ length: 4 }, (_, at) => ({ name: `Order ${at + 2}`, amount: 40 * (at + 1) }))
  await createRecordsClient(store.config).recordWriteMany({ table_id: store.orders.id, rows })
  return store
}

/**
 * Nothing is drawn inside the example while the store is undefined. Both windows get the same
 * store, and so the same table.
 */
export default function SharedTableSection() {
  const [store, setStore] = useState<RecordsStore>()
  useEffect(() => {
    const made = recordsStore()
    // With a running platform the store is used as it is, without adding sample rows. Both
    // branches give a promise, so one then serves them.
    void (isPlatformRunning() ? Promise.resolve(made) : withSomeOrders(made)).then(setStore)
  }, [])
  return (
    <Example title="The same orders in two windows" className="grid items-start gap-6 sm:grid-cols-2">
      {store && (
        <>
          <PersonsTable store={store} person="Ada" />
          <PersonsTable store={store} person="Ben" />
        </>
      )}
    </Example>
  )
}
