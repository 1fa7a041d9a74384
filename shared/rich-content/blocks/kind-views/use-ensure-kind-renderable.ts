import { reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { hostStoreVersion, subscribeHost } from '@quendal/rich-content/host'
import { componentRegistry, kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useEffect, useSyncExternalStore } from 'react'
import type { ComponentResolution } from '../../kinds/content-ir/components'

const lacksBody = (found: ComponentResolution | null): found is ComponentResolution =>
  found?.resolvedBy === 'db' && found.source === 'db' && found.isActive && !found.componentSource?.trim()

function ensure(kind: string): void {
  if (!kindRegistry.getSchema(kind)) kindRegistry.requestSchema(kind)
  componentRegistry.requestComponent(kind, 'web', 'output')
  const found = componentRegistry.resolve(kind, 'web', 'output')
  const isBodiless = lacksBody(found)
  if (!isBodiless && !componentRegistry.wasRefused(kind)) return
  const message = isBodiless
    ? `"${kind}" is bound to the active component "${found.componentKey}" (source='db'), but the resolver holds no body for it, so the route refused it and the reader was shown the platform's bundled component instead. Nothing will fetch the body again on its own.`
    : `The reader was shown the platform's bundled component for "${kind}" because this organization's component row could not be READ — the request carried no session and the door refused it.`
  queueMicrotask(() =>
    reportKindComponentIncident({
      kind,
      errorType: 'component_read_refused',
      platform: 'web',
      role: 'output',
      componentKey: found?.componentKey ?? null,
      componentUpdatedAt: found?.updatedAt ?? null,
      message,
    }),
  )
}

/** Has the schema and the component of a kind read, also by a host that comes later. */
export function useEnsureKindRenderable(kind: string | null | undefined): void {
  const host = useSyncExternalStore(subscribeHost, hostStoreVersion, () => 0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another host has other registries.
  useEffect(() => {
    if (kind) ensure(kind)
  }, [kind, host])
}
