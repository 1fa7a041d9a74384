import { cn } from '@quendal/design-system/cn'
import { type DateFieldProps, TimeField } from '@quendal/design-system/date-field'
import type { ComponentProps } from 'react'

interface TimeRangeFieldProps
  extends Omit<ComponentProps<'div'>, 'children'>,
    Pick<DateFieldProps, 'hourCycle' | 'locale' | 'disabled' | 'minuteStep'> {
  start?: string | null
  end?: string | null
  onStartChange?(time: string): void
  onEndChange?(time: string): void
  joinWord?: string
}

/** A start and an end time of day. The end may lie before the start, on the next day. */
export function TimeRangeField({
  start,
  end,
  onStartChange,
  onEndChange,
  hourCycle,
  locale,
  disabled,
  minuteStep,
  joinWord = 'to',
  'aria-label': name,
  'aria-labelledby': namedBy,
  className,
  ...props
}: TimeRangeFieldProps) {
  const side = (word: string, time: string | null | undefined, report: TimeRangeFieldProps['onStartChange']) => ({
    value: time,
    clearable: false,
    hourCycle,
    locale,
    disabled,
    minuteStep,
    'aria-label': name ? `${name}: ${word}` : word,
    onValueChange(next: string | null) {
      if (next && next !== time) report?.(next)
    },
  })
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out as one line.
    <div
      role="group"
      aria-labelledby={namedBy}
      aria-label={namedBy ? undefined : name}
      data-orvek-control="time-range-field"
      className={cn('orvek-control-time-range flex min-w-0 flex-wrap items-center gap-2', className)}
      {...props}
    >
      <TimeField {...side('from', start, onStartChange)} />
      <span aria-hidden className="orvek-control-time-range-join text-label-secondary text-sm">
        {joinWord}
      </span>
      <TimeField {...side('to', end, onEndChange)} />
    </div>
  )
}
