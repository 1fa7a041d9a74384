import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { type RefObject, useEffect, useRef } from 'react'

/**
 * Whoever opens another page from within the one before is at its heading then, and screen readers say it. A navigation
 * that outlasts the change keeps the keyboard.
 */
export function useHeadingFocus(place: string | undefined): RefObject<HTMLDivElement | null> {
  const content = useRef<HTMLDivElement>(null)
  const last = useRef(place)
  useEffect(() => {
    const before = last.current
    last.current = place
    if (before === undefined || before === place || !content.current) return

    const left = new AbortController()
    const { signal } = left
    // Most pages read their rows before they have a heading.
    const arriving = new MutationObserver(goToHeading)
    signal.addEventListener('abort', () => arriving.disconnect())
    arriving.observe(content.current, { childList: true, subtree: true })
    const leave = () => left.abort()
    for (const event of ['keydown', 'pointerdown']) document.addEventListener(event, leave, { signal, capture: true })
    goToHeading()
    return leave

    function goToHeading(): void {
      const isElsewhere = focusedElement() !== undefined
      const heading = content.current?.querySelector<HTMLElement>('h1, h2, h3')
      if (isElsewhere || heading) leave()
      if (isElsewhere || !heading) return
      heading.tabIndex = -1
      focusInPlace(heading)
    }
  }, [place])
  return content
}
