/*
 * Puts the data table under different loads of rows: coloured and expandable, ten thousand in a
 * box, grouped on two levels, two hundred generated columns, loading and empty. Most of it is
 * fixed data passed straight in. Grouping is the exception, as its columns live in state and the
 * table changes them through callbacks. Larger sets are made by repeating the sample orders, which
 * is why they get new ids.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { useMemo, useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Data table: rows'

const orderId = ({ id }: Order) => id
const TEN = ORDERS.slice(0, 10)
/**
 * Both rules test the same field for different values, so an order matches at most one. 'Returned'
 * targets the whole row, 'Open' just the cell.
 */
const STYLE = {
  version: 1,
  rules: [
    { id: 'returned', field: 'status', op: 'is', value: 'Returned', color: 'red', target: 'row' },
    { id: 'open', field: 'status', op: 'is', value: 'Open', color: 'amber', target: 'cell' },
  ],
} as const

/**
 * Begins with a copy of the first order column, frozen at a fixed width, and adds the months after
 * it. The copy leaves ORDER_COLUMNS unfrozen for the other examples.
 */
const MANY_COLUMNS: readonly TableColumn<Order>[] = [
  { ...(ORDER_COLUMNS[0] as TableColumn<Order>), frozen: true, width: 120 },
  ...Array.from({ length: 200 }, (_, at) => ({
    id: `m${at}`,
    header: `Month ${at + 1}`,
    width: 110,
    format: { id: 'number' },
    // Makes a repeatable number from the total, so a cell shows the same value on every render. A
    // total of 100 gives 300 in the first month, and in the tenth 1,200 % 977 = 223. A missing
    // total counts as 0 and gives 0 throughout.
    accessorFn: ({ total }: Order) => Math.round(((total ?? 0) * (at + 3)) % 977),
  })),
]

function TenThousand() {
  // Built once per mount, as the empty dependency list never changes. Repeated orders would share
  // an id, so each row gets its own, from TT-1 to TT-10000.
  const rows = useMemo(
    () => Array.from({ length: 10_000 }, (_, at) => ({ ...(ORDERS[at % ORDERS.length] as Order), id: `TT-${at + 1}` })),
    [],
  )
  return (
    <div className="flex h-96 w-full flex-col">
      <OrvekDataTable data={rows} columns={ORDER_COLUMNS} getRowId={orderId} pageSize={0} selection={false} />
    </div>
  )
}

function Grouped() {
  // Groups by region first and by status within it. The type admits null, so the table can report
  // that no column is grouped.
  const [columnId, setColumnId] = useState<string | null>('region')
  // An ordered list of the levels below the first. Both values are controlled, so without their
  // setters a change made in the table would not last.
  const [then, setThen] = useState<readonly string[]>(['status'])
  return (
    <div className="flex h-96 w-full flex-col">
      <OrvekDataTable
        data={ORDERS}
        columns={ORDER_COLUMNS}
        getRowId={orderId}
        pageSize={0}
        grouping={{
          columnId,
          onColumnIdChange: setColumnId,
          thenColumnIds: then,
          onThenColumnIdsChange: setThen,
          rowNoun: 'order',
        }}
      />
    </div>
  )
}

/**
 * In the first example, an order whose notes are empty or missing opens to "nothing to add" after
 * the client's name.
 */
export default function DataTableRowsSection() {
  return (
    <>
      <Example title="Ten orders, in colours, of which each opens out">
        <OrvekDataTable
          data={TEN}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          zebra
          tableStyle={{ style: STYLE }}
          expandedRow={{ render: ({ notes, client }) => `${client}: ${notes || 'nothing to add'}` }}
        />
      </Example>
      <Example title="10,000 orders in a box">
        <TenThousand />
      </Example>
      <Example title="Groups in groups">
        <Grouped />
      </Example>
      <Example title="200 columns, the first of which stays">
        <OrvekDataTable data={TEN} columns={MANY_COLUMNS} getRowId={orderId} foldColumns={false} selection={false} />
      </Example>
      <Example title="Still loading">
        <OrvekDataTable columns={ORDER_COLUMNS} getRowId={orderId} isLoading />
      </Example>
      <Example title="Nothing yet">
        <OrvekDataTable data={[]} columns={ORDER_COLUMNS} getRowId={orderId} />
      </Example>
    </>
  )
}
