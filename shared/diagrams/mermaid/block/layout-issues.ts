import { readHostCapability } from '@quendal/rich-content/store'
import { useEffect, useState } from 'react'
import type { LayoutFindings } from '../layout-measure'

/** For the drawing's letters and its frame to come to rest. */
const SETTLE_MS = 400

export const layoutIssueCount = ({ overlaps, outOfBounds, text }: LayoutFindings): number =>
  overlaps.length + outOfBounds.length + text.filter(({ clipped }) => clipped).length

export function layoutIssueText(count: number | undefined): string | undefined {
  if (!count || count < 0) return undefined
  return count === 1 ? '1 layout issue' : `${count} layout issues`
}

/** How many things overlap, are cut off or leave the drawing; nothing while that isn't known. */
export function useLayoutIssues(drawing: SVGSVGElement | null, isEnabled: boolean): number | undefined {
  const [count, setCount] = useState<number>()
  useEffect(() => {
    if (!drawing || !isEnabled) return setCount(undefined)
    let isNewest = true
    const timer = setTimeout(async () => {
      const load = readHostCapability('loadLayoutMeasure')
      if (!load) return
      try {
        const { measure } = await load()
        if (isNewest && drawing.isConnected) setCount(layoutIssueCount(measure(drawing)))
      } catch {
        // The count is a hint, and a drawing does without one.
        if (isNewest) setCount(undefined)
      }
    }, SETTLE_MS)
    return () => {
      isNewest = false
      clearTimeout(timer)
    }
  }, [drawing, isEnabled])
  return count
}
