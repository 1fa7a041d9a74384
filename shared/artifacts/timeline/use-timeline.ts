import { useState } from 'react'
import { useKeptState } from '../kept-state'
import type { TimelineRecord } from './timeline-data'
import { type EventMarks, isDone, noneDone, openPeriodOf, readMarks } from './timeline-progress'

interface Imported {
  /** The answer's timeline. Once that changes, the import is gone. */
  readonly inPlaceOf: TimelineRecord
  readonly timeline: TimelineRecord
  readonly marks: EventMarks
}

/** The timeline that is shown, with the person's marks. The marks of an imported timeline aren't stored. */
export function useTimeline(own: TimelineRecord) {
  const { ready, state, change } = useKeptState(readMarks, { title: own.title, data: own })
  const [latest, setImported] = useState<Imported>()
  const imported = latest?.inPlaceOf === own ? latest : undefined
  const timeline = imported?.timeline ?? own
  const marks = imported?.marks ?? state

  function mark(marksOf: (now: EventMarks) => EventMarks): void {
    if (imported) setImported({ ...imported, marks: marksOf(imported.marks) })
    else change((now) => ({ marks: marksOf(now) }))
  }
  return {
    ready,
    timeline,
    marks,
    toggle(event: TimelineRecord['periods'][number]['events'][number]): void {
      const isNowDone = !isDone(event, marks)
      mark((now) => ({ ...now, [event.id]: isNowDone }))
    },
    reset: () => mark((now) => ({ ...now, ...noneDone(timeline) })),
    take: (next: TimelineRecord) => setImported({ inPlaceOf: own, timeline: next, marks: noneDone(next) }),
  }
}

/** Periods are open or folded by their names: one is open, until a person folds or unfolds them. */
export function useOpenPeriods(timeline: TimelineRecord) {
  const [pressed, setPressed] = useState<ReadonlyMap<string, boolean>>(new Map())
  const [first, setFirst] = useState(() => openPeriodOf(timeline))
  // While the timeline arrives, the first period's name may have been cut off, and has grown since.
  const isGone = !timeline.periods.some(({ period }) => period === first)
  const next = isGone ? openPeriodOf(timeline) : first
  if (next !== first) setFirst(next)

  const isOpen = (period: string): boolean => pressed.get(period) ?? period === next
  return {
    isOpen,
    toggle: (period: string) => setPressed(new Map(pressed).set(period, !isOpen(period))),
    beginAnew(of: TimelineRecord): void {
      setPressed(new Map())
      setFirst(openPeriodOf(of))
    },
  }
}
