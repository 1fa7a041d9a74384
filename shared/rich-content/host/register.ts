import { withoutUndefined } from '@quendal/kit/without-undefined'
import { declinedCapabilities } from './missing'
import { getHostStore, type HostCapabilities, type HostLayer, tellHostChanged } from './store'

type Entries = Record<string, unknown>

function layerOf(layer: HostLayer): Entries {
  const store = getHostStore()
  if (layer === 'app') return store.host as Entries
  // The plain entries are those of the layer "app". As soon as there are layers, readers look for them there.
  store.layers ??= { app: store.host }
  store.layers[layer] ??= {}
  return store.layers[layer] as Entries
}

function takeBack(from: Entries, given: Entries): void {
  for (const [name, value] of Object.entries(given)) if (from[name] === value) delete from[name]
}

/**
 * Adds to what the page around gives to rich content, so that several can register one after another; the members of
 * `app` are added one by one. Answers a function that takes back whatever nobody has replaced since.
 */
export function registerKindHost(capabilities: Partial<HostCapabilities>, layer: HostLayer = 'app'): () => void {
  const { app: given, ...others } = withoutUndefined(capabilities)
  const members = withoutUndefined((given ?? {}) as Entries)
  const entries = layerOf(layer)
  // Readers compare identities, so every change makes a new record.
  if (given) entries.app = { ...(entries.app as Entries | undefined), ...members }
  Object.assign(entries, others)
  tellHostChanged()

  let stands = true
  return () => {
    if (!stands) return
    stands = false
    takeBack(entries, others)
    if (given) {
      const left = { ...(entries.app as Entries | undefined) }
      takeBack(left, members)
      if (Object.keys(left).length > 0) entries.app = left
      else delete entries.app
    }
    tellHostChanged()
  }
}

/**
 * Nobody is told that these are missing. Names are those of the warnings: "kindRegistry", and "app.useCanvas" for a
 * member of `app`.
 */
export function declineCapabilities(names: Iterable<string>): void {
  for (const name of names) declinedCapabilities()[name] = true
}
