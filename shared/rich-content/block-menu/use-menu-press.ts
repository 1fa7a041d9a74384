import { type MouseEvent, useRef } from 'react'
import { useAdvancedMenu } from '../app-bindings/menus'

/** A menu whose button opens it and, pressed again, closes it. `prepare` says whether there is anything to open. */
export function useMenuPress(prepare: (button: HTMLElement) => boolean) {
  const { isOpen, open, close, anchorElement, menuProps } = useAdvancedMenu()
  // A press outside closes the menu before it becomes a click here, which would open it again.
  const wasOpen = useRef(false)
  return {
    isOpen,
    anchorElement,
    menuProps,
    notePointerDown() {
      wasOpen.current = isOpen
    },
    press({ currentTarget, detail }: MouseEvent<HTMLElement>) {
      const isByPointer = detail > 0
      if (isByPointer && wasOpen.current) close()
      else if (prepare(currentTarget)) open(currentTarget)
    },
  }
}
