/*
 * Puts its children in a marked div within a Radix focus scope that neither traps nor loops the
 * keyboard, and cancels that scope's own moves of the focus.
 */
import { FocusScope } from 'radix-ui/internal'
import { type ReactNode, type Ref, useState } from 'react'
import { focusedElement, focusInPlace } from '../focus/focus-moves'
import { isModalLayerOpen } from './layer-counts'
import { FLOATING_LAYER_ATTR } from './outside-presses'

/** Marks a floating subtree. Its focus scope pauses a modal layer's trap, so the keyboard can come in. */
export function FloatingLayer({ children, ref }: { children?: ReactNode; ref?: Ref<HTMLDivElement> }) {
  // Read during the first render, before anything in the layer can take the focus.
  const [focusedBefore] = useState(focusedElement)

  function returnLostFocus(event: Event) {
    event.preventDefault()
    // Focus that already stands elsewhere stays there.
    if (!focusedElement() && isModalLayerOpen() && focusedBefore?.isConnected) focusInPlace(focusedBefore)
  }

  return (
    <FocusScope.Root
      asChild
      trapped={false}
      loop={false}
      onMountAutoFocus={(event) => event.preventDefault()}
      onUnmountAutoFocus={returnLostFocus}
    >
      <div ref={ref} {...{ [FLOATING_LAYER_ATTR]: '' }} style={{ pointerEvents: 'auto' }}>
        {children}
      </div>
    </FocusScope.Root>
  )
}
