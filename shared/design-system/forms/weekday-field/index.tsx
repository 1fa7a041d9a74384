/*
 * Draws a row of toggle buttons for a set of weekday numbers that the parent holds. A press works
 * out the next set from the current props and hands it to onDaysChange. Nothing is stored here, so
 * a button looks pressed only once the parent passes the new days back.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { weekdayFullName, weekdayOrder, weekdayTwoLetters, weekStart } from '@quendal/design-system/typed-dates'
import type { ComponentProps } from 'react'

interface WeekdayFieldProps extends Omit<ComponentProps<'div'>, 'children'> {
  /** Sunday is 0. */
  days: readonly number[]
  onDaysChange?(days: number[]): void
  /** The first weekday in the row; by default the locale's. */
  weekStart?: number
  locale?: string
  disabled?: boolean
}

/** A set of weekdays. */
export function WeekdayField({
  days,
  onDaysChange,
  weekStart: givenStart,
  locale,
  disabled,
  'aria-label': name,
  'aria-labelledby': namedBy,
  className,
  ...props
}: WeekdayFieldProps) {
  // A given start counts only if weekdayOrder lists it; otherwise the row begins where the
  // locale's week does.
  const isWeekday = givenStart !== undefined && weekdayOrder(0).includes(givenStart)
  function toggle(day: number): void {
    const others = days.filter((other) => other !== day)
    // Equal lengths mean that the day was not in the set. From [1, 3], pressing 5 gives [1, 3, 5]
    // and pressing 3 gives [1].
    const next = others.length === days.length ? [...days, day] : others
    // Duplicates that came in with the prop are dropped here, and sorting the fresh array leaves
    // the prop untouched.
    onDaysChange?.([...new Set(next)].sort((one, other) => one - other))
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out as one line.
    <div
      role="group"
      aria-labelledby={namedBy}
      aria-label={namedBy ? undefined : name}
      data-orvek-control="weekday-field"
      className={cn('orvek-control-weekdays flex min-w-0 flex-wrap gap-1', className)}
      {...props}
    >
      {weekdayOrder(isWeekday ? givenStart : weekStart(locale)).map((day) => (
        <Button
          key={day}
          pressed={days.includes(day)}
          title={weekdayFullName(day, locale)}
          disabled={disabled}
          className="min-w-9 px-1"
          onClick={() => toggle(day)}
        >
          <span className="sr-only">{weekdayFullName(day, locale)}</span>
          <span aria-hidden>{weekdayTwoLetters(day, locale)}</span>
        </Button>
      ))}
    </div>
  )
}
