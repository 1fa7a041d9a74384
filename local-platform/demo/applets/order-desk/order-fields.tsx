import { FieldInput } from '@quendal/applets/react'
import { LabeledField } from '@quendal/design-system/controls'

export type OrderValues = Readonly<Record<string, unknown>>

const FIELDS = [
  ['customer', 'Customer'],
  ['status', 'Status'],
  ['amount', 'Amount'],
  ['ordered_on', 'Ordered on'],
  ['note', 'Note'],
] as const

interface OrderFieldsProps {
  values: OrderValues
  /** Without it, the fields only show. */
  onChange?: (field: string, value: unknown) => void
  /** All fields when absent. */
  only?: readonly string[]
}

export const OrderFields = ({ values, onChange, only }: OrderFieldsProps) => (
  <div className="grid gap-4 sm:grid-cols-2">
    {FIELDS.filter(([field]) => only?.includes(field) ?? true).map(([field, label]) => (
      <LabeledField key={field} label={label} className={field === 'note' ? 'sm:col-span-2' : ''}>
        <FieldInput
          source="orders"
          field={field}
          value={values[field]}
          onValueChange={(value) => onChange?.(field, value)}
          disabled={!onChange}
        />
      </LabeledField>
    ))}
  </div>
)
