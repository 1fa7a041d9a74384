import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { type RefObject, useEffect, useRef } from 'react'
import { focusOnceThere } from '../arriving-focus'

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
    return focusOnceThere(content.current, 'h1, h2, h3', () => !focusedElement())
  }, [place])
  return content
}
