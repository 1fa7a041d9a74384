/*
 * Shows what can be done with rows: follow them to a page, work on them as a spreadsheet, copy
 * them from a menu, or chart their groups. All four tables sit inside one host, whose navigate
 * function reports the address in a toast instead of going there.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { TableHost } from '@quendal/data-table/host/table-host'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import { toast } from '@quendal/kit/notify'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Tables: copies, files and menus'

const FEW = ORDERS.slice(0, 8)
const orderId = ({ id }: Order) => id
/**
 * Called with a row's order, so that the toast can name it; nothing is sent.
 */
const rowActions = ({ id }: Order) => [
  { id: 'remind', label: 'Send a reminder', onClick: () => toast.success(`Reminded of ${id}`) },
]

/**
 * Grouping and window come after the spread and so replace the values of the empty question. The
 * literal types from as const keep 'status' from widening to string.
 */
const BY_STATUS = {
  question: { ...emptyQuestion(), by: ['status'], window: null },
  url: 'charted',
  chart: true,
  rowNoun: 'order',
} as const

/**
 * The address for the first order is /orders/SO-10001, which the host would report as “Goes to
 * /orders/SO-10001”. The short tables use the first eight orders, or three of them, while the
 * chart groups all 2,000 and has urlState turned off.
 */
export default function TableMenusSection() {
  return (
    <TableHost navigate={(address) => toast.success(`Goes to ${address}`)}>
      <Example title="Rows that lead to pages" className="block">
        <OrvekDataTable
          data={FEW}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          getRowHref={({ id }) => `/orders/${id}`}
          rowClick="page"
          rowActions={rowActions}
        />
      </Example>
      <Example title="A spreadsheet" className="block">
        <OrvekDataTable data={FEW} columns={ORDER_COLUMNS} getRowId={orderId} spreadsheet selection={false} />
      </Example>
      <Example title="Copies in the menu of each row" className="block">
        <OrvekDataTable
          data={FEW.slice(0, 3)}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          rowCopyPlacement="menu"
          rowActions={rowActions}
        />
      </Example>
      <Example title="An answer with its chart" className="block">
        <OrvekDataTable urlState={false} data={ORDERS} columns={ORDER_COLUMNS} getRowId={orderId} drill={BY_STATUS} />
      </Example>
    </TableHost>
  )
}
