import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { isMenuStillLoading, useAdvancedMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { type MouseEvent, useEffect, useEffectEvent, useRef } from 'react'

/** These events show that somebody no longer waits for a menu. */
const TURNS_AWAY = ['pointerdown', 'focusin', 'keydown'] as const

/** A menu whose button opens it and, pressed again, closes it. `prepare` says whether there is anything to open. */
export function useMenuPress(prepare: (button: HTMLElement) => boolean) {
  const { isOpen, open, close, anchorElement, menuProps } = useAdvancedMenu()
  // A press outside closes the menu before it becomes a click here, which would open it again.
  const wasOpen = useRef(false)
  // Else a menu that comes late would open under the hands of whoever does something else by then.
  const giveUp = useEffectEvent((event: Event) => {
    const isStillMeant =
      event instanceof KeyboardEvent ? event.key !== 'Escape' : event instanceof PointerEvent && isSecondHalf(event)
    if (isMenuStillLoading() && !isStillMeant) close()
  })
  useEffect(() => {
    if (!isOpen || !isMenuStillLoading()) return
    const left = new AbortController()
    for (const type of TURNS_AWAY) document.addEventListener(type, giveUp, { capture: true, signal: left.signal })
    return () => left.abort()
  }, [isOpen])
  return {
    isOpen,
    anchorElement,
    menuProps,
    notePointerDown() {
      wasOpen.current = isOpen && !isMenuStillLoading()
    },
    press(event: MouseEvent<HTMLElement>) {
      const { currentTarget, detail } = event
      const isByPointer = detail > 0
      if (isByPointer && wasOpen.current) close()
      else if (prepare(currentTarget)) open(currentTarget)
    },
  }
}
