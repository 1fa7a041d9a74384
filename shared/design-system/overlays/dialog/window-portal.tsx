import type { OverlayPortalProps, OverlayRootContext } from '@quendal/design-system/layers/overlay-root'
import {
  type PortalContainer,
  PortalContainerProvider,
  useOverlayContainer,
} from '@quendal/design-system/layers/portal-container'
import { type ComponentType, use } from 'react'
import { NestedTargetContext } from './contexts'

/** Where a dialog, alert dialog, sheet or drawer opens: in a window around it, it would lie under the other windows. */
export function useDialogTarget(RootContext: OverlayRootContext, explicit: PortalContainer | undefined) {
  const around = use(NestedTargetContext)
  return useOverlayContainer(use(RootContext)?.open, explicit, around?.target)
}

/** The portal of such a family. What opens inside is drawn beside it too, and not in the window around. */
export function createWindowPortal(RootContext: OverlayRootContext, Primitive: ComponentType<OverlayPortalProps>) {
  return function Portal({ container: explicit, ...props }: OverlayPortalProps) {
    const { container, waiting } = useDialogTarget(RootContext, explicit)
    return (
      <PortalContainerProvider container={container}>
        {!waiting && <Primitive {...props} container={container} />}
      </PortalContainerProvider>
    )
  }
}
