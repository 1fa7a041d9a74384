import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { sameValue } from '@quendal/diagrams/layouts/node-facts'
import { useCallback, useEffect, useState } from 'react'

/** Runs after the next drawing has been laid out. The answer cancels it. */
export function afterTwoFrames(run: () => void): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(run)
  })
  return () => cancelAnimationFrame(frame)
}

/**
 * Measures an element once it has a size, and again only on request: a graph must not be arranged anew at each step of a
 * window that is drawn larger.
 */
export function useMeasuredFrame<Frame>(
  find: (() => Element | null | undefined) | undefined,
  measure: (element: Element) => Frame | undefined,
): { readonly frame: Frame | undefined; retake(): void } {
  const [frame, setFrame] = useState<Frame>()
  const latest = useLatestRef({ find, measure })
  const retake = useCallback((): boolean => {
    const element = latest.current.find?.()
    const taken = element && latest.current.measure(element)
    if (taken) setFrame((last) => (sameValue(last, taken) ? last : taken))
    return Boolean(taken)
  }, [latest])

  const isWanted = find !== undefined
  useEffect(() => {
    if (!isWanted) return
    let cancel = () => {}
    const sizes = new ResizeObserver(() => takeSoon())
    const takeSoon = () => {
      cancel()
      cancel = afterTwoFrames(() => {
        const element = latest.current.find?.()
        if (retake()) sizes.disconnect()
        else if (element) sizes.observe(element)
      })
    }
    takeSoon()
    return () => {
      cancel()
      sizes.disconnect()
    }
  }, [isWanted, latest, retake])
  return { frame, retake }
}
