/*
 * Puts the rules of a layer around Radix's content. The root's context and the modality go into
 * the window layer, whose props are spread after the caller's and so win over them.
 */
import { MODAL_LAYER_Z, useFrontLayer, useModalLayerOpen } from '@quendal/design-system/layers/layer-counts'
import type { OverlayLayerOptions } from '@quendal/design-system/layers/use-overlay-layer'
import { Dialog as Primitive } from 'radix-ui'
import { type ComponentProps, use } from 'react'
import { DialogRootContext, useDialogModal } from './contexts'
import { useWindowLayer } from './window-layer'

type DialogContentPrimitiveProps = ComponentProps<typeof Primitive.Content> & Pick<OverlayLayerOptions, 'leavesEscape'>

/** Radix's content with the rules of our layers, for a dialog that draws its own card. */
export function DialogContentPrimitive({ leavesEscape, ...props }: DialogContentPrimitiveProps) {
  const modal = useDialogModal()
  const layer = useWindowLayer(use(DialogRootContext), modal, props, { leavesEscape })
  // The hook stands first so that no render skips it. A window without modality rises to the modal
  // layer's z-index while such a layer is open.
  const isLifted = useModalLayerOpen() && !modal
  useFrontLayer(isLifted && layer.isOpen)
  return layer.wrap(
    <Primitive.Content
      {...props}
      {...layer.props}
      style={isLifted ? { ...props.style, zIndex: MODAL_LAYER_Z } : props.style}
    />,
  )
}
