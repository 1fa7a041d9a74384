// What screens ask that list, pick, start and inspect kinds.

import { callAll, listAll, page, readOne, searchFilterOf } from '@quendal/data'
import { quoted } from '@quendal/data/rest/address-values'
import type { Filters } from '@quendal/data/rest/client'
import type { KindDefinitionRow } from '@quendal/data/tables/content_ir.generated'
import { isUuid } from '@quendal/kit/format'
import { messageOf } from '@quendal/kit/message-of'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { chunkKindKeys, isMemberReader, kindDataDb } from '@quendal/rich-content/kinds/data'
import type { KindSchema } from '../schema'
import { KIND_DEFINITION_TABLE, KIND_EDGE_TABLE, KIND_EXAMPLE_TABLE, KINDS_USING_FUNCTION } from './declarations'
import { getKindSchemaBySlugFromTables } from './definitions'
import { kindFamilyFromMetadata } from './derive-schema'
import { type KindRenderReadError, KindTablesError, readOrWord } from './errors'

/**
 * Bounds the one page of edges that is read for a parent.
 */
const MOST_CHILDREN = 1000
/**
 * Takes the family as text out of a JSON column that only members may read. It is null for a row
 * without a family, and SQL comparisons with null don't match, so the filters that exclude
 * families must let null through by name.
 */
const FAMILY = 'metadata->>family'
/** No visitor may read these. */
const MEMBER_COLUMNS = ['metadata', 'is_contract_artifact', 'organization_id', 'created_by'] as const

/**
 * Words a failure by its `reason`, whereas `withMessage` uses the message of the underlying cause.
 */
const inWords = (start: string) => (failure: KindRenderReadError) => new KindTablesError(`${start}: ${failure.reason}`)
const withMessage = (start: string) => (failure: KindRenderReadError) =>
  new KindTablesError(`${start}: ${messageOf(failure.cause)}`)

export interface KindSummary {
  readonly id: string
  readonly kind: string
  readonly label: string | null
  readonly isActive: boolean | null
  /** This and what follows is unknown to visitors. */
  readonly family: string | null
  /**
   * False for visitors too, because the column isn't read for them.
   */
  readonly isContractArtifact: boolean
  readonly organizationId: string | null
  readonly createdBy: string | null
}

export interface KindSearch {
  /** Words that must all be found, or an id. */
  readonly query?: string
  readonly filter?: {
    /**
     * `on` wants true, while `not_off` also takes kinds whose flag is null.
     */
    readonly active?: 'on' | 'not_off'
    readonly hasSchema?: boolean
    /**
     * This and the two family filters have no effect for visitors.
     */
    readonly noContractArtifacts?: boolean
    readonly excludeFamilies?: readonly string[]
    readonly excludeFamilySuffix?: string
  }
  /** Whose kinds: the platform's, one's own, or any other word for those of others. */
  readonly owner?: { readonly lane: string; readonly systemOrganizationId: string; readonly meId?: string | null }
  readonly from?: number
  readonly limit?: number
  readonly count?: boolean
  readonly signal?: AbortSignal
}

type Definitions<Request> = Request & Filters<KindDefinitionRow>

/**
 * An id is matched alone and in lower case. Otherwise each word adds an `or` over the columns, and
 * these groups must all hold: for `red box` one word may be found in the label and the other in
 * the kind. A blank query adds no condition.
 */
function matching<Request>(rows: Definitions<Request>, query: string, isMember: boolean): Definitions<Request> {
  const text = query.trim()
  if (isUuid(text)) return rows.eq('id', text.toLowerCase())
  const columns = ['label', 'kind', ...(isMember ? [FAMILY] : [])]
  return text
    .split(/\s+/)
    .filter(Boolean)
    .reduce((narrowed, word) => narrowed.or(searchFilterOf(columns, word)), rows)
}

