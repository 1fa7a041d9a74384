import { cn } from '@quendal/design-system/cn'
import { DateField } from '@quendal/design-system/date-field'
import { type DateRange, orderedRange } from '@quendal/design-system/typed-dates'
import { type ComponentProps, useId, useState } from 'react'

interface DateRangeFieldProps extends Omit<ComponentProps<'div'>, 'children'> {
  value: DateRange
  onValueChange?(value: DateRange): void
  locale?: string
  disabled?: boolean
  joinWord?: string
  startLabel?: string
  endLabel?: string
}

export function DateRangeField({
  value,
  onValueChange,
  locale,
  disabled,
  joinWord = 'to',
  startLabel = 'Start date',
  endLabel = 'End date',
  'aria-label': name,
  className,
  ...props
}: DateRangeFieldProps) {
  const [refusals, setRefusals] = useState<Partial<Record<keyof DateRange, string | null>>>({})
  const refusal = refusals.start ?? refusals.end
  const refusalId = useId()
  const side = (key: keyof DateRange) => ({
    value: value[key],
    locale,
    disabled,
    'aria-label': name ? `${name}: ${key}` : key,
    'aria-describedby': refusals[key] ? refusalId : undefined,
    onInvalidChange: (said: string | null) => setRefusals((all) => ({ ...all, [key]: said })),
    onValueChange: (day: string | null) => onValueChange?.(orderedRange({ ...value, [key]: day })),
  })
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out as one line.
    <div
      role="group"
      aria-label={name}
      data-orvek-control="date-range-field"
      className={cn('orvek-control-date-range flex min-w-0 flex-wrap items-center gap-2', className)}
      {...props}
    >
      <DateField {...side('start')} emptyLabel={startLabel} />
      <span aria-hidden className="orvek-control-date-range-join text-label-secondary text-sm">
        {joinWord}
      </span>
      <DateField {...side('end')} emptyLabel={endLabel} minDate={value.start ?? undefined} />
      {refusal && (
        <span id={refusalId} role="alert" className="basis-full text-destructive-ink text-footnote">
          {refusal}
        </span>
      )}
    </div>
  )
}
