/*
 * Shows the data table with editable cells, once saving each change by itself and once holding
 * changes back until they are saved together. Both tables share their columns and a hook that
 * plays the host. An edit passes through validate, then onSave, and comes back to the table as new
 * rows. Each table calls the hook itself, so edits in one never appear in the other.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { RowChanges } from '@quendal/data-table/model/settings/editing-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { useState } from 'react'
import { Example } from '../../example'
import { ORDERS, type Order } from './orders'

export const title = 'Data table: editing'

type Edited = Order & { readonly tags: readonly string[] }

const choices = (words: readonly string[]) => words.map((word) => ({ value: word, label: word }))

/**
 * The id column has no editable setting, since getRowId and the saved changes both rely on the id
 * staying the same.
 */
const COLUMNS: readonly TableColumn<Edited>[] = [
  { accessorKey: 'id', header: 'Order', frozen: true },
  { accessorKey: 'client', header: 'Client', editable: 'string' },
  {
    accessorKey: 'status',
    header: 'Status',
    editable: 'select',
    editOptions: choices(['Open', 'Packed', 'Shipped', 'Delivered', 'Returned']),
  },
  { accessorKey: 'total', header: 'Total', format: { id: 'currency' }, editable: 'number' },
  { accessorKey: 'due', header: 'Due', format: { id: 'date' }, editable: 'date' },
  { accessorKey: 'paid', header: 'Paid', editable: 'boolean' },
  { accessorKey: 'tags', header: 'Tags', editable: 'tags', editOptions: choices(['Urgent', 'Gift', 'Fragile']) },
]

/**
 * Copies each order to add the tags, so the shared ORDERS stay as they are.
 */
const FIRST: readonly Edited[] = ORDERS.slice(0, 300).map((order) => ({ ...order, tags: [] }))
const SAVE_MS = 400
const orderId = ({ id }: Edited) => id

/** Saves as a host would: after a while, and never an order without a client. */
function useOrders() {
  const [rows, setRows] = useState(FIRST)
  // Changes are keyed by row id, each holding only the columns that changed. For a change of
  // client alone, the spread keeps the other fields, and rows without an entry stay the same
  // objects.
  const onSave = async (changes: RowChanges) => {
    await new Promise((resolve) => setTimeout(resolve, SAVE_MS))
    // Works from the rows as they are after the wait. Using the rows from before it would drop a
    // save that finished in the meantime.
    setRows((before) => before.map((row) => (changes[row.id] ? { ...row, ...changes[row.id] } : row)))
  }
  // A returned text is the complaint, and undefined lets the value pass. An empty or null client
  // is refused, while other columns are not checked.
  const validate = ({ columnId, value }: { columnId: string; value: unknown }) =>
    columnId === 'client' && !value ? 'Every order has a client.' : undefined
  return { rows, onSave, validate }
}

function Spreadsheet() {
  const { rows, onSave, validate } = useOrders()
  return (
    <div className="flex h-96 w-full flex-col">
      <OrvekDataTable
        data={rows}
        columns={COLUMNS}
        getRowId={orderId}
        pageSize={0}
        selection={false}
        spreadsheet
        editing={{ enabled: true, autoSave: true, onSave, validate }}
      />
    </div>
  )
}

function SavedTogether() {
  // The hook holds up to 300 rows, of which six are drawn.
  const { rows, onSave, validate } = useOrders()
  return (
    <OrvekDataTable
      data={rows.slice(0, 6)}
      columns={COLUMNS}
      getRowId={orderId}
      editing={{ enabled: true, onSave, validate }}
    />
  )
}

export default function DataTableEditingSection() {
  return (
    <>
      <Example title="A spreadsheet that saves each change">
        <Spreadsheet />
      </Example>
      <Example title="Changes that wait to be saved">
        <SavedTogether />
      </Example>
    </>
  )
}
