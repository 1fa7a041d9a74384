import { useCallback, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

interface ElementSize {
  /** With borders and padding, in CSS pixels; null until it has been measured. */
  readonly width: number | null
  readonly height: number | null
}

const UNMEASURED: ElementSize = { width: null, height: null }

/** Measures the element that gets the answered `ref`. `beforePaint` draws a new size in the frame that brought it. */
export function useElementSize({ beforePaint = false }: { readonly beforePaint?: boolean } = {}) {
  const [size, setSize] = useState(UNMEASURED)
  const observer = useRef<ResizeObserver>(undefined)
  const ref = useCallback(
    (element: Element | null) => {
      observer.current?.disconnect()
      observer.current = undefined
      if (!element) return
      observer.current = new ResizeObserver(([entry]) => {
        const box = entry?.borderBoxSize[0]
        if (!box) return
        const { inlineSize: width, blockSize: height } = box
        const commit = () =>
          setSize((last) => (last.width === width && last.height === height ? last : { width, height }))
        if (beforePaint) flushSync(commit)
        else commit()
      })
      observer.current.observe(element, { box: 'border-box' })
    },
    [beforePaint],
  )
  return { ref, ...size }
}
