import {
  displayZoneRevision,
  formatDateTime,
  listenDisplayZone,
  parseInstantNonZero,
  type RelativeTimeOptions,
  readDateValue,
} from '@quendal/kit/format-time'
import { useIsClient } from '@quendal/kit/lazy'
import { useMemo, useSyncExternalStore } from 'react'
import { clockValue, listenToClock } from './clock'
import { timeText, useOwnZone } from './hooks'

export interface RelativeTimeProps {
  value: Date | number | string | null | undefined
  options?: RelativeTimeOptions
  className?: string
  showTitle?: boolean
}

/** Asks once in a period of the clock: React needs two reads in a row to agree, also as a second passes. */
function oncePerTick(makeText: () => string): () => string {
  let kept = { tick: Number.NaN, text: '' }
  return () => {
    if (kept.tick !== clockValue()) kept = { tick: clockValue(), text: makeText() }
    return kept.text
  }
}

/** "5m ago", kept current. A tick draws it again only when it reads otherwise. */
export function RelativeTime({ value, options, className, showTitle = true }: RelativeTimeProps) {
  const isClient = useIsClient()
  useSyncExternalStore(listenDisplayZone, displayZoneRevision, displayZoneRevision)
  useOwnZone()
  const readText = oncePerTick(() => timeText(value, options, isClient))
  const text = useSyncExternalStore(listenToClock, readText, readText)
  // A time without a zone is read as text and title read it; `readDateValue` alone would take it for a local one.
  const date = useMemo(() => (hasClockTime(value) ? parseInstantNonZero(value) : readDateValue(value)), [value])
  return (
    <time
      dateTime={date?.toISOString()}
      title={showTitle && isClient && date ? formatDateTime(value) : undefined}
      className={className}
    >
      {text}
    </time>
  )
}

const hasClockTime = (value: unknown) => typeof value === 'string' && value.includes(':')
