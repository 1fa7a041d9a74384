import { type RefObject, useLayoutEffect } from 'react'
import { type Focusable, isFocusable, tabStopsIn } from './focusable'

/**
 * When the row leaves the page while it holds the keyboard, the keyboard goes to the same control of the nearest
 * row that matches `alike`, else to any control among its neighbours, else to `last`. Left alone it would fall back to
 * the page's top.
 */
export function useNextFocus(
  rowRef: RefObject<HTMLElement | null>,
  alike: string,
  last?: RefObject<Focusable | null>,
): void {
  useLayoutEffect(() => {
    const row = rowRef.current
    // This clean-up runs while the row still stands in the page.
    return () => {
      const focused = document.activeElement
      if (!row?.parentElement || !focused || !row.contains(focused)) return
      const siblings = [...row.parentElement.children]
      const place = siblings.indexOf(row)
      const nearest = [...siblings.slice(place + 1), ...siblings.slice(0, place).reverse()]
      const stops: Element[] = tabStopsIn(row)
      const fromEnd = stops.reverse().indexOf(focused)
      // Wherever the page stands, such a row was in sight. Its neighbours may be far away.
      const preventScroll = getComputedStyle(row).position === 'sticky'

      queueMicrotask(() => {
        if (document.activeElement !== document.body) return
        const left = nearest.filter((sibling) => sibling.isConnected)
        const twins = left.filter((sibling) => sibling.matches(alike)).map((twin) => tabStopsIn(twin).at(-1 - fromEnd))
        const others = left.map((sibling) => tabStopsIn(sibling)[0] ?? sibling)
        for (const next of [...twins, ...others, last?.current]) {
          if (isFocusable(next)) next.focus({ preventScroll })
          if (document.activeElement === next) return
        }
      })
    }
  }, [rowRef, alike, last])
}
