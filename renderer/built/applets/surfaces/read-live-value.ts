import { ownValue } from '@quendal/kit/own-value'
import type { LiveSnapshot } from './live-values'

const OWN_FIELDS = ['selection', 'errors', 'requests', 'title', 'route', 'url', 'kind', 'identity'] as const

/** One value by its name: a field of the snapshot, a fact, a selected thing or a section, in this order. */
export function readLiveValue(snapshot: LiveSnapshot, name: string): unknown {
  const { identity = {}, selection = {}, sections = [] } = snapshot
  if (name === 'on-demand') {
    return sections.filter(({ load }) => load).map(({ id, title, role }) => ({ id, title, role }))
  }
  const field = OWN_FIELDS.find((one) => one === name)
  if (field) return snapshot[field]
  if (Object.hasOwn(identity, name)) return identity[name]
  return Object.hasOwn(selection, name) ? ownValue(selection, name) : sections.find(({ id }) => id === name)?.value
}
