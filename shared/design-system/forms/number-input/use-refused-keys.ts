import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useEffect } from 'react'

/** What the element would hold after this entry; nothing when only the entry itself can tell. */
function textAfter(element: HTMLInputElement, { data, dataTransfer, inputType }: InputEvent): string | undefined {
  const { value, selectionStart, selectionEnd } = element
  const inserted = data ?? dataTransfer?.getData('text/plain')
  if (!inputType.startsWith('insert') || inserted == null || selectionStart === null) return undefined
  return value.slice(0, selectionStart) + inserted + value.slice(selectionEnd ?? selectionStart)
}

/**
 * Refuses entries before they are made. Undone by React afterwards, each would throw the caret to the end, and the next
 * digit with it.
 */
export function useRefusedKeys(
  elementRef: RefObject<HTMLInputElement | null>,
  accepts: (text: string) => boolean,
  onRefused: () => void,
): void {
  const latest = useLatestRef({ accepts, onRefused })
  useEffect(() => {
    const element = elementRef.current
    if (!element) return
    function beforeInput(event: InputEvent): void {
      // What an input method composes may be digits only at its end.
      if (!element || event.isComposing) return
      const text = textAfter(element, event)
      if (text === undefined || latest.current.accepts(text)) return
      event.preventDefault()
      latest.current.onRefused()
    }
    element.addEventListener('beforeinput', beforeInput)
    return () => element.removeEventListener('beforeinput', beforeInput)
  }, [elementRef, latest])
}
