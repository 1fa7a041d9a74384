import { ownValue } from '@quendal/kit/own-key'
import { isRecord } from '@quendal/kit/unknown-value'
import type { LiveContribution, LiveSection, LiveSnapshot } from './live-values'

interface Contributed {
  readonly owner: string
  readonly given: LiveContribution
}

export const sectionsOf = (contribution: LiveContribution): readonly LiveSection[] =>
  'sections' in contribution ? contribution.sections : contribution

/** A fact that says nothing yet: a part of the page may know more. */
const isOpenFact = (fact: unknown) => fact === undefined || fact === null || (isRecord(fact) && !('name' in fact))

/** The page's snapshot with what its parts add. Two parts that claim one section are a mistake, and throw. */
export function mergeLiveValues(snapshot: LiveSnapshot, contributions: readonly Contributed[]): LiveSnapshot {
  const identity = new Map(Object.entries(snapshot.identity ?? {}))
  const sections = [...(snapshot.sections ?? [])]
  const owners = new Map(sections.map(({ id }) => [id, 'page']))
  for (const { owner, given } of contributions) {
    const facts = 'sections' in given ? (given.identity ?? {}) : {}
    for (const [name, fact] of Object.entries(facts)) if (isOpenFact(identity.get(name))) identity.set(name, fact)
    for (const section of sectionsOf(given)) {
      const first = owners.get(section.id)
      if (first !== undefined) {
        throw new Error(`[live values] section "${section.id}" is claimed by both "${first}" and "${owner}"`)
      }
      owners.set(section.id, owner)
      sections.push(section)
    }
  }
  return { ...snapshot, identity: Object.fromEntries(identity), sections }
}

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
