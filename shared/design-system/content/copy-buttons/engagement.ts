import { type FocusEvent, type PointerEvent, useMemo, useState } from 'react'

/** How somebody showed that they may want to copy. */
export type CopyEngagement = 'hover' | 'focus' | 'press'

function isKeyboardFocus(element: Element): boolean {
  try {
    return element.matches(':focus-visible')
  } catch {
    // Without such a test, every focus counts.
    return true
  }
}

/** The first engagement stays, but for a press: that also opens the controls. */
export function useCopyEngagement() {
  const [engagement, setEngagement] = useState<CopyEngagement>()
  const handlers = useMemo(() => {
    const engage = (next: CopyEngagement) => setEngagement((now) => (next === 'press' ? next : (now ?? next)))
    return {
      onPointerEnter: ({ pointerType }: PointerEvent) => pointerType === 'mouse' && engage('hover'),
      onFocus: ({ target }: FocusEvent) => isKeyboardFocus(target) && engage('focus'),
      onClick: () => engage('press'),
    }
  }, [])
  return { engagement, handlers }
}
