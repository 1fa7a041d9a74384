// The blocks of a message ask for schemas, presentations and components within a few microtasks. What is asked in that
// time becomes one request.

import { loadChunk } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import type { KindComponentRow, KindRenderRequest, KindSchemaAndMeta } from '../tables'

/**
 * A group takes in further tiers for this many microtask turns, then closes and is read.
 */
const OPEN_TICKS = 4

type Tables = typeof import('../tables')
type Components = ReadonlyMap<string, readonly KindComponentRow[]>

interface TierValues {
  schemas: ReadonlyMap<string, KindSchemaAndMeta>
  presentations: ReadonlyMap<string, unknown>
  [components: `components:${string}`]: Components
}
type Tier = keyof TierValues

/**
 * Holds at most one set of slugs for each tier, so every caller in the group can pick its own
 * answer out of the shared result.
 */
interface Group {
  readonly slugs: Map<Tier, Set<string>>
  /** Reads all of it, once. */
  readonly result: Promise<(tier: Tier) => Promise<unknown>>
}

/**
 * The open groups and the count of groups read live in a global slot, not in this module. The
 * count goes up once a group, however many requests the group then makes.
 */
const groups = () => globalSlot('quendal.rich-content.kind-render-read', () => ({ open: [] as Group[], reads: 0 }))

const loadTables = (): Promise<Tables> => loadChunk(() => import('../tables'))

/**
 * Cuts the prefix off, so "components:web" gives "web". It is meant for component tiers alone; the
 * callers sort out the two other tiers first.
 */
const platformOf = (tier: Tier) => tier.slice('components:'.length)

function readTier(tables: Tables, tier: Tier, slugs: readonly string[]): Promise<unknown> {
  if (tier === 'schemas') return tables.getKindSchemasAndMetaBySlugsFromTables(slugs)
  if (tier === 'presentations') return tables.readKindPresentations(slugs)
  return tables.getKindComponentsBySlugs(slugs, platformOf(tier))
}

/**
 * Makes one request of all tiers and answers a function that picks a tier's part from it. A
 * platform without an entry in the answer gives an empty map, not undefined.
 */
async function readTogether(tables: Tables, slugs: ReadonlyMap<Tier, readonly string[]>) {
  const platforms = [...slugs].filter(([tier]) => tier !== 'schemas' && tier !== 'presentations')
  const request: KindRenderRequest = {
    schemas: slugs.get('schemas'),
    presentations: slugs.get('presentations'),
    components: new Map(platforms.map(([tier, kinds]) => [platformOf(tier), kinds])),
  }
  const sets = await tables.readKindRenderSets(request)
  return (tier: Tier) =>
    tier === 'schemas' || tier === 'presentations' ? sets[tier] : (sets.components.get(platformOf(tier)) ?? new Map())
}

async function readGroup(asked: Group['slugs']): Promise<(tier: Tier) => Promise<unknown>> {
  const tables = await loadTables()
  groups().reads += 1
  const slugs = new Map([...asked].map(([tier, kinds]) => [tier, [...kinds]] as const))
  // Keeps the promise of each tier's own read, so asking again for the same tier doesn't send a
  // second request.
  const alone = new Map<Tier, Promise<unknown>>()
  const readAlone = (tier: Tier) => {
    const read = alone.get(tier) ?? readTier(tables, tier, slugs.get(tier) ?? [])
    alone.set(tier, read)
    return read
  }
  // A single tier has nothing to be joined with, so it goes straight to its own read and needs no
  // fallback.
  if (slugs.size === 1) return readAlone
  try {
    const setOf = await readTogether(tables, slugs)
    return async (tier) => setOf(tier)
  } catch {
    // One tier that can't be read must not fail the others, so each is read by itself and has its own error.
    return readAlone
  }
}

function openGroup(): Group {
  const slugs: Group['slugs'] = new Map()
  async function read() {
    // The first await also lets the assignment to group below finish, which the lines after this
    // loop rely on.
    for (let tick = 0; tick < OPEN_TICKS; tick++) await null
    const { open } = groups()
    // The group leaves the open list before it is read, so nobody can add a tier that the request
    // would miss.
    open.splice(open.indexOf(group), 1)
    return readGroup(slugs)
  }
  const group: Group = { slugs, result: read() }
  groups().open.push(group)
  return group
}

async function readInGroup<Asked extends Tier>(tier: Asked, slugs: readonly string[]): Promise<TierValues[Asked]> {
  // A group that already has this tier is passed over, since its slugs would be replaced. Two
  // schema reads at once therefore land in two groups.
  const group = groups().open.find((open) => !open.slugs.has(tier)) ?? openGroup()
  group.slugs.set(tier, new Set(slugs))
  const readOf = await group.result
  return (await readOf(tier)) as TierValues[Asked]
}

export const readKindSchemas = (slugs: readonly string[]) => readInGroup('schemas', slugs)
export const readPresentations = (slugs: readonly string[]) => readInGroup('presentations', slugs)
export const readKindComponents = (slugs: readonly string[], platform: string): Promise<Components> =>
  readInGroup(`components:${platform}`, slugs)
