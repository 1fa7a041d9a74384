import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect } from 'react'

interface HeightWatchOptions {
  readonly enabled?: boolean
  readonly label: string
  onDiagnostic(message: string): void
}

/** Tells the developer of a box that holds something and has no height, so that nobody sees any of it. */
export function useHeightWatch(box: () => Element | null, { enabled = true, ...options }: HeightWatchOptions): void {
  const latest = useLatestRef({ ...options, box })
  useEffect(() => {
    const element = enabled ? latest.current.box() : null
    if (!element) return
    const check = () => {
      const { label, onDiagnostic } = latest.current
      if (element.clientHeight === 0 && element.scrollHeight > 0) onDiagnostic(`${label} has no visible height`)
    }
    // The first report comes at once, also for a box that has no size.
    const sizes = new ResizeObserver(check)
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [enabled, latest])
}
