import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { useState } from 'react'

/** Measures the element that gets the answered `ref`, in whole pixels and before the first paint. */
export function useOffsetSize<Kind extends HTMLElement>() {
  const [size, setSize] = useState({ width: 0, height: 0 })
  const ref = useSizeRef<Kind>(({ offsetWidth: width, offsetHeight: height }) =>
    setSize((last) => (last.width === width && last.height === height ? last : { width, height })),
  )
  return { ref, ...size }
}
