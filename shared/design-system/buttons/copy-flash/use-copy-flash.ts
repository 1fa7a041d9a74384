/*
 * Counts copies and keeps the last count whose time ran out; the flash shows while the first is
 * ahead, so a copy made during a flash restarts the full time.
 */
import { useCallback, useEffect, useState } from 'react'

/** `copied` holds for a moment after each `flash`. */
export function useCopyFlash(duration = 1500): { copied: boolean; copies: number; flash(): void } {
  const [copies, setCopies] = useState(0)
  const [faded, setFaded] = useState(0)
  useEffect(() => {
    if (copies === 0) return
    const timer = setTimeout(() => setFaded(copies), duration)
    return () => clearTimeout(timer)
  }, [copies, duration])
  const flash = useCallback(() => setCopies((count) => count + 1), [])
  return { copied: copies > faded, copies, flash }
}
