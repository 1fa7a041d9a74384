import { useFocusReturn } from '@quendal/design-system/focus/focus-return'
import {
  MODAL_LAYER_Z,
  useFrontLayer,
  useModalLayer,
  useModalLayerOpen,
} from '@quendal/design-system/layers/layer-counts'
import { keepFloatingLayersInside } from '@quendal/design-system/layers/outside-presses'
import type { OverlayRoot } from '@quendal/design-system/layers/overlay-root'
import {
  type OverlayLayerOptions,
  type OverlayLayerProps,
  useOverlayLayer,
} from '@quendal/design-system/layers/use-overlay-layer'
import { Dialog as Primitive } from 'radix-ui'
import { type ComponentProps, use } from 'react'
import { DialogRootContext, useDialogModal } from './contexts'

/** The layer of a dialog, an alert dialog, a sheet or a drawer: it also counts as modal, and returns the focus. */
export function useWindowLayer(
  root: OverlayRoot | null,
  modal: boolean,
  own: OverlayLayerProps,
  options?: OverlayLayerOptions,
) {
  const onCloseAutoFocus = useFocusReturn(own.onCloseAutoFocus, root?.open)
  const layer = useOverlayLayer(root, { ...own, onCloseAutoFocus }, options)
  useModalLayer(modal && layer.isOpen)
  return { ...layer, props: { 'aria-modal': modal || undefined, ...layer.props } }
}

export type DialogContentPrimitiveProps = ComponentProps<typeof Primitive.Content> &
  Pick<OverlayLayerOptions, 'leavesEscape'>

/** Radix's content with the rules of our layers, for a dialog that draws its own card. */
export function DialogContentPrimitive({ leavesEscape, ...props }: DialogContentPrimitiveProps) {
  const modal = useDialogModal()
  const layer = useWindowLayer(use(DialogRootContext), modal, props, { leavesEscape })
  const isLifted = useModalLayerOpen() && !modal
  useFrontLayer(isLifted && layer.isOpen)
  return layer.wrap(
    <Primitive.Content
      {...props}
      {...layer.props}
      style={isLifted ? { ...props.style, zIndex: MODAL_LAYER_Z } : props.style}
      onInteractOutside={keepFloatingLayersInside(props.onInteractOutside)}
    />,
  )
}
