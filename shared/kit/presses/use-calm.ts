import { useEffect, useState } from 'react'
import { whenDrawn } from '../when-drawn'
import { pressedAt } from './pressed-at'
import { CALM_MS } from './times'

const LOOK_EVERY_MS = 50
/** A page that is busy for longer hears of presses late, one after the other. A framed page can keep it busy. */
const MOST_BETWEEN_LOOKS_MS = 200

/**
 * Whether nobody has pressed anything for a moment since the question was seen. Whoever chooses the moment of a question could
 * else have the person press fast where its yes will be.
 */
export function useCalm(isWanted: boolean): boolean {
  const [isCalm, setCalm] = useState(false)
  useEffect(() => {
    if (!isWanted || isCalm) return
    const watching = new AbortController()
    let lookedAt = performance.now()
    let calmSince = lookedAt
    /** By when presses were made, and not by when the page hears of them. Never, until the question was seen. */
    let stillSince = Number.POSITIVE_INFINITY
    const wait = () => {
      calmSince = performance.now()
    }
    const notePress = (event: Event) => {
      const at = pressedAt(event)
      // A page that never rests would else never take a yes.
      if (event.isTrusted && at - stillSince >= CALM_MS) setCalm(true)
      stillSince = Math.max(stillSince, at)
      wait()
    }
    whenDrawn((now) => {
      stillSince = now
      wait()
    })
    const timer = setInterval(() => {
      const now = performance.now()
      if (now - lookedAt > MOST_BETWEEN_LOOKS_MS) wait()
      lookedAt = now
      if (now - Math.max(calmSince, stillSince) >= CALM_MS) setCalm(true)
    }, LOOK_EVERY_MS)
    for (const type of ['pointerdown', 'pointerup', 'keydown', 'keyup']) {
      window.addEventListener(type, notePress, { capture: true, passive: true, signal: watching.signal })
    }
    return () => {
      watching.abort()
      clearInterval(timer)
    }
  }, [isWanted, isCalm])
  return isCalm || !isWanted
}
