import { useEffect, useState } from 'react'

/**
 * How many of so many pieces are to be drawn by now. Each paint brings a few more, so that presses are heard in between.
 * What has been drawn once needs no steps again.
 */
export function useDrawnCount(count: number, atOnce: number): number {
  const [painted, setPainted] = useState(0)
  const drawn = Math.min(count, painted + atOnce)
  useEffect(() => {
    if (drawn <= painted) return
    const timer = setTimeout(() => setPainted(drawn))
    return () => clearTimeout(timer)
  }, [drawn, painted])
  return drawn
}
