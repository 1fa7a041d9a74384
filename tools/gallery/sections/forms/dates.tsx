/*
 * Draws the gallery's examples of day, time, range and weekday controls. A small wrapper keeps the
 * value and the refusal text of one single-value field, so that each example can be edited by
 * itself. The period, the opening hours and the weekdays live in the page component instead, where
 * two weekday fields share one state and change together.
 */
import { DateField, type DateFieldProps } from '@quendal/design-system/date-field'
import { DateRangeField } from '@quendal/design-system/date-range-field'
import { TimeRangeField } from '@quendal/design-system/time-range-field'
import type { DateRange } from '@quendal/design-system/typed-dates'
import { WeekdayField } from '@quendal/design-system/weekday-field'
import { useId, useState } from 'react'
import { Example } from '../../example'
import { FiveHundred } from '../../samples'

export const title = 'Dates and times'

/**
 * The default applies only when `value` is undefined. An explicit null gets through and starts the
 * field empty, while "Due", which gives none, starts at 2024-03-05. The prop is read once as the
 * starting value; after that the state decides, because it comes after the spread.
 */
function Field({ value: first = '2024-03-05', ...props }: DateFieldProps) {
  const [value, setValue] = useState(first)
  const [refusal, setRefusal] = useState<string | null>(null)
  // Every copy gets an id of its own, so `aria-describedby` leads to the refusal under the same
  // field and not to that of a neighbour.
  const errorId = useId()
  return (
    <div className="grid gap-1">
      <DateField
        {...props}
        value={value}
        onValueChange={setValue}
        onInvalidChange={setRefusal}
        aria-describedby={errorId}
      />
      <p id={errorId} className="min-h-lh text-destructive-ink text-footnote">
        {refusal}
      </p>
    </div>
  )
}

/**
 * All are drawn with the same moment, 2024-03-05T21:30, so what differs between them comes from
 * the locale. The code is also the React key and must not appear twice.
 */
const LOCALES = ['de', 'hu', 'th', 'ar', 'ja']

export default function Dates() {
  const [range, setRange] = useState<DateRange>({ start: '2024-03-01', end: null })
  // Spread into the field as `start` and `end`. Each handler copies the object and replaces one
  // half: a new start of 10:00 leaves the end at 17:30.
  const [hours, setHours] = useState({ start: '09:00', end: '17:30' })
  const [days, setDays] = useState([1, 2, 3])
  return (
    <>
      <Example
        title="A day, a time, both"
        note="Type “next fri” and “7p”."
        className="flex flex-wrap items-start gap-3"
      >
        <Field aria-label="Due" />
        <Field aria-label="Empty" value={null} />
        <Field aria-label="Meeting" mode="datetime" value="2024-03-05T09:30" />
        <Field aria-label="With a time only" mode="datetime" value={null} requireTime />
        <Field aria-label="Alarm" mode="time" value="09:30" minuteStep={15} />
        <Field aria-label="From June on" minDate="2024-06-01" />
        <Field aria-label="Off" disabled />
      </Example>
      <Example title="In other languages" className="flex flex-wrap items-start gap-3">
        {LOCALES.map((locale) => (
          <Field key={locale} aria-label={`In ${locale}`} locale={locale} mode="datetime" value="2024-03-05T21:30" />
        ))}
      </Example>
      <Example title="Periods" className="grid justify-items-start gap-3">
        <DateRangeField aria-label="Period" value={range} onValueChange={setRange} />
        <TimeRangeField
          aria-label="Open"
          {...hours}
          onStartChange={(start) => setHours({ ...hours, start })}
          onEndChange={(end) => setHours({ ...hours, end })}
        />
        <WeekdayField aria-label="Repeats on" days={days} onDaysChange={setDays} />
        <WeekdayField aria-label="On these days, in Arabic" days={days} onDaysChange={setDays} locale="ar" />
        <WeekdayField aria-label="Switched off" days={[1, 3]} disabled />
      </Example>
      <FiveHundred draw={(number) => <DateField aria-label={`Day ${number}`} value="2024-03-05" />} />
    </>
  )
}
