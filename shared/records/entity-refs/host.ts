import type { TapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { globalSlot } from '@quendal/kit/global-slot'
import { openWindow } from '@quendal/kit/outbound'
import { settings } from '@quendal/settings'
import type { ComponentType } from 'react'

export interface EntityType {
  readonly Icon?: ComponentType<{ className?: string }>
  hrefFor?(id: string): string | null | undefined
}

export interface EntityAddress {
  /** `ready`, `resolving`, or any other word when the address was refused. */
  readonly state: string
  readonly href?: string
  readonly reason?: unknown
}

export interface PeekRequest {
  readonly kind: string
  readonly id: string
  readonly href?: string
  readonly anchor?: Element
  readonly trigger: 'click'
  readonly fallbackHref?: string
}

/** What the page around gives to links that lead to records. */
export interface EntityRefHost {
  readonly registry?: {
    /** The name under which the page knows the type. */
    canonical(token: string): string
    describe(token: string): EntityType | null | undefined
  }
  adminHref?(token: string, id: string): string | null | undefined
  hasPeek?(token: string): boolean
  openPeek?(request: PeekRequest): unknown
  /** A hook. It gets no id where the address is known already. */
  useAddress?(token: string, id: string | undefined, label?: string): EntityAddress | null | undefined
  /** Draws a link to an address of the web site. Without it, such links open outside. */
  readonly Link?: TapTargetLinkComponent
  readonly ErrorMenu?: ComponentType<{ error: unknown }>
  readonly Person?: ComponentType<{ person: unknown; className?: string }>
}

const hostSlot = () =>
  globalSlot<{ host?: EntityRefHost; warned: boolean }>('quendal.records-ui.entity-ref-host', () => ({ warned: false }))

const registrySlot = () =>
  globalSlot('quendal.associations.entity-ref.registry-version', () => ({ value: 0, listeners: new Set<() => void>() }))

/** Registers the host, or takes it away, and has every reference drawn again. */
export function configureEntityRefs(host: EntityRefHost | undefined): void {
  hostSlot().host = host
  const registry = registrySlot()
  registry.value++
  for (const listener of [...registry.listeners]) listener()
}

export const entityRefHost = (): EntityRefHost | undefined => hostSlot().host
export const hasEntityRefHost = (): boolean => hostSlot().host !== undefined

export const entityRefRegistryVersion = (): number => registrySlot().value

export function subscribeEntityRefRegistry(listener: () => void): () => void {
  const { listeners } = registrySlot()
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The web site's address of one of its paths. A page of ours has none of them, and would lead its window nowhere. */
export const webAddressOf = (href: string): string => (/^\/(?!\/)/.test(href) ? settings.web + href : href)

const NO_HOST =
  '[@quendal/associations/entity-ref] Entity reference host is not configured. Call configureEntityRefs(...) before rendering references.'

function openOutside({ fallbackHref, href }: PeekRequest): void {
  const address = fallbackHref ?? href
  if (address) openWindow(webAddressOf(address), '_blank', 'noopener')
}

type Parts = 'Link' | 'ErrorMenu' | 'Person'

type ResolvedEntityRefHost = Required<Omit<EntityRefHost, Parts>> &
  Pick<EntityRefHost, Parts> & { readonly configured: boolean }

/** The host with everything that it leaves out. */
export function resolvedEntityRefHost(): ResolvedEntityRefHost {
  const slot = hostSlot()
  const { host } = slot
  if (!host && !slot.warned) {
    slot.warned = true
    console.warn(NO_HOST)
  }
  return {
    ...host,
    registry: host?.registry ?? { canonical: (token: string) => token, describe: () => undefined },
    adminHref: host?.adminHref ?? (() => undefined),
    hasPeek: host?.hasPeek ?? (() => false),
    openPeek: host?.openPeek ?? openOutside,
    useAddress: host?.useAddress ?? (() => undefined),
    configured: host !== undefined,
  }
}

/** The person wants the link in a tab or a window of its own. */
export const isModifiedClick = (
  click: Pick<MouseEvent, 'metaKey' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'button'>,
): boolean => click.metaKey || click.ctrlKey || click.shiftKey || click.altKey || click.button === 1
