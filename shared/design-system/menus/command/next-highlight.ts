// When the highlighted row leaves together with others, `cmdk` leaves the highlight with it: none is lit among the rows
// that take their place, and Enter does nothing.
import { sharedContext } from '@quendal/kit/shared-context'
import { type RefObject, useContext, useLayoutEffect, useMemo, useReducer, useRef, useState } from 'react'

interface HighlightWatch {
  rowCame(): void
  highlightedRowLeft(value: string): void
}

export const HighlightWatchContext = sharedContext<HighlightWatch | null>('@quendal/design-system/command-watch', null)

/** For each row: lets the menu know when it comes, and when it takes the highlight away with it. */
export function useHighlightReport(row: RefObject<Element | null>, value: string | undefined): void {
  const watch = useContext(HighlightWatchContext)
  useLayoutEffect(() => {
    watch?.rowCame()
    return () => {
      if (value !== undefined && row.current?.ariaSelected === 'true') watch?.highlightedRowLeft(value)
    }
  }, [watch, row, value])
}

/**
 * Lights the row that came back, or else the first one, as soon as there are rows again. `briefValue` is to be the
 * value of a menu whose caller does not hold the highlight; it is there for one render only.
 */
export function useNextHighlight(menu: RefObject<Element | null>, tellHolder: ((value: string) => void) | undefined) {
  const lostValue = useRef<string>(undefined)
  const [arrivals, rowCame] = useReducer((count: number) => count + 1, 0)
  const [briefValue, setBriefValue] = useState<string>()
  const watch = useMemo<HighlightWatch>(
    () => ({
      rowCame,
      highlightedRowLeft(value) {
        lostValue.current = value
      },
    }),
    [],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a row that comes can take the highlight.
  useLayoutEffect(() => {
    if (lostValue.current === undefined) return
    const rows = menu.current?.querySelectorAll('[cmdk-item]:not([aria-disabled="true"])') ?? []
    const values = [...rows].map((row) => row.getAttribute('data-value') ?? '')
    const next = values.find((value) => value === lostValue.current) ?? values[0]
    if (!next) return
    lostValue.current = undefined
    tellHolder?.(next)
    setBriefValue(next)
  }, [arrivals])
  useLayoutEffect(() => {
    if (briefValue !== undefined) setBriefValue(undefined)
  }, [briefValue])

  return { watch, briefValue }
}
