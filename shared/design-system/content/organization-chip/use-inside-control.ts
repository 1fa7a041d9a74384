import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

const CONTROLS =
  'button, a[href], label, summary, [role="button"], [role="option"], [role="menuitem"], [role="tab"], [role="link"], [cmdk-item]'

/** Whether the element stands in something that is pressed as a whole, and so may hold no button of its own. */
export function useInsideControl(): { ref: RefObject<HTMLSpanElement | null>; isInside: boolean } {
  const ref = useRef<HTMLSpanElement>(null)
  const [isInside, setInside] = useState(true)
  // After every layout: what stands around it may change at any time.
  useLayoutEffect(() => setInside(Boolean(ref.current?.parentElement?.closest(CONTROLS))))
  return { ref, isInside }
}
