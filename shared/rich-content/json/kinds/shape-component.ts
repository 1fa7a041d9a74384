import { GENERIC_STRUCTURED_COMPONENT_KEY } from '@quendal/content-ir/tables/component-rows'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { getComponentRegistry } from './component-registry'

/** Whether the kind has a view that everybody shares. It follows the registry. */
export function useShapeComponentState(kind: string): 'checking' | 'component' | 'generic' | 'unread' {
  const registry = getComponentRegistry()
  useSyncExternalStore(registry.subscribe, registry.getVersion, registry.getVersion)
  const [ensured, setEnsured] = useState<string>()
  const isSettled = registry.hasSettledFor(kind, 'web')
  useEffect(() => {
    // Asked again when the registry has forgotten it, as it does when another person takes over the page.
    if (isSettled && ensured === kind) return
    let isCurrent = true
    registry.ensureComponent(kind, 'web').finally(() => isCurrent && setEnsured(kind))
    return () => {
      isCurrent = false
    }
  }, [kind, isSettled, ensured, registry])
  if (ensured !== kind) return 'checking'
  if (registry.readFailedFor(kind, 'web')) return 'unread'
  if (!isSettled) return 'checking'
  const found = registry.resolveShared(kind, 'web', 'output')
  return found && found.componentKey !== GENERIC_STRUCTURED_COMPONENT_KEY ? 'component' : 'generic'
}
