/*
 * Counts down on an interval towards a deadline and keeps the milliseconds left for each card id
 * in a ref, so a card that was paused or left goes on from where it stood. The effect starts anew
 * when the card, the pause or the limit changes. The newest run is read through `latest`, so an
 * ordinary render doesn't restart the interval.
 */
import { isInSight } from '@quendal/design-system/focus/focus-moves'
import { useEffect, useRef, useState } from 'react'
import type { DeckRun } from './run/use-deck-run'

const TICK_MS = 250

/** The seconds that are left for the card in front; at none it is answered, once. */
export function useTimeLimit(run: DeckRun, isCovered: boolean): number | undefined {
  const { item, props, state, revealed } = run
  const { timeLimit } = props
  const [seconds, setSeconds] = useState<number>()
  const [isHidden, setHidden] = useState(() => document.visibilityState === 'hidden')
  const left = useRef(new Map<string, number>())
  const latest = useRef(run)
  useEffect(() => {
    latest.current = run
  })

  useEffect(() => {
    if (!timeLimit) return
    const note = () => setHidden(document.visibilityState === 'hidden')
    document.addEventListener('visibilitychange', note)
    return () => document.removeEventListener('visibilitychange', note)
  }, [timeLimit])

  const isOpen = item !== null && !item.readOnly && run.view.state.answers[item.id] === undefined
  // Undefined means that no time runs: without a limit, for a card that is answered or read-only,
  // and during a review.
  const id =
    timeLimit && isOpen && !state.reviews && !state.looksThrough && revealed === undefined ? item.id : undefined
  const rests = isHidden || isCovered || state.demo || state.box?.kind === 'help' || state.box?.kind === 'confirm'
  const limitMs = (timeLimit?.seconds ?? 0) * 1000

  useEffect(() => {
    if (id === undefined) {
      setSeconds(undefined)
      return
    }
    const remaining = left.current.get(id) ?? limitMs
    setSeconds(Math.ceil(remaining / 1000))
    // A card with nothing left gets no new interval, so coming back to it can't answer it a second
    // time.
    if (rests || remaining <= 0) return
    let deadline = performance.now() + remaining
    const tick = () => {
      const { parts } = latest.current
      // Nobody can answer what they have scrolled away, or what lies behind another window.
      const isSeen = document.hasFocus() && parts.root.current && isInSight(parts.root.current)
      // Moving the deadline along holds the count: with 4000 ms left it becomes now plus 4000 at
      // each unseen tick.
      if (!isSeen) deadline = performance.now() + (left.current.get(id) ?? limitMs)
      const ms = Math.max(0, deadline - performance.now())
      left.current.set(id, ms)
      setSeconds(Math.ceil(ms / 1000))
      // A card that is just being turned can be answered a moment later.
      if (ms > 0 || parts.busy) return
      clearInterval(timer)
      runOut()
    }
    const timer = setInterval(tick, TICK_MS)
    return () => clearInterval(timer)

    function runOut(): void {
      const { item, props, state, labels } = latest.current
      // The newest run may already show another card, which must not get this one's timeout.
      if (!item || item.id !== id || !props.timeLimit) return
      const label = props.timeLimit.label ?? labels.timesUp
      const words = (state.words[id] ?? '').trim()
      const detail = { ...state.details[id], timedOut: true, ...(words && { words }) }
      latest.current.closeBox()
      latest.current.say(`${label}: ${item.text}`)
      const answer = { id: props.timeLimit.answer ?? 'timeout', label, tone: 'neutral' }
      latest.current.answer(answer, null, { direct: true, hasWords: true, confirmed: true, byItself: true }, detail)
    }
  }, [id, rests, limitMs])

  return seconds
}
