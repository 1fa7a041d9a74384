/*
 * Shows the data table with little more than its required parts: all sample orders, their columns
 * and an id for each row.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Data table'

const orderId = ({ id }: Order) => id

export default function DataTableSection() {
  return (
    <Example title="2,000 orders">
      <OrvekDataTable tableId="orders" data={ORDERS} columns={ORDER_COLUMNS} getRowId={orderId} />
    </Example>
  )
}
