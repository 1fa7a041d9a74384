import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { monthGrid, weekdayFullName, weekdayTwoLetters, weekStart } from '@quendal/design-system/typed-dates'
import { gregorianFormat } from '@quendal/design-system/typed-dates/locale'
import { ChevronLeftIcon15, ChevronRightIcon15 } from '@quendal/icons/icons-15'
import { isIsoDay, isoDayOf } from '@quendal/kit/format-time/days'
import { isImeKey } from '@quendal/kit/keys'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { dayByKey, dayMonthsLater } from './calendar-moves'

interface CalendarPanelProps {
  /** Empty for none. */
  day: string
  locale?: string
  minDate?: string
  onPick(day: string): void
  onClose(): void
  onClear?(): void
}

const WEEKS = [0, 7, 14, 21, 28, 35]

export function CalendarPanel({ day, locale, minDate: givenMinDate, onPick, onClose, onClear }: CalendarPanelProps) {
  const minDate = givenMinDate && isIsoDay(givenMinDate) ? givenMinDate : ''
  const readToday = () => isoDayOf(new Date())
  const today = readToday()
  const [{ focused, takesKeyboard }, setFocus] = useState({ focused: day || today, takesKeyboard: true })
  const grid = useRef<HTMLTableElement>(null)
  const titleId = useId()
  useLayoutEffect(() => {
    if (takesKeyboard) focusInPlace(grid.current?.querySelector<HTMLElement>(`[data-day="${focused}"]`))
  }, [focused, takesKeyboard])

  const [year = 0, month = 1] = focused.split('-').map(Number)
  const firstWeekday = weekStart(locale)
  const dates = monthGrid(year, month - 1, firstWeekday)
  const format = (fields: Intl.DateTimeFormatOptions, date: string) =>
    gregorianFormat(locale, fields).format(new Date(`${date}T00:00:00Z`))

  const pick = (picked: string) => picked >= minDate && onPick(picked)
  // The button keeps the keyboard: pressed again, it turns the next page instead of picking a day.
  const turnPage = (months: number) => setFocus({ focused: dayMonthsLater(focused, months), takesKeyboard: false })

  function onGridKey(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    const isPick = event.key === 'Enter' || event.key === ' '
    const next = dayByKey(focused, event, firstWeekday)
    if (!isPick && !next) return
    swallowEvent(event)
    if (next) setFocus({ focused: next, takesKeyboard: true })
    else pick(focused)
  }
  function closeByKey(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || isImeKey(event)) return
    swallowEvent(event)
    onClose()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the Escape of what it holds.
    <div className="orvek-date-panel" data-orvek-date-panel="calendar" onKeyDown={closeByKey}>
      <div className="orvek-date-panel-head">
        <Button
          variant="quiet"
          icon={<ChevronLeftIcon15 className="rtl:-scale-x-100" />}
          aria-label="Previous month"
          onClick={() => turnPage(-1)}
        />
        <div id={titleId} className="orvek-date-panel-title" aria-live="polite">
          {format({ month: 'long', year: 'numeric' }, focused)}
        </div>
        <Button
          variant="quiet"
          icon={<ChevronRightIcon15 className="rtl:-scale-x-100" />}
          aria-label="Next month"
          onClick={() => turnPage(1)}
        />
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: its days are reached by the arrow keys. */}
      <table ref={grid} role="grid" aria-labelledby={titleId} className="orvek-date-grid" onKeyDown={onGridKey}>
        <thead>
          <tr className="orvek-date-row">
            {dates.slice(0, 7).map((date) => (
              <th
                key={date.getDay()}
                scope="col"
                aria-label={weekdayFullName(date.getDay(), locale)}
                className="orvek-date-weekday"
              >
                {weekdayTwoLetters(date.getDay(), locale)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {WEEKS.map((first) => (
            <tr key={first} className="orvek-date-row">
              {dates.slice(first, first + 7).map((date) => {
                const text = isoDayOf(date)
                // No value can name a day after the year 9999, which often stands for "never".
                if (!isIsoDay(text)) return <td key={text} />
                const isOff = text < minDate
                return (
                  // biome-ignore lint/a11y/useAriaPropsSupportedByRole: in a grid it is a grid cell, which can be selected.
                  <td key={text} aria-selected={text === day}>
                    <button
                      type="button"
                      className="orvek-date-day"
                      data-day={text}
                      tabIndex={text === focused ? 0 : -1}
                      aria-label={format({ weekday: 'long', month: 'long', day: 'numeric', year: 'numeric' }, text)}
                      aria-current={text === today ? 'date' : undefined}
                      aria-disabled={isOff || undefined}
                      data-outside={flag(date.getMonth() !== month - 1)}
                      data-today={flag(text === today)}
                      data-selected={flag(text === day)}
                      data-disabled={flag(isOff)}
                      // The press must not take the keyboard: that would turn the page under the pointer.
                      onMouseDown={(event) => event.preventDefault()}
                      onFocus={() => text !== focused && setFocus({ focused: text, takesKeyboard: true })}
                      onClick={() => pick(text)}
                    >
                      {date.getDate()}
                    </button>
                  </td>
                )
              })}
            </tr>
          ))}
        </tbody>
      </table>
      <div className="orvek-date-panel-foot">
        <Button
          variant="quiet"
          className="orvek-date-panel-action"
          disabled={today < minDate}
          // The panel may have stood open at midnight.
          onClick={() => void pick(readToday())}
        >
          Today
        </Button>
        {onClear && (
          <Button variant="quiet" className="orvek-date-panel-action" onClick={() => onClear()}>
            Clear
          </Button>
        )}
      </div>
    </div>
  )
}
