import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefCallback, useCallback } from 'react'

/** Reads an element as it comes, which is before the first paint, and whenever its size has changed. */
export function useSizeRef<Kind extends Element>(read: (element: Kind) => void): RefCallback<Kind> {
  const latest = useLatestRef(read)
  return useCallback(
    (element) => {
      if (!element) return
      latest.current(element)
      const sizes = new ResizeObserver(() => latest.current(element))
      sizes.observe(element)
      return () => sizes.disconnect()
    },
    [latest],
  )
}