function filtered<Request>(
  rows: Definitions<Request>,
  filter: NonNullable<KindSearch['filter']>,
  isMember: boolean,
): Definitions<Request> {
  const { active, hasSchema, noContractArtifacts, excludeFamilies = [], excludeFamilySuffix: suffix } = filter
  let narrowed = rows
  if (active === 'on') narrowed = narrowed.is('is_active', true)
  if (active === 'not_off') narrowed = narrowed.not('is_active', 'is', false)
  if (hasSchema) narrowed = narrowed.not('emitted_json_schema', 'is', null)
  // What follows names columns that visitors may not read, so their query must be finished here.
  if (!isMember) return narrowed
  // Written as "not true" so that rows with null stay in, as they would not with a comparison to
  // false.
  if (noContractArtifacts) narrowed = narrowed.not('is_contract_artifact', 'is', true)
  if (excludeFamilies.length > 0) {
    // `not in` alone would also drop the rows that have no family.
    narrowed = narrowed.or(`${FAMILY}.is.null,${FAMILY}.not.in.(${excludeFamilies.map(quoted).join()})`)
  }
  if (suffix) {
    // Backslash, `%` and `_` have a meaning in a LIKE pattern, so they are escaped to be taken
    // literally: the suffix `_old` becomes `%\_old` before it is quoted.
    const ending = quoted(`%${suffix.replace(/[\\%_]/g, '\\$&')}`)
    narrowed = narrowed.or(`${FAMILY}.is.null,${FAMILY}.not.like.${ending}`)
  }
  return narrowed
}

const NOBODY = '00000000-0000-0000-0000-000000000000'

/**
 * Splits the kinds into lanes that don't overlap: those of the system organization, then among the
 * rest those the reader created and those created by others. Kinds without an organization or
 * without a creator would fall out of a bare `neq`, so null is asked for beside it.
 */
function owned<Request>(
  rows: Definitions<Request>,
  { lane, systemOrganizationId, meId }: NonNullable<KindSearch['owner']>,
): Definitions<Request> {
  if (lane === 'public') return rows.eq('organization_id', systemOrganizationId)
  const ofOthers = rows.or(`organization_id.is.null,organization_id.neq.${quoted(systemOrganizationId)}`)
  // Without an id the filter must stay and match `NOBODY`; leaving it out would list the kinds of
  // others as one's own.
  if (lane === 'mine') return ofOthers.eq('created_by', meId || NOBODY)
  // When the reader's id is unknown, nothing can be told apart as theirs, so everything outside
  // the system organization is listed.
  return meId ? ofOthers.or(`created_by.is.null,created_by.neq.${quoted(meId)}`) : ofOthers
}

export async function searchKindSummaries(search: KindSearch = {}) {
  // The range given to `page` includes both ends, hence the `- 1` there: from 0 with a limit of 50
  // asks for rows 0 to 49.
  const { query = '', filter = {}, owner, from = 0, limit = 50, count = false, signal } = search
  // Asked once, so that the columns and the filters of one search agree on who is reading.
  const isMember = isMemberReader()
  const db = await kindDataDb()
  const found = await readOrWord(
    () =>
      page(db, KIND_DEFINITION_TABLE, {
        columns: ['id', 'kind', 'label', 'is_active', ...(isMember ? MEMBER_COLUMNS : [])],
        from,
        to: from + limit - 1,
        // The lanes compare columns that are closed to visitors, so `owner` is ignored for them.
        where: (rows) => {
          const narrowed = filtered(matching(rows, query, isMember), filter, isMember)
          return isMember && owner ? owned(narrowed, owner) : narrowed
        },
        orderBy: 'label',
        count: count ? 'exact' : 'none',
        signal,
      }),
    inWords('Failed to search kinds'),
  )
  // Partial because a visitor's rows lack the member columns; the mapping below turns what is
  // absent into null or false.
  const rows: readonly Partial<KindDefinitionRow>[] = found.rows
  return {
    total: found.total,
    rows: rows.map(
      (row): KindSummary => ({
        id: row.id ?? '',
        kind: row.kind ?? '',
        label: row.label ?? null,
        isActive: row.is_active ?? null,
        family: kindFamilyFromMetadata(row.metadata),
        isContractArtifact: row.is_contract_artifact === true,
        organizationId: row.organization_id ?? null,
        createdBy: row.created_by ?? null,
      }),
    ),
  }
}

