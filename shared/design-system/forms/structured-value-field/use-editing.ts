import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { type DOMAttributes, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

/**
 * Whether somebody is in the editor: until the keyboard is elsewhere, and the press that took it there is over. Replaced
 * earlier, the editor would drop the keyboard, or push away what is being pressed.
 */
export function useEditing(): [boolean, Pick<DOMAttributes<Element>, 'onFocus' | 'onBlur'>] {
  const [isEditing, setEditing] = useState(false)
  const hasKeyboard = useRef(false)

  useEffect(() => {
    if (!isEditing) return
    const listening = new AbortController()
    let pressed: EventTarget | null = null
    let isPressing = false
    let timer: ReturnType<typeof setTimeout> | undefined

    function look(): void {
      // It comes back when only the window has lost the keyboard.
      if (hasKeyboard.current || isPressing || !document.hasFocus()) return
      const { activeElement, body } = document
      const goal = activeElement === body ? pressed : activeElement
      keepInSight(goal instanceof Element ? goal : null, () => setEditing(false))
    }
    function follow(event: Event): void {
      if (event.type === 'pointerdown') pressed = event.target
      if (event.type !== 'focusout') isPressing = event.type === 'pointerdown'
      clearTimeout(timer)
      // After the click that the release brings, and once the keyboard has arrived.
      timer = setTimeout(look)
    }
    for (const type of ['pointerdown', 'pointerup', 'pointercancel', 'focusout']) {
      window.addEventListener(type, follow, { capture: true, signal: listening.signal })
    }
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [isEditing])

  return [
    isEditing,
    {
      onFocus() {
        hasKeyboard.current = true
        setEditing(true)
      },
      onBlur() {
        hasKeyboard.current = false
      },
    },
  ]
}

/** Changes the page, and scrolls by as much as the change has moved the element. */
function keepInSight(element: Element | null, change: () => void): void {
  const before = element?.getBoundingClientRect().top
  flushSync(change)
  if (!element?.isConnected || before === undefined) return
  const scroller = nearestScrollContainer(element) ?? document.scrollingElement
  scroller?.scrollBy({ top: element.getBoundingClientRect().top - before, behavior: 'instant' })
}
