import { useEffect, useState } from 'react'

const TYPING_PAUSE_MS = 250

/** The value once it has stayed for a moment, so that not every letter is asked for. */
export function usePaused<Value>(value: Value): Value {
  const [paused, setPaused] = useState(value)
  useEffect(() => {
    const timer = setTimeout(() => setPaused(value), TYPING_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [value])
  return paused
}
