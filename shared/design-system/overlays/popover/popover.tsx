/*
 * Joins Radix's popover to the design system's layers, focus rules and looks. The root, the portal
 * and the content share one context, through which the content learns of the popover it belongs
 * to. `PopoverContent` passes its props through `Panel`, which turns look words into classes, to
 * `PopoverContentPrimitive`, which adds the behaviour; a panel that draws itself can use the
 * latter directly.
 */
import { keepFocusMovedElsewhere } from '@quendal/design-system/focus/focus-return'
import { useLiftAboveTrigger } from '@quendal/design-system/focus/lift-above-trigger'
import { pressKeepsItsTarget } from '@quendal/design-system/focus/press-guard'
import { InsidePopoverContext } from '@quendal/design-system/layers/inside-popover'
import { useFrontLayer } from '@quendal/design-system/layers/layer-counts'
import { keepNoticesInside } from '@quendal/design-system/layers/outside-presses'
import {
  createOverlayPortal,
  createOverlayRoot,
  inOverlayPortal,
  overlayRootContext,
} from '@quendal/design-system/layers/overlay-root'
import { usePlaceWithRoom } from '@quendal/design-system/layers/place-with-room'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import { Popover as Primitive } from 'radix-ui'
import { type ComponentProps, use } from 'react'
import { type PopoverLook, withPopoverLook } from './looks'

/**
 * Root, portal and content must be given this same object, or they would not find each other.
 */
const RootContext = overlayRootContext('popover')

export const Popover = createOverlayRoot(RootContext, Primitive.Root)

export const PopoverTrigger = Primitive.Trigger
export const PopoverAnchor = Primitive.Anchor
export const PopoverArrow = Primitive.Arrow
export const PopoverPortal = createOverlayPortal(RootContext, Primitive.Portal)

/** Radix's content with the rules of our layers and no look, for a panel that draws its own. */
export function PopoverContentPrimitive(props: ComponentProps<typeof Primitive.Content>) {
  const guard = pressKeepsItsTarget(props)
  // The guard's handlers replace the caller's here, so that the layer hook builds upon them. The
  // ref and the close handler are wrapped around the caller's own.
  const layer = useOverlayLayer(
    use(RootContext),
    {
      ...props,
      ...guard,
      ref: useLiftAboveTrigger(props.ref),
      onCloseAutoFocus: keepFocusMovedElsewhere(props.onCloseAutoFocus),
    },
    { anchored: true },
  )
  // Needs the element that the layer hook answers, so it has to follow that call.
  const place = usePlaceWithRoom(props.side, layer.element)
  useFrontLayer(layer.isOpen)
  // The order of the spreads matters: the place overrides the caller's props, and the layer's
  // props override the guard that they were built from.
  return layer.wrap(
    <InsidePopoverContext value={true}>
      <Primitive.Content
        {...props}
        {...place}
        {...guard}
        {...layer.props}
        onInteractOutside={keepNoticesInside(props.onInteractOutside)}
      />
    </InsidePopoverContext>,
  )
}

function Panel(props: ComponentProps<typeof Primitive.Content> & PopoverLook) {
  // The defaults stand before the spread, so a caller's `align`, `sideOffset` or
  // `collisionPadding` wins.
  return <PopoverContentPrimitive align="center" sideOffset={4} collisionPadding={16} {...withPopoverLook(props)} />
}

export const PopoverContent = Object.assign(inOverlayPortal(RootContext, Primitive.Portal, Panel), {
  displayName: 'PopoverContent',
})

export type PopoverContentProps = ComponentProps<typeof PopoverContent>
