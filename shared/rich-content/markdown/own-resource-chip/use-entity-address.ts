import { useHostHook } from '@quendal/kit/host-hook'
import {
  type EntityRefHost,
  entityRefRegistryVersion,
  resolvedEntityRefHost,
  subscribeEntityRefRegistry,
} from '@quendal/records/entity-refs'
import { useSyncExternalStore } from 'react'

export interface ResolvedAddress {
  readonly href?: string
  /** Why there is none. */
  readonly refusal?: unknown
  readonly resolving: boolean
}

type UseAddress = NonNullable<EntityRefHost['useAddress']>
const useNoAddress: UseAddress = () => undefined

/** Draws again whenever the page around changes what it knows of record types. */
export const useEntityRegistry = (): number =>
  useSyncExternalStore(subscribeEntityRefRegistry, entityRefRegistryVersion, entityRefRegistryVersion)

/** Where a record is shown. A given address wins. */
export function useEntityAddress(token: string, id: string, href?: string): ResolvedAddress {
  useEntityRegistry()
  const { registry, adminHref, useAddress: ofHost } = resolvedEntityRefHost()
  const type = registry.canonical(token)
  const useAddress = useHostHook<UseAddress>(() => ofHost, useNoAddress)
  const answer = useAddress(type, href ? undefined : id, `EntityRef token="${token}"`)
  if (href) return { href, resolving: false }
  if (!answer)
    return { href: adminHref(type, id) ?? registry.describe(type)?.hrefFor?.(id) ?? undefined, resolving: false }
  if (answer.state === 'ready' || answer.state === 'resolving') {
    return { href: answer.href, resolving: answer.state === 'resolving' }
  }
  return { refusal: answer.reason, resolving: false }
}
