// The host's registries, as everything that draws kinds reaches them. They are looked for at each use, so one that is
// registered late is used from then on. This module also tells the readers of JSON which kinds are gone, as it loads:
// never mark it as free of side effects.

import { ComponentResolver } from '@quendal/content-ir/components'
import type { PackageKindRegistry } from '@quendal/content-ir/registry'
import { globalSlot } from '@quendal/kit/global-slot'
import { readHostCapability, warnHostMissing } from '@quendal/rich-content/host'
import { setKindStateProbe } from '@quendal/rich-content/kind-json/known-kinds'
import { hasKindDataClient } from '@quendal/rich-content/kinds/data'

export interface ComponentRegistry extends ComponentResolver {
  /** Its components could not be read, since the person has no right to. */
  wasRefused(kind: string): boolean
  debugSnapshot(): Readonly<Record<string, unknown>>
}

type HostRegistries = { kindRegistry: PackageKindRegistry; componentRegistry: ComponentRegistry }

const nothing = () => undefined
const no = () => false
const zero = () => 0
const subscribesToNothing = () => () => {}

const NO_KINDS: Partial<Record<keyof PackageKindRegistry, unknown>> = {
  getDefinition: nothing,
  getSchema: nothing,
  getEmittedJsonSchema: nothing,
  getDeclaredLoadingComponent: nothing,
  isKnownKind: no,
  isRenderableKind: no,
  listDefinitions: () => [],
  getKindVersion: zero,
  getVersion: zero,
  subscribeKind: subscribesToNothing,
  subscribeVersion: subscribesToNothing,
  onSchemaArrived: subscribesToNothing,
  ensureWarm: () => Promise.resolve(),
  requestSchema: nothing,
  resolver: { get: nothing, request: nothing },
}

const noComponents = () =>
  globalSlot('quendal.rich-content.empty-component-resolver', () =>
    Object.assign(new ComponentResolver(), { wasRefused: no, debugSnapshot: () => ({ host: 'bare' }) }),
  )

/** Reads each member from the host's registry, else from the inert one. */
function hostRegistry<Name extends keyof HostRegistries>(name: Name, inert: () => object, sentence: string) {
  return new Proxy({} as HostRegistries[Name], {
    get(_, member) {
      // An object that answers `then` passes for a promise wherever it is awaited.
      if (typeof member === 'symbol' || member === 'then') return undefined
      const ofHost = readHostCapability(name)
      if (!ofHost) warnHostMissing(name, sentence)
      const registry = ofHost ?? inert()
      const value: unknown = Reflect.get(registry, member)
      return typeof value === 'function' ? value.bind(registry) : value
    },
  })
}

export const kindRegistry = hostRegistry(
  'kindRegistry',
  () => NO_KINDS,
  'no kinds are known (kind JSON renders through the generic structured floor)',
)
export const componentRegistry = hostRegistry(
  'componentRegistry',
  noComponents,
  'no kind components resolve beyond the compiled floor',
)

setKindStateProbe((kind) => {
  const registry = readHostCapability('kindRegistry')
  if (!registry || !hasKindDataClient()) return 'unknown'
  const state = registry.schemaState?.(kind)
  // The tables may lack a kind that the page itself draws, such as that of an artifact.
  if (state === 'loaded' || registry.getDefinition?.(kind)?.legacyBlockType) return 'registered'
  return state === 'absent' ? 'absent' : 'unknown'
})
