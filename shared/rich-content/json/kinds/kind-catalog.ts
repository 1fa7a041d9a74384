/*
 * Joins what the page's registry holds on kinds with the rows of the tables, and answers for one
 * kind at a time. A read waits for the host's loader, then follows field references outward from
 * the asked kind, one table query for each level. What it meets is merged into sorted entries in
 * which rows overlay definitions, and is wrapped with a lookup by name. When the tables fail, the
 * definitions alone make up the answer and the reason travels with it, provided they include the
 * asked kind.
 */
import { titleCaseLabel } from '@quendal/content-ir/kind-slugs'
import { getPackageKindRegistry, type KindDefinition } from '@quendal/content-ir/registry'
import { type KindFields, referencedKinds } from '@quendal/content-ir/schema'
import type { KindEntry } from '@quendal/content-ir/tables'
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { fieldOf } from '@quendal/kit/unknown-value'
import { awaitHostLoader } from '../../host'

/** The parts of a kind that came with the page. */
interface KindFacets {
  readonly legacyBlockType: string | null
  readonly artifactCanvasType: string | null
  readonly hasToMarkdown: boolean
  readonly hasToLegacyServerData: boolean
  readonly hasComponent: boolean
  readonly persistStructured: boolean
}

interface KindCatalogEntry {
  readonly kind: string
  readonly label: string
  /** Compiled into the page, known from the tables alone, or both. */
  readonly source: 'system' | 'content_ir' | 'both'
  readonly tier: string | null
  readonly dbRowId: string | null
  /**
   * Null for an entry without a row, and also where the row leaves it out.
   */
  readonly isActive: boolean | null
  readonly family: string | null
  readonly facets: KindFacets
  readonly fields: KindFields
  readonly emittedJsonSchema: unknown
  readonly isContractArtifact: boolean
  readonly referencedKinds: readonly string[]
  readonly referencedBy: readonly string[]
}

export interface KindCatalogRead {
  readonly entry: KindCatalogEntry | null
  readonly entries: readonly KindCatalogEntry[]
  resolve(kind: string): { readonly kind: string; readonly fields: KindFields } | undefined
  /** Why only what came with the page is in it. */
  readonly offlineReason: string | null
}

/** An embedding may name the compiled kinds itself. */
const catalogSlot = () =>
  globalSlot('quendal.rich-content.kind-catalog', () => ({
    compiled: null as ReadonlySet<string> | null,
    savedSlugs: new Map<string, unknown>(),
  }))

/**
 * A set put in the slot wins. Otherwise the set is worked out from the registry at each call and
 * isn't kept in the slot.
 */
const compiledKinds = (): ReadonlySet<string> =>
  catalogSlot().compiled ??
  new Set(
    getPackageKindRegistry()
      .listCompiledDefinitions()
      .map(({ kind }) => kind),
  )

const NO_FACETS: KindFacets = {
  legacyBlockType: null,
  artifactCanvasType: null,
  hasToMarkdown: false,
  hasToLegacyServerData: false,
  hasComponent: false,
  persistStructured: false,
}

const fieldsOf = ({ schema }: KindDefinition): KindFields => schema?.fields ?? {}

/**
 * The null row id marks an entry that no table row has confirmed. Both reference lists start
 * empty, since buildKindCatalog fills them once the rows are laid over.
 */
const entryOfDefinition = (definition: KindDefinition, isCompiled: boolean): KindCatalogEntry => ({
  kind: definition.kind,
  label: titleCaseLabel(definition.kind),
  source: isCompiled ? 'system' : 'content_ir',
  tier: definition.tier ?? null,
  dbRowId: null,
  isActive: null,
  family: null,
  facets: {
    legacyBlockType: definition.legacyBlockType ?? null,
    artifactCanvasType: definition.artifact?.canvasType ?? null,
    hasToMarkdown: typeof definition.toMarkdown === 'function',
    hasToLegacyServerData: typeof definition.toLegacyServerData === 'function',
    hasComponent: Boolean(definition.component),
    persistStructured: fieldOf(definition.persistence, 'persistStructured') === true,
  },
  fields: fieldsOf(definition),
  emittedJsonSchema: null,
  isContractArtifact: false,
  referencedKinds: [],
  referencedBy: [],
})

