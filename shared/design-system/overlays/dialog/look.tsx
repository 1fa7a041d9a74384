import { useBodyLayer } from '@quendal/design-system/layers/body-layer'
import { PortalContainerProvider } from '@quendal/design-system/layers/portal-container'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentProps, use, useLayoutEffect } from 'react'

export const LOOK_ATTRIBUTE = 'data-orvek-look'

const LookContext = sharedContext('quendal.design-system.look-context', 'web')

/** "web" by default. "desktop" has rules of its own for dialogs; other looks only style. */
export const useLook = (): string => use(LookContext)

type LookScopeProps = ComponentProps<'div'> & { look: string }

export function LookScope(props: LookScopeProps) {
  return (
    <LookContext value={props.look}>{props.look === 'web' ? props.children : <MarkedScope {...props} />}</LookContext>
  )
}

function markLookLayer(layer: HTMLElement): void {
  layer.dataset.slot = 'look-layer'
}

/** Overlays leave the scope's element through a portal, so they get a layer that carries the look too. */
function MarkedScope({ look, children, ...props }: LookScopeProps) {
  // One layer for all looks: an open overlay keeps its container, and would leave the page with it.
  const layer = useBodyLayer(markLookLayer)
  useLayoutEffect(() => layer?.setAttribute(LOOK_ATTRIBUTE, look), [layer, look])
  return (
    <div {...props} {...{ [LOOK_ATTRIBUTE]: look }}>
      <PortalContainerProvider container={layer}>{children}</PortalContainerProvider>
    </div>
  )
}
