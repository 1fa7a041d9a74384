import { FieldInput, formatDay, useColumns } from '@quendal/applets/react'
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
  onChange: (field: string, value: unknown) => void
  disabled?: boolean
}

export const OrderFields = ({ values, onChange, disabled }: OrderFieldsProps) => (
  <div className="grid gap-4 sm:grid-cols-2">
    {FIELDS.map(([field, label]) => (
      <LabeledField key={field} label={label} className={field === 'note' ? 'sm:col-span-2' : ''}>
        <FieldInput
          source="orders"
          field={field}
          value={values[field]}
          disabled={disabled}
          onValueChange={(value) => onChange(field, value)}
        />
      </LabeledField>
    ))}
  </div>
)

/** What stands in some of the fields, to read. */
export function OrderFacts({ values, fields }: { values: OrderValues; fields: readonly string[] }) {
  const { columns } = useColumns('orders')
  return columns.flatMap(({ key, label, type, choices }) => {
    if (!fields.includes(key)) return []
    const value = type === 'date' ? formatDay(values[key]) : values[key]
    const text = choices?.find((choice) => choice.value === value)?.label ?? [value].flat().map(nameOf).join(', ')
    return (
      <p key={key} className="whitespace-pre-wrap">
        {label}: {text || 'nothing'}
      </p>
    )
  })
}

/** A link to another row comes with that row's name. */
const nameOf = (value: unknown) => (typeof value === 'object' && value && 'label' in value ? value.label : value)
