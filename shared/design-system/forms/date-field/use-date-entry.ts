import {
  type DayStyle,
  formatDay,
  formatTime,
  type HourCycle,
  parseTypedDate,
  parseTypedTime,
} from '@quendal/design-system/typed-dates'
import { isIsoDay, isoDayOf } from '@quendal/kit/format-time/days'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { type DateMode, type DateParts, isAllowedTime, isTime, partsOf, snappedTime, type TimeLimits } from './values'

export interface DateEntryProps extends TimeLimits {
  /** "2024-03-05", "09:30" or "2024-03-05T09:30", by the mode. */
  value?: string | null
  onValueChange?(value: string | null): void
  mode?: DateMode
  dayStyle?: DayStyle
  /** By default that of the page. */
  locale?: string
  hourCycle?: HourCycle
  minDate?: string
  /** Gets the sentence that says why the typed text is refused; null once nothing is. */
  onInvalidChange?(refusal: string | null): void
  /** With days and times: a day alone is no value yet. */
  requireTime?: boolean
  /** Reports each text that can be read, not only a finished one. */
  commitAsTyped?: boolean
  disabled?: boolean
  /** What somebody has begun to type elsewhere, and goes on typing here: the day, or the time where there is no day. */
  begunText?: string | null
}

export type DatePart = keyof DateParts

/** What is being typed, and why it was refused. */
interface Draft {
  readonly text?: string
  readonly refusal?: string
}

const laterDay = (one: string, other: string) => [one, other].sort()[1]

const NO_DRAFTS: Record<DatePart, Draft> = { day: {}, time: {} }
const PARTS = ['day', 'time'] as const

/** What a date field holds: the value, and beside it the texts that are not one yet. */
export function useDateEntry(props: DateEntryProps) {
  const { value, mode = 'date', locale, minDate, minTime, requireTime, disabled } = props
  const [drafts, setDrafts] = useState((): typeof NO_DRAFTS =>
    props.begunText ? { ...NO_DRAFTS, [mode === 'time' ? 'time' : 'day']: { text: props.begunText } } : NO_DRAFTS,
  )
  /** A day that waits for its time. */
  const [heldDay, setHeldDay] = useState('')
  const held = partsOf(value, mode)
  if (held.day && heldDay) setHeldDay('')
  const shown: DateParts = { day: held.day || heldDay, time: held.time }
  const firstDay = minDate && isIsoDay(minDate) ? minDate : ''

  const report = (next: string | null) => props.onValueChange?.(next)
  const setDraft = (part: DatePart, draft: Draft) => setDrafts((all) => ({ ...all, [part]: draft }))

  function commit({ day, time }: DateParts): void {
    if (disabled) return
    if (mode !== 'datetime') {
      report((mode === 'time' ? time : day) || null)
    } else if (!day && !time) {
      setHeldDay('')
      report(null)
    } else if (requireTime && !time) {
      setHeldDay(day)
      if (value) report(null)
    } else {
      const firstTime = isTime(minTime) ? minTime : '00:00'
      report(`${day || laterDay(isoDayOf(new Date()), firstDay)}T${time || firstTime}`)
    }
  }

  function read(part: DatePart, text: string): { found: string } | { refusal: string } {
    if (part === 'day') {
      const day = parseTypedDate(text, locale)
      if (!day) return { refusal: 'Date not readable' }
      return day < firstDay ? { refusal: `Pick ${formatDay(firstDay, locale)} or later` } : { found: day }
    }
    const typed = parseTypedTime(text)
    if (!typed) return { refusal: 'Time not readable' }
    const time = snappedTime(typed, props.minuteStep)
    return isAllowedTime(time, props) ? { found: time } : { refusal: 'Time outside the allowed hours' }
  }

  const shownTexts: DateParts = {
    day: shown.day && formatDay(shown.day, locale, props.dayStyle),
    time: shown.time && formatTime(shown.time, locale, props.hourCycle),
  }

  /** Takes the text as it stands. False when it was refused. */
  function commitText(part: DatePart, text: string): boolean {
    const typed = text.trim()
    if (!typed) {
      setDraft(part, {})
      if (shown[part]) commit(part === 'day' ? { day: '', time: '' } : { ...shown, time: '' })
      return true
    }
    // Read again, an older value could now be refused or rounded, though nobody touched it.
    const answer = typed === shownTexts[part].trim() ? { found: shown[part] } : read(part, typed)
    if ('refusal' in answer) {
      setDraft(part, { text, refusal: answer.refusal })
      return false
    }
    setDraft(part, {})
    if (answer.found !== shown[part]) commit({ ...shown, [part]: answer.found })
    return true
  }

  function type(part: DatePart, text: string): void {
    setDraft(part, { text })
    const answer = props.commitAsTyped && read(part, text)
    if (answer && 'found' in answer && answer.found !== shown[part]) commit({ ...shown, [part]: answer.found })
  }

  function typedPart(part: DatePart): string | null {
    const { text } = drafts[part]
    if (text === undefined) return shown[part]
    return part === 'day' ? parseTypedDate(text, locale) : parseTypedTime(text)
  }
  const wantsTime = Boolean(requireTime) && mode === 'datetime' && Boolean(typedPart('day')) && !typedPart('time')
  const refusal = drafts.day.refusal ?? drafts.time.refusal ?? (wantsTime ? 'Choose a time' : null)
  useRefusalReport(refusal, props.onInvalidChange)

  return {
    refusal,
    shown,
    isEmpty: !(mode === 'time' ? shown.time : shown.day),
    textOf: (part: DatePart): string => drafts[part].text ?? shownTexts[part],
    isRefused: (part: DatePart): boolean => drafts[part].refusal !== undefined || (part === 'time' && wantsTime),
    drafted: PARTS.filter((part) => drafts[part].text !== undefined),
    dropDraft: (part: DatePart) => setDraft(part, {}),
    type,
    commitText,
    /** Takes what is being typed. Answers the text that it refuses. */
    commitDrafts(): string | undefined {
      for (const part of PARTS) {
        const { text } = drafts[part]
        if (text !== undefined && !commitText(part, text)) return text
      }
      return undefined
    },
    pick(part: DatePart, picked: string): void {
      setDraft(part, {})
      commit({ ...shown, [part]: picked })
    },
    clear(): void {
      if (disabled) return
      setDrafts(NO_DRAFTS)
      setHeldDay('')
      report(null)
    },
  }
}

export type DateEntry = ReturnType<typeof useDateEntry>

/** Tells each change of the refusal, and takes it back when the field goes. */
function useRefusalReport(refusal: string | null, onInvalidChange: DateEntryProps['onInvalidChange']): void {
  const reported = useRef<string | null>(null)
  const report = useEffectEvent((next: string | null) => {
    if (next === reported.current) return
    reported.current = next
    onInvalidChange?.(next)
  })
  useEffect(() => report(refusal), [refusal])
  useEffect(() => () => report(null), [])
}
