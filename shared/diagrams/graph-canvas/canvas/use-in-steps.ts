import { useEffect, useMemo, useState } from 'react'

/** More lines at once would hold the page while they are drawn. */
const STEP = 50

/** A long list comes in steps, once it doesn't wait any more, so that the page answers in between. */
export function useInSteps<One>(list: readonly One[], waits: boolean): One[] {
  const [count, setCount] = useState(STEP)
  const isShort = !waits && count < list.length
  // biome-ignore lint/correctness/useExhaustiveDependencies: Each step asks for the next.
  useEffect(() => {
    if (!isShort) return
    const timer = setTimeout(() => setCount((last) => last + STEP))
    return () => clearTimeout(timer)
  }, [isShort, count])
  return useMemo(() => (waits ? [] : list.slice(0, count)), [list, waits, count])
}
