import { isSecondHalf, latestPointerPress } from '@quendal/kit/presses/double-press'
import { outdateKeys, outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { sharedContext } from '@quendal/kit/shared-context'
import { useComposedRefs } from 'radix-ui/internal'
import {
  type FocusEvent,
  type PointerEvent,
  type ReactNode,
  type Ref,
  use,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { focusedElement } from '../focus/focus-moves'
import { useFocusRescue } from '../focus/focus-rescue'
import { type EscapeHandler, holdOffRadixEscape, useEscapeLayer } from './escape-stack'
import { useLayersOpenedAbove } from './layer-counts'
import type { OverlayRoot } from './overlay-root'

interface InnerLayer {
  readonly anchored: boolean
  raise(): void
}

const InnerLayersContext = sharedContext<Set<InnerLayer> | null>('quendal.design-system.inner-layers', null)

/** The props of a Radix content part that a layer has a say in. */
export interface OverlayLayerProps {
  ref?: Ref<HTMLDivElement>
  /** Asked before Escape closes the overlay; cancelling the event refuses. */
  onEscapeKeyDown?: EscapeHandler
  onCloseAutoFocus?(event: Event): void
  onPointerDownCapture?(event: PointerEvent<HTMLDivElement>): void
  onPointerDownOutside?(event: CustomEvent<{ originalEvent: globalThis.PointerEvent }>): void
  onFocusCapture?(event: FocusEvent<HTMLDivElement>): void
}

export interface OverlayLayerOptions {
  /** It hangs on an element of the layer around it, and so stays above that one whichever is pressed. */
  anchored?: boolean
  /** Whether this Escape is none of the overlay's business. */
  leavesEscape?(event: KeyboardEvent, element: HTMLElement): boolean
}

/** The field that had the keyboard has gone with its layer. Its caret now stands at the page's end, and the engine scrolls there. */
function dropLostCaret(): void {
  const selection = getSelection()
  if (selection?.type === 'Caret' && !focusedElement()) selection.removeAllRanges()
}

/**
 * What every Radix content part of ours goes through. It stands on the escape stack while open and comes to the top
 * when pressed or focused, and the keyboard is not lost when its opener has gone. Spread `props` on the part, and
 * `wrap` the part. Under a root that is not ours, Escape stays with Radix.
 */
export function useOverlayLayer(
  root: OverlayRoot | null,
  own: OverlayLayerProps,
  { anchored = false, leavesEscape }: OverlayLayerOptions = {},
) {
  const [element, setElement] = useState<HTMLDivElement | null>(null)
  const ref = useComposedRefs(own.ref, setElement)
  // The part's wrapper also runs while the overlay is closed or leaving.
  const isOpen = element !== null && root?.open !== false

  const raiseAlone = useEscapeLayer(isOpen && root !== null, (event) => {
    if (element && leavesEscape?.(event, element)) return 'pass'
    own.onEscapeKeyDown?.(event)
    if (event.defaultPrevented) return
    event.preventDefault()
    root?.setOpen(false)
  })

  const siblings = use(InnerLayersContext)
  const [innerLayers] = useState(() => new Set<InnerLayer>())
  const layer = useMemo(() => {
    function raise() {
      raiseAlone()
      for (const inner of innerLayers) if (inner.anchored) inner.raise()
    }
    return { anchored, raise }
  }, [anchored, raiseAlone, innerLayers])

  useEffect(() => {
    if (!isOpen) return
    // Effects run from the inside out: what opened together with this layer is on the stack already, below it.
    for (const inner of innerLayers) inner.raise()
    siblings?.add(layer)
    return () => void siblings?.delete(layer)
  }, [isOpen, innerLayers, siblings, layer])

  // Radix overlooks the press outside that opens another layer: by then its own lies behind that, and hears no press.
  const layersAbove = useLayersOpenedAbove(anchored && isOpen)
  useEffect(() => {
    if (layersAbove > 0 && innerLayers.size === 0) root?.setOpen(false)
  }, [layersAbove, innerLayers, root])

  // A choice pressed twice closes the layer with its first half. The second must not press what lies behind.
  const pressInside = useRef<ReturnType<typeof latestPointerPress>>(undefined)
  useLayoutEffect(() => {
    if (!isOpen) return
    return () => {
      if (element.contains(document.activeElement)) outdateKeys()
      if (pressInside.current && pressInside.current === latestPointerPress()) outdatePresses()
    }
  }, [isOpen, element])

  const rescueFocus = useFocusRescue(isOpen ? element : null)

  return {
    element,
    isOpen,
    /** Whether a window is open that was opened from this layer. It would go with it, and all that was typed there. */
    holdsWindow: () => [...innerLayers].some((inner) => !inner.anchored),
    wrap: (content: ReactNode) => <InnerLayersContext value={innerLayers}>{content}</InnerLayersContext>,
    props: {
      ref,
      onEscapeKeyDown: root ? holdOffRadixEscape : own.onEscapeKeyDown,
      onCloseAutoFocus(event: Event) {
        dropLostCaret()
        own.onCloseAutoFocus?.(event)
        // After Radix has tried the trigger.
        queueMicrotask(rescueFocus)
      },
      onPointerDownCapture(event: PointerEvent<HTMLDivElement>) {
        own.onPointerDownCapture?.(event)
        pressInside.current = latestPointerPress()
        layer.raise()
      },
      onPointerDownOutside(event: CustomEvent<{ originalEvent: globalThis.PointerEvent }>) {
        own.onPointerDownOutside?.(event)
        // The first half of a double press has opened the layer, or would have closed it.
        if (isSecondHalf(event.detail.originalEvent)) event.preventDefault()
      },
      onFocusCapture(event: FocusEvent<HTMLDivElement>) {
        own.onFocusCapture?.(event)
        layer.raise()
      },
    },
  }
}
