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
import { useArrival } from '@quendal/kit/presses/use-arrival'
import type { Dialog } from 'radix-ui'
import type { ComponentProps } from 'react'

type WindowLayerProps = OverlayLayerProps &
  Pick<ComponentProps<typeof Dialog.Content>, 'onKeyDown' | 'onInteractOutside'>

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
  useArrival(layer.isOpen)

  const props: WindowLayerProps = {
    ...layer.props,
    onKeyDown(event) {
      own.onKeyDown?.(event)
      leaveByTab(event)
    },
    onInteractOutside: keepFloatingLayersInside(own.onInteractOutside),
  }
  return { ...layer, props: { 'aria-modal': modal || undefined, ...props } }
}
