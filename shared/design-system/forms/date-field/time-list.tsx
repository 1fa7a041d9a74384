import { flag } from '@quendal/design-system/attributes'
import { formatTime, type HourCycle } from '@quendal/design-system/typed-dates'
import { isImeKey } from '@quendal/kit/keys'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { type TimeLimits, timeSlots } from './values'

interface TimeListProps extends TimeLimits {
  /** Empty for none. */
  time: string
  locale?: string
  hourCycle?: HourCycle
  onPick(time: string): void
  onClose(): void
}

const FIRST_CHOICE = '09:00'

export function TimeList({ time, locale, hourCycle, onPick, onClose, ...limits }: TimeListProps) {
  const slots = timeSlots(limits)
  const last = slots.length - 1
  const [active, setActive] = useState(() => {
    const next = slots.findIndex((slot) => slot >= (time || FIRST_CHOICE))
    return next < 0 ? last : next
  })
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const slot = list.current?.querySelector<HTMLElement>(`[data-index="${active}"]`)
    slot?.focus({ preventScroll: true })
    slot?.scrollIntoView({ block: 'nearest' })
  }, [active])

  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    const places: Record<string, number> = { ArrowDown: active + 1, ArrowUp: active - 1, Home: 0, End: last }
    const place = Object.hasOwn(places, event.key) ? places[event.key] : undefined
    if (event.key !== 'Escape' && place === undefined) return
    swallowEvent(event)
    if (place === undefined) onClose()
    else setActive(Math.max(0, Math.min(last, place)))
  }
  return (
    <div
      ref={list}
      role="listbox"
      tabIndex={-1}
      aria-label="Times"
      className="orvek-date-panel orvek-time-list"
      onKeyDown={onKeyDown}
    >
      {slots.map((slot, index) => (
        <button
          key={slot}
          type="button"
          role="option"
          aria-selected={slot === time}
          data-selected={flag(slot === time)}
          data-index={index}
          tabIndex={index === active ? 0 : -1}
          className="orvek-time-slot"
          onClick={() => onPick(slot)}
        >
          {/* In a page from right to left, "9:30 AM" would be turned round. */}
          <bdi>{formatTime(slot, locale, hourCycle)}</bdi>
        </button>
      ))}
    </div>
  )
}
