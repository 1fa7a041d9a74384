import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { ArchivedRows } from '@quendal/applets/kit/records/archived'
import { RowDeck } from '@quendal/applets/kit/records/deck/row-deck'
import { FieldInput } from '@quendal/applets/kit/records/field-input'
import { RowsTable } from '@quendal/applets/kit/records/rows-table'
import { useRows } from '@quendal/applets/kit/rows/use-rows'
import { LabeledField } from '@quendal/design-system/labeled-field'
import { useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, orderDesk } from './order-desk'

export const title = 'Records in applets'

const COLUMNS = ['name', 'customer', 'state', 'amount', 'due', { field: 'paid', label: 'Is paid' }]

function Orders() {
  const { rows, status } = useRows('orders')
  const [opened, setOpened] = useState('')
  return (
    <div className="w-full min-w-0">
      <RowsTable
        source="orders"
        rows={rows}
        status={status}
        columns={COLUMNS}
        onOpen={({ name }) => setOpened(String(name))}
      />
      <p className="pt-2 text-muted-foreground">{opened ? `Opened ${opened}` : 'Press a row to open it.'}</p>
    </div>
  )
}

/** One input for each kind of column. */
function OrderForm({ disabled }: { disabled?: boolean }) {
  const [values, setValues] = useState<Readonly<Record<string, unknown>>>({ sent: '2026-03-05T14:30:00Z' })
  return (
    <form className="grid w-full max-w-2xl grid-cols-1 gap-4 sm:grid-cols-2">
      {ORDER_COLUMNS.map(({ key, label, required }) => (
        <LabeledField key={key} label={label} required={required}>
          <FieldInput
            source="orders"
            field={key}
            value={values[key]}
            onValueChange={(value) => setValues((now) => ({ ...now, [key]: value }))}
            disabled={disabled}
          />
        </LabeledField>
      ))}
    </form>
  )
}

export default function AppletRecords() {
  const [host] = useState(orderDesk)
  return (
    <AppletFrame host={host.channel}>
      <Example title="Rows in the data table" note="There are 179. Sort, filter, and scroll for more.">
        <Orders />
      </Example>
      <Example title="Put away">
        <div className="w-full">
          <ArchivedRows source="orders" label="Archived orders" />
        </div>
      </Example>
      <Example title="An input for each kind of field" note="Type a customer's number: 620 are too many to list.">
        <OrderForm />
      </Example>
      <Example title="Switched off">
        <OrderForm disabled />
      </Example>
      <Example title="Rows as cards" note="Each answer goes into the order's state.">
        <div className="h-130 w-full">
          <RowDeck
            source="orders"
            text="name"
            kicker="customer"
            answer="state"
            fields={['amount', 'due']}
            answers={[
              { id: 'packed', label: 'Packed', edge: 'right', tone: 'success' },
              { id: 'open', label: 'Open', edge: 'left', tone: 'neutral' },
            ]}
            place="box"
            title="Orders to pack"
          />
        </div>
      </Example>
    </AppletFrame>
  )
}
