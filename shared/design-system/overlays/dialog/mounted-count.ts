import { useCallback, useLayoutEffect, useState } from 'react'

/** Counts a part for as long as it is mounted, and answers what takes it off the count. */
export type CountPart = () => () => void

/** How many parts of a kind (titles, descriptions) are mounted, also inside components of the caller's own. */
export function useMountedCount(): readonly [number, CountPart] {
  const [count, setCount] = useState(0)
  const countPart = useCallback(() => {
    setCount((before) => before + 1)
    return () => setCount((before) => before - 1)
  }, [])
  return [count, countPart]
}

export function useCountedPart(countPart: CountPart | null): void {
  useLayoutEffect(() => countPart?.(), [countPart])
}
