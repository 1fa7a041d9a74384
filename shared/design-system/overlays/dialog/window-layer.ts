import { returnFocusTo, useOpener } from '@quendal/design-system/focus/focus-return'
import { besideNotices, besideOpener, useTabRing } from '@quendal/design-system/focus/tab-ring'
import { useModalLayer } from '@quendal/design-system/layers/layer-counts'
import { keepFloatingLayersInside } from '@quendal/design-system/layers/outside-presses'
import type { OverlayRoot } from '@quendal/design-system/layers/overlay-root'
import {
  type OverlayLayerOptions,
  type OverlayLayerProps,
  useOverlayLayer,
} from '@quendal/design-system/layers/use-overlay-layer'
import { doublePressBeganAt } from '@quendal/design-system/press/double-press'
import { swallowEvent } from '@quendal/design-system/press/swallow-event'
import type { Dialog } from 'radix-ui'
import { type ComponentProps, type MouseEvent, useLayoutEffect, useRef } from 'react'

type WindowLayerProps = OverlayLayerProps &
  Pick<
    ComponentProps<typeof Dialog.Content>,
    'onKeyDown' | 'onMouseDownCapture' | 'onClickCapture' | 'onPointerDownOutside' | 'onInteractOutside'
  >

/**
 * The layer of a dialog, an alert dialog, a sheet or a drawer. It counts as modal, gives the keyboard back, has a place
 * in the order of Tab, and ignores the second half of a double press that opened it.
 */
export function useWindowLayer(
  root: OverlayRoot | null,
  modal: boolean,
  own: WindowLayerProps,
  options?: OverlayLayerOptions,
) {
  const openerOf = useOpener(root?.open)
  const onCloseAutoFocus = returnFocusTo(openerOf, own.onCloseAutoFocus)
  const layer = useOverlayLayer(root, { ...own, onCloseAutoFocus }, options)
  useModalLayer(modal && layer.isOpen)
  const leaveByTab = useTabRing(layer.isOpen ? layer.element : null, (element) =>
    modal ? besideNotices(element) : besideOpener(openerOf(element)),
  )
  const isMeant = useMeantPresses(layer.isOpen)

  const props: WindowLayerProps = {
    ...layer.props,
    onKeyDown(event) {
      own.onKeyDown?.(event)
      leaveByTab(event)
    },
    onMouseDownCapture(event: MouseEvent<HTMLDivElement>) {
      own.onMouseDownCapture?.(event)
      // It would give the keyboard to a button that the next Enter then presses.
      if (!isMeant(doublePressBeganAt())) event.preventDefault()
    },
    onClickCapture(event: MouseEvent<HTMLDivElement>) {
      // The click of a key has no count.
      if (event.detail > 0 && !isMeant(doublePressBeganAt())) swallowEvent(event)
      else own.onClickCapture?.(event)
    },
    onPointerDownOutside(event) {
      own.onPointerDownOutside?.(event)
      if (!isMeant(doublePressBeganAt())) event.preventDefault()
    },
    onInteractOutside: keepFloatingLayersInside(own.onInteractOutside),
  }
  return { ...layer, props: { 'aria-modal': modal || undefined, ...props } }
}

/** Answers whether a press that began at that time can have been meant for the window. */
function useMeantPresses(open: boolean): (beganAt: number | undefined) => boolean {
  const openedAt = useRef(0)
  useLayoutEffect(() => {
    if (open) openedAt.current = performance.now()
  }, [open])
  return (beganAt) => beganAt === undefined || beganAt > openedAt.current
}
