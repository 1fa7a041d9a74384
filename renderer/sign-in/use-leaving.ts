import { ageOf } from '@quendal/kit/age'
import { useEffect, useEffectEvent } from 'react'

const LEFT_AFTER_MS = 60_000

/**
 * Forgets what was typed once nobody has gone on typing for so long. The person may have left, as after "No connection.", and
 * whoever sits there next would only have to press the button to be signed in as them.
 */
export function useLeaving(typed: string, busy: boolean, forget: () => void, afterMs = LEFT_AFTER_MS): void {
  const onLeft = useEffectEvent(forget)
  useEffect(() => {
    if (busy || typed === '') return
    const typedAt = Date.now()
    // One long timer may rest while the computer sleeps, and whoever opens the lid would have the time that was left.
    const timer = setInterval(() => ageOf(typedAt) >= afterMs && onLeft(), 1000)
    return () => clearInterval(timer)
  }, [busy, typed, afterMs])
}
