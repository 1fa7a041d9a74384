import { useCallback, useState } from 'react'

const ROWS_AT_ONCE = 100

/**
 * How many rows of a long list stand in the page: thousands would hold up the press that opens them. `end` goes behind
 * the last row, and draws more as it comes near.
 */
export function useDrawnRows(total: number) {
  const [count, setCount] = useState(ROWS_AT_ONCE)
  const watchEnd = useCallback((end: HTMLElement | null) => {
    if (!end) return
    const sight = new IntersectionObserver((changes) => {
      if (changes.at(-1)?.isIntersecting) setCount((before) => before + ROWS_AT_ONCE)
    })
    sight.observe(end)
    return () => sight.disconnect()
  }, [])
  const end = count < total && (
    <div aria-hidden className="relative">
      {/* It reaches up over some rows, and so is seen before the last one. */}
      <span ref={watchEnd} className="pointer-events-none absolute bottom-0 h-120 w-px" />
    </div>
  )
  return { count, end }
}
