import { useEffect, useState } from 'react'

const STREAM_MS = 30

/** How much of a text has arrived; all of it unless it streams, `piece` characters at a time. */
export function useStream(text: string, piece: number) {
  const [arrived, setArrived] = useState(Number.POSITIVE_INFINITY)
  const streams = arrived < text.length
  useEffect(() => {
    if (!streams) return
    const timer = setInterval(() => setArrived((count) => count + piece), STREAM_MS)
    return () => clearInterval(timer)
  }, [streams, piece])
  return { arrived: text.slice(0, arrived), streams, start: () => setArrived(0) }
}