/** Those of the slugs that have a live definition. */
export async function listSavedKindSlugs(slugs: readonly string[]): Promise<string[]> {
  // Spares a request that could find nothing.
  if (slugs.length === 0) return []
  const db = await kindDataDb()
  const chunks = await readOrWord(
    () =>
      Promise.all(
        chunkKindKeys([...new Set(slugs)]).map((chunk) =>
          listAll(db, KIND_DEFINITION_TABLE, (rows) => rows.in('kind', chunk), { columns: ['kind'] }),
        ),
      ),
    inWords('Failed to look up saved kinds'),
  )
  // The order is that of the chunks and their rows, so callers can't pair the result with `slugs`
  // by index.
  return chunks.flat().map(({ kind }) => kind)
}

export async function listKindsUsingFromTables(slug: string): Promise<{ kind: string; label: string }[]> {
  const db = await kindDataDb()
  const rows = await readOrWord(
    () => callAll(db, KINDS_USING_FUNCTION, { p_kind: slug }, { order: ['kind'] }),
    inWords(`Failed to read what uses "${slug}"`),
  )
  // Rows without a kind are dropped, and a blank label gives way to the kind as null does.
  return rows.flatMap(({ kind, label }) => (kind ? [{ kind, label: label || kind }] : []))
}

export interface KindInputContract {
  readonly schema: KindSchema | null
  readonly emittedJsonSchema: unknown
  /** Null for visitors. */
  readonly version: number | null
}

export async function getKindInputContractBySlug(slug: string): Promise<KindInputContract | null> {
  const db = await kindDataDb()
  // No visitor may read the version, and a read that names it would be refused.
  const columns = ['id', 'emitted_json_schema', ...(isMemberReader() ? (['version'] as const) : [])] as const
  const row = await readOrWord(
    () => readOne(db, KIND_DEFINITION_TABLE, (rows) => rows.eq('kind', slug), { columns: [...columns] }),
    inWords(`Failed to fetch input contract for "${slug}"`),
  )
  // Null means that no definition was found. A definition whose schema can't be had still gives a
  // contract, with `schema` null.
  if (!row) return null
  const schema = await getKindSchemaBySlugFromTables(slug)
  return { schema, emittedJsonSchema: row.emitted_json_schema, version: row.version ?? null }
}

/** The value that a new one of the kind begins with. */
export async function readKindStartingValue(definitionId: string): Promise<unknown> {
  const db = await kindDataDb()
  // Both reads share one wrapper, so a failure of either is worded alike and isn't taken for a
  // missing value. The canonical example goes first, then the definition's sample data, then an
  // empty object.
  return readOrWord(async () => {
    const [example] = await listAll(
      db,
      KIND_EXAMPLE_TABLE,
      (rows) => rows.eq('kind_definition_id', definitionId).is('is_canonical', true),
      { columns: ['data'], limit: 1 },
    )
    // Compares with null only, so an example whose data is 0 or false still counts.
    if (example?.data != null) return example.data
    const definition = await readOne(db, KIND_DEFINITION_TABLE, (rows) => rows.eq('id', definitionId), {
      columns: ['sample_data'],
    })
    return definition?.sample_data ?? {}
  }, withMessage("Failed to read the kind's starting value"))
}

export interface KindSample {
  readonly id: string
  readonly label: string
  readonly slug: string
  readonly data: Readonly<Record<string, unknown>>
  /**
   * The same data as indented JSON text.
   */
  readonly content: string
}

