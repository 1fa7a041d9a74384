// What the page shows right now, for agents and for applets' surfaces. The page's screen publishes it, and parts add to it.
import { globalSlot } from '@quendal/kit/global-slot'
import { createListeners } from '@quendal/kit/listeners'
import { isRecord } from '@quendal/kit/unknown-value'

interface LiveSection {
  readonly id: string
  readonly title: string
  readonly role?: string
  readonly value?: unknown
  /** A section that has it is read only when somebody asks. */
  readonly load?: () => unknown
}

export interface LiveSnapshot {
  readonly surfaceName?: string | null
  readonly kind?: string
  readonly title?: string
  readonly route?: unknown
  readonly url?: string
  /** Who and what is in view, by name. */
  readonly identity?: Readonly<Record<string, unknown>>
  /** What the person has selected, by name. */
  readonly selection?: Readonly<Record<string, unknown>>
  readonly errors?: readonly unknown[]
  readonly requests?: readonly unknown[]
  readonly sections?: readonly LiveSection[]
}

type LiveContribution =
  readonly LiveSection[] | { readonly identity?: LiveSnapshot['identity']; readonly sections: readonly LiveSection[] }

interface LiveOutline {
  readonly surfaceName: string | null
  readonly kind: string | undefined
  readonly title: string | undefined
  readonly loadable: readonly Pick<LiveSection, 'id' | 'title'>[]
}

interface LiveValues {
  /** The latest publisher that is still there speaks for the page. Returns its removal, as `contribute` does. */
  publish(read: () => LiveSnapshot): () => void
  contribute(owner: string, read: () => LiveContribution): () => void
  /** Says that what a reader answers has changed. */
  touch(): void
  has(): boolean
  read(): LiveSnapshot | null
  outline(): LiveOutline | null
  readFor(surfaceName: string): LiveSnapshot | null
  subscribe(listener: () => void): () => void
  /** Rises with each change. */
  version(): number
}

interface Contributed {
  readonly owner: string
  readonly given: LiveContribution
}

const sectionsOf = (contribution: LiveContribution): readonly LiveSection[] =>
  'sections' in contribution ? contribution.sections : contribution

/** A fact that says nothing yet: a part of the page may know more. */
const isOpenFact = (fact: unknown) => fact === undefined || fact === null || (isRecord(fact) && !('name' in fact))

/** The page's snapshot with what its parts add. Two parts that claim one section are a mistake, and throw. */
function mergeLiveValues(snapshot: LiveSnapshot, contributions: readonly Contributed[]): LiveSnapshot {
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

export function createLiveValues(): LiveValues {
  const publishers = new Map<number, () => LiveSnapshot>()
  const contributions = new Map<number, { readonly owner: string; readonly read: () => LiveContribution }>()
  const { subscribe, tell } = createListeners('[live values] a listener threw')
  let ids = 0
  let version = 0

  function touch() {
    version += 1
    tell()
  }

  function add<Reader>(readers: Map<number, Reader>, reader: Reader) {
    const id = ++ids
    readers.set(id, reader)
    touch()
    return () => {
      if (readers.delete(id)) touch()
    }
  }

  const published = () => [...publishers.values()].at(-1)?.() ?? null
  const contributed = () => [...contributions.values()].map(({ owner, read }) => ({ owner, given: read() }))

  function read(): LiveSnapshot | null {
    const snapshot = published()
    return snapshot && mergeLiveValues(snapshot, contributed())
  }

  return {
    publish: (reader) => add(publishers, reader),
    contribute: (owner, reader) => add(contributions, { owner, read: reader }),
    touch,
    has: () => publishers.size > 0,
    read,
    outline() {
      const snapshot = published()
      if (!snapshot) return null
      const { surfaceName = null, kind, title, sections = [] } = snapshot
      const all = [...sections, ...contributed().flatMap(({ given }) => sectionsOf(given))]
      const loadable = all.filter(({ load }) => load).map((section) => ({ id: section.id, title: section.title }))
      return { surfaceName, kind, title, loadable }
    },
    readFor(surfaceName) {
      const snapshot = read()
      return snapshot?.surfaceName === surfaceName ? snapshot : null
    },
    subscribe,
    version: () => version,
  }
}

/** The page's own. */
export const pageLiveValues = globalSlot('quendal.applets.live-values', createLiveValues)