/** What the page knows of kinds, with what the tables say laid over it. */
export function buildKindCatalog(
  definitions: readonly KindDefinition[],
  summaries: readonly KindEntry[],
  compiled: ReadonlySet<string>,
): KindCatalogEntry[] {
  // Keyed by kind, so of two definitions with the same kind the later one stays.
  const entries = new Map(
    definitions.map((definition) => [definition.kind, entryOfDefinition(definition, compiled.has(definition.kind))]),
  )
  for (const summary of summaries) {
    const { slug: kind, fields } = summary
    const known = entries.get(kind)
    // The row replaces the whole entry; tier and facets are all that is carried over from the
    // definition. A definition that isn't compiled stays 'content_ir' even when it has a row.
    entries.set(kind, {
      kind,
      label: summary.label,
      source: known && compiled.has(kind) ? 'both' : 'content_ir',
      tier: known?.tier ?? null,
      dbRowId: summary.id,
      isActive: summary.isActive ?? null,
      family: summary.family,
      facets: known?.facets ?? NO_FACETS,
      fields,
      emittedJsonSchema: summary.emittedJsonSchema ?? null,
      isContractArtifact: summary.isContractArtifact,
      referencedKinds: [],
      referencedBy: [],
    })
  }
  // References are taken after the overlay, so a row's fields decide them and not the
  // definition's.
  const sorted = [...entries.values()]
    .toSorted((one, other) => one.kind.localeCompare(other.kind))
    .map((entry) => ({ ...entry, referencedKinds: referencedKinds(entry.fields) }))
  // The same references turned round: if recipe names step, step gets recipe. Walking the sorted
  // list leaves each of these lists sorted too. A name without an entry is collected here but
  // shows up nowhere.
  const referencedBy = new Map<string, string[]>()
  for (const { kind, referencedKinds: named } of sorted)
    for (const other of named) referencedBy.set(other, [...(referencedBy.get(other) ?? []), kind])
  return sorted.map((entry) => ({ ...entry, referencedBy: referencedBy.get(entry.kind) ?? [] }))
}

function catalogRead(entries: readonly KindCatalogEntry[], kind: string, offlineReason: string | null) {
  const byKind = new Map(entries.map((entry) => [entry.kind, entry]))
  return { entry: byKind.get(kind) ?? null, entries, resolve: (name: string) => byKind.get(name), offlineReason }
}

/** Reads a kind and all that its fields lead to. Without the tables the page's own definitions have to do. */
export async function readKindCatalogFor(kind: string): Promise<KindCatalogRead> {
  // Awaited outside the try below, so a failure here rejects the read and doesn't lead to the
  // fallback.
  await awaitHostLoader()
  const definitions = getPackageKindRegistry().listDefinitions()
  const byKind = new Map(definitions.map((definition) => [definition.kind, definition]))
  // Kinds may name each other in a circle. Each name enters the frontier once, which is what ends
  // the loop.
  const met = new Set([kind])
  const summaries: KindEntry[] = []
  try {
    const { getKindEntriesBySlugsFromTables } = await import('@quendal/content-ir/tables')
    for (let frontier = [kind]; frontier.length > 0; ) {
      const found = await getKindEntriesBySlugsFromTables(frontier)
      summaries.push(...found)
      const answered = new Set(found.map(({ slug }) => slug))
      // A kind without a row is still followed through the page's definition. One that neither
      // side knows adds nothing.
      const unanswered = frontier.flatMap((name) => (answered.has(name) ? [] : (byKind.get(name) ?? [])))
      const named = [...found.map(({ fields }) => fields), ...unanswered.map(fieldsOf)].flatMap(referencedKinds)
      frontier = [...new Set(named)].filter((name) => !met.has(name))
      for (const name of frontier) met.add(name)
    }
  } catch (failure) {
    // A failure in any round discards the rows gathered so far, so the entries never mix read and
    // unread levels. All definitions go in, since the walk didn't get to its end.
    const known = catalogRead(buildKindCatalog(definitions, [], compiledKinds()), kind, messageOf(failure))
    // A kind that the page doesn't know either is passed on as a failure, because "not registered"
    // would be a claim that nobody could check.
    if (known.entry) return known
    throw failure
  }
  // Definitions that the walk didn't reach are left out, so referencedBy names just the referrers
  // among the kinds reached from the asked one.
  const near = definitions.filter((definition) => met.has(definition.kind))
  return catalogRead(buildKindCatalog(near, summaries, compiledKinds()), kind, null)
}
