import { type RefCallback, type RefObject, useCallback, useLayoutEffect, useRef } from 'react'

/**
 * The reference of a button over a text. When the button leaves the page or is switched off while it has the keyboard,
 * the text gets that; else it would fall back to the page's top.
 */
export function useFocusBackToText(textRef: RefObject<HTMLElement | null>, isOff = false): RefCallback<HTMLElement> {
  const buttonRef = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    if (isOff && buttonRef.current && buttonRef.current === document.activeElement) textRef.current?.focus()
  }, [isOff, textRef])
  return useCallback(
    (button) => {
      buttonRef.current = button
      // React calls this while the button still stands in the page.
      return () => {
        if (button !== document.activeElement) return
        queueMicrotask(() => document.activeElement === document.body && textRef.current?.focus())
      }
    },
    [textRef],
  )
}