export async function listCanonicalKindSamples(definitionIds: readonly string[]): Promise<KindSample[]> {
  if (definitionIds.length === 0) return []
  const db = await kindDataDb()
  const rows = await readOrWord(
    () =>
      listAll(
        db,
        KIND_EXAMPLE_TABLE,
        (examples) => examples.in('kind_definition_id', [...new Set(definitionIds)]).is('is_canonical', true),
        { columns: ['id', 'data'], embed: { definition: 'kind_definition(kind,label,deleted_at)' } },
      ),
    withMessage('Failed to list kind_example'),
  )
  const samples = rows.flatMap(({ id, data, definition }): KindSample[] => {
    // The definition is embedded in each row, which saves a second read. It can be null, so it is
    // checked before use.
    const of = definition as { kind: string; label: string | null; deleted_at: string | null } | null
    // An example counts only if its definition isn't deleted and its data is an object that names
    // that very kind: data marked `b` under a definition of `a` is left out.
    if (!of || of.deleted_at !== null || !isRecord(data) || data[KIND_KEY] !== of.kind) return []
    return [{ id, slug: of.kind, label: of.label ?? of.kind, data, content: JSON.stringify(data, null, 2) }]
  })
  // Sorted by the label as shown, so a kind without one takes its place by its slug.
  return samples.toSorted((one, other) => one.label.localeCompare(other.label))
}

export interface ChildKindEdge {
  readonly fieldName: string
  readonly childDefinitionId: string
  readonly childKind: string
  readonly childLabel: string | null
  readonly childEmittedJsonSchema: unknown
  readonly position: number | null
}

/**
 * An edge without a position goes last. The conversion of stored fields differs here and counts it
 * as 0.
 */
const placeOf = ({ position }: ChildKindEdge) => position ?? Number.MAX_SAFE_INTEGER

/** The kinds that stand in the fields of a kind. */
export async function listChildKindEdgesFromTables(parentId: string): Promise<ChildKindEdge[]> {
  const db = await kindDataDb()
  const { rows: edges } = await readOrWord(
    () =>
      page(db, KIND_EDGE_TABLE, {
        columns: ['child_definition_id', 'field_name', 'position'],
        from: 0,
        to: MOST_CHILDREN - 1,
        where: (rows) => rows.eq('parent_definition_id', parentId),
        orderBy: 'position',
        tiebreakByKey: false,
        count: 'none',
      }),
    inWords('Failed to read the child shapes of this Shape'),
  )
  // Without edges there are no children to look up, so the second read is skipped.
  if (edges.length === 0) return []
  // One kind may stand in several fields; its definition is read once and shared by all its edges.
  const ids = [...new Set(edges.map(({ child_definition_id: id }) => id))]
  const children = await readOrWord(
    () =>
      listAll(db, KIND_DEFINITION_TABLE, (rows) => rows.in('id', ids), {
        columns: ['id', 'kind', 'label', 'emitted_json_schema'],
      }),
    inWords('Failed to resolve the child shapes of this Shape'),
  )
  const childById = new Map(children.map((child) => [child.id, child]))
  const found = edges.flatMap(({ field_name: fieldName, child_definition_id: id, position }): ChildKindEdge[] => {
    const child = childById.get(id)
    // One edge without a definition is logged and skipped, so the other children are still listed.
    if (!child) {
      console.error(`[content_ir] kind_edge "${fieldName}" points at missing child definition ${id}.`)
      return []
    }
    return [
      {
        fieldName,
        childDefinitionId: id,
        childKind: child.kind,
        childLabel: child.label,
        childEmittedJsonSchema: child.emitted_json_schema ?? null,
        position,
      },
    ]
  })
  // Sorted again because the read breaks no ties. Positions 2, null and 1 come out as 1, 2, null,
  // and equal ones go by field name.
  return found.toSorted((one, other) => placeOf(one) - placeOf(other) || one.fieldName.localeCompare(other.fieldName))
}
