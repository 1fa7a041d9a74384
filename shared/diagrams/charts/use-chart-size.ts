import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'

// On a server React warns of layout effects, and there is nothing to measure.
const useBeforePaint = typeof document === 'undefined' ? useEffect : useLayoutEffect

interface ChartSize {
  readonly ref: RefObject<HTMLDivElement | null>
  readonly width: number
  readonly height: number
  /** What is drawn earlier is drawn twice. It becomes true before the first paint. */
  readonly isMeasured: boolean
}

/** The element's size in whole pixels. Until it has one, the given size holds: the library draws nothing without. */
export function useChartSize(width = 480, height = 140): ChartSize {
  const ref = useRef<HTMLDivElement>(null)
  const [size, setSize] = useState({ width, height, isMeasured: false })

  useBeforePaint(() => {
    const element = ref.current
    if (!element) return undefined
    function measure(): void {
      const { offsetWidth, offsetHeight } = element ?? {}
      setSize((now) => {
        const next = { width: offsetWidth || now.width, height: offsetHeight || now.height, isMeasured: true }
        return now.isMeasured && next.width === now.width && next.height === now.height ? now : next
      })
    }
    measure()
    if (typeof ResizeObserver === 'undefined') return undefined
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])

  return { ref, ...size }
}

export function useChartWidth(width = 480): Pick<ChartSize, 'ref' | 'width'> {
  const { ref, width: measured } = useChartSize(width)
  return { ref, width: measured }
}
