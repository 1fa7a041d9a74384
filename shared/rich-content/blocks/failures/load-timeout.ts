import { readSessionKnob } from '@quendal/auth/session-knob'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { useEffect, useState } from 'react'

export const BLOCK_LOAD_TIMEOUT_KNOB = { feature: 'custom', key: 'block_load_timeout_ms' } as const
export const BLOCK_LOAD_TIMEOUT_DEFAULT_MS = 15_000
const SHORTEST_MS = 1000
const TICK_MS = 1000

export function blockLoadTimeoutMs(): number {
  const set = nullIfThrown(() => readSessionKnob(BLOCK_LOAD_TIMEOUT_KNOB))
  const milliseconds = typeof set === 'string' || typeof set === 'number' ? Number(set) : Number.NaN
  return Number.isFinite(milliseconds) && milliseconds >= SHORTEST_MS ? milliseconds : BLOCK_LOAD_TIMEOUT_DEFAULT_MS
}

/** Turns true when the caller has waited for the whole time-out, not counting the time in which the page was hidden. */
export function useBlockLoadExpired(enabled = true): boolean {
  const [expired, setExpired] = useState(false)
  useEffect(() => {
    if (!enabled) return
    const timeout = blockLoadTimeoutMs()
    // By the wall clock, everything would have expired when a computer wakes up.
    const mark = () => (document.hidden ? undefined : performance.now())
    let visible = 0
    let last = mark()
    const timer = setInterval(
      () => {
        if (last !== undefined) visible += performance.now() - last
        last = mark()
        if (visible < timeout) return
        setExpired(true)
        clearInterval(timer)
      },
      Math.min(TICK_MS, timeout),
    )
    return () => {
      clearInterval(timer)
      setExpired(false)
    }
  }, [enabled])
  return enabled && expired
}
