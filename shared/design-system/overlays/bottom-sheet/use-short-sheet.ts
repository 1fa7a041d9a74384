import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useLayoutEffect, useState } from 'react'

/** A sheet is short while its content needs less than this share of the window's height. */
export const SHORT_SHEET_SHARE = 0.4

export interface SheetMeasure<Content> {
  /** The height that the content would take by itself, in pixels. */
  natural(element: Content): number
  /** The element whose size says when to look again. */
  watch(element: Content): Element | null | undefined
}

/** Whether a sheet's content is short enough for the sheet to fit it. A change of `key` measures again. */
export function useShortSheet<Content extends Element>(
  open: boolean,
  element: Content | null | undefined,
  measure: SheetMeasure<Content>,
  key?: unknown,
): boolean {
  const [isShort, setIsShort] = useState(false)
  const latestMeasure = useLatestRef(measure)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for content that was swapped.
  useLayoutEffect(() => {
    if (!open || !element) return
    const check = () => setIsShort(latestMeasure.current.natural(element) < SHORT_SHEET_SHARE * window.innerHeight)
    check()
    const watched = latestMeasure.current.watch(element)
    if (!watched) return
    const sizes = new ResizeObserver(check)
    sizes.observe(watched)
    return () => sizes.disconnect()
  }, [open, element, latestMeasure, key])
  return isShort
}
