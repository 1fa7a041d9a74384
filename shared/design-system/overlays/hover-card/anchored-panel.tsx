/*
 * Puts a Radix popover's content into a portal and joins it to the layer system. The outer
 * component settles the container and the inner one runs the layer, focus and placement hooks,
 * which therefore start once there is somewhere to mount.
 */
import { useLiftAboveTrigger } from '@quendal/design-system/focus/lift-above-trigger'
import { keepFloatingLayersInside } from '@quendal/design-system/layers/outside-presses'
import type { OverlayRoot } from '@quendal/design-system/layers/overlay-root'
import { usePlaceWithRoom } from '@quendal/design-system/layers/place-with-room'
import { type PortalContainer, useOverlayContainer } from '@quendal/design-system/layers/portal-container'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import { Popover } from 'radix-ui'
import type { ComponentProps } from 'react'

export interface AnchoredPanelProps extends ComponentProps<typeof Popover.Content> {
  root: OverlayRoot
  container?: PortalContainer
}

/** The content of a Radix popover as one of our layers, with no look of its own. Mount it for one opening. */
export function AnchoredPanel({ container: explicit, ...props }: AnchoredPanelProps) {
  const { container, waiting } = useOverlayContainer(true, explicit)
  if (waiting) return null
  return (
    <Popover.Portal container={container}>
      <Panel {...props} />
    </Popover.Portal>
  )
}

/**
 * The layer's props and the placement come after the caller's and win over them. The caller's
 * `onInteractOutside` is not lost: it is handed to `keepFloatingLayersInside`, whose result takes
 * its place.
 */
function Panel({ root, side, ...props }: Omit<AnchoredPanelProps, 'container'>) {
  const layer = useOverlayLayer(root, { ...props, ref: useLiftAboveTrigger(props.ref) }, { anchored: true })
  return layer.wrap(
    <Popover.Content
      {...props}
      {...layer.props}
      {...usePlaceWithRoom(side, layer.element)}
      onInteractOutside={keepFloatingLayersInside(props.onInteractOutside)}
    />,
  )
}
