import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useLayoutEffect, useState } from 'react'

/** Whether what would be so wide has to fold. Halves of pixels are only rounding. */
const mustFold = (available: number, natural: number | undefined): boolean =>
  natural !== undefined && natural > available + 0.5

const innerWidth = (element: Element): number => {
  const { paddingInlineStart, paddingInlineEnd } = getComputedStyle(element)
  return element.clientWidth - (Number.parseFloat(paddingInlineStart) || 0) - (Number.parseFloat(paddingInlineEnd) || 0)
}

const drawnWidth = (element: Element) => Math.max(element.getBoundingClientRect().width, element.scrollWidth)

const toolbarOf = (element: Element) => element.closest('[data-orvek-table-toolbar]') ?? element.parentElement

/** Calls at most once for each frame, and also while the page is hidden and draws none. */
function createFrameCall(call: () => void) {
  let cancel: (() => void) | undefined
  const run = () => {
    cancel = undefined
    call()
  }
  return {
    schedule() {
      if (cancel) return
      if (document.hidden) {
        const timer = setTimeout(run)
        cancel = () => clearTimeout(timer)
      } else {
        const frame = requestAnimationFrame(run)
        cancel = () => cancelAnimationFrame(frame)
      }
    },
    stop: () => cancel?.(),
  }
}

interface FoldParts {
  /** It is measured again when its contents change. */
  readonly measured: Element
  /** It is measured again when one of these gets another size. */
  readonly sized: readonly Element[]
  available(): number
  /** Its width while nothing is folded. */
  natural(available: number): number | undefined
}

function useFold(
  element: Element | null,
  enabled: boolean,
  partsOf: (element: Element) => FoldParts | undefined,
): boolean {
  const [folds, setFolds] = useState(false)
  const isWatched = enabled && element !== null
  if (!isWatched && folds) setFolds(false)
  const latest = useLatestRef(partsOf)
  useLayoutEffect(() => {
    const parts = isWatched ? latest.current(element) : undefined
    if (!parts) return
    let isFolded = false
    let natural: number | undefined
    const measure = () => {
      const available = parts.available()
      if (!(available > 0)) return
      // What is folded is narrow. The width from before decides when it unfolds.
      if (!isFolded) natural = parts.natural(available)
      isFolded = mustFold(available, natural)
      setFolds(isFolded)
    }
    const frame = createFrameCall(measure)
    measure()
    const sizes = new ResizeObserver(frame.schedule)
    for (const sized of parts.sized) sizes.observe(sized)
    const contents = new MutationObserver(frame.schedule)
    contents.observe(parts.measured, { childList: true, subtree: true, characterData: true })
    window.addEventListener('resize', frame.schedule)
    return () => {
      frame.stop()
      sizes.disconnect()
      contents.disconnect()
      window.removeEventListener('resize', frame.schedule)
    }
  }, [element, isWatched, latest])
  return folds && isWatched
}

/** Whether a part of the toolbar is wider than the toolbar has room. */
export const useToolbarFold = (element: Element | null, enabled: boolean): boolean =>
  useFold(element, enabled, (part) => {
    const toolbar = toolbarOf(part)
    if (!toolbar) return undefined
    return {
      measured: part,
      sized: [toolbar, part],
      available: () => innerWidth(toolbar),
      natural: () => drawnWidth(part) || undefined,
    }
  })

/** Whether the toolbar's row is wider than the table has room. */
export const useToolbarRowFold = (element: Element | null, enabled: boolean): boolean =>
  useFold(element, enabled, (part) => {
    const toolbar = toolbarOf(part)
    const bounds = toolbar?.parentElement
    if (!toolbar || !bounds) return undefined
    return {
      measured: toolbar,
      sized: [toolbar, bounds],
      available: () => Math.min(innerWidth(toolbar), innerWidth(bounds)),
      natural: (available) => (drawnWidth(toolbar) > available + 0.5 ? drawnWidth(toolbar) : undefined),
    }
  })
