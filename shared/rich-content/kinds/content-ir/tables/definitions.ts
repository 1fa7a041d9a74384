/*
 * Turns definition rows into the schemas, entries, presentations and components of kinds. Schemas
 * and entries that are read here come through readDefinitionRows, and readOrWord words a failed
 * read for its purpose. Whether the reader is a member decides if presentations are included. On
 * these reading paths a malformed kind keeps its place with a null schema or empty fields, whereas
 * reconstructKindRegistry, which works on rows passed in, leaves it out.
 */
import { type Db, listAll } from '@quendal/data'
import { messageOf } from '@quendal/kit/message-of'
import { chunkKindKeys, isMemberReader, kindDataDb } from '@quendal/rich-content/kinds/data'
import type { KindFieldEdge, KindFields, KindSchema } from '../schema'
import { type KindComponentRow, projectRows } from './component-rows'
import { KIND_DEFINITION_TABLE } from './declarations'
import { type DefinitionRow, edgesOf, readDefinitionRows } from './definition-rows'
import {
  deriveKindSchema,
  kindFamilyFromMetadata,
  kindLoadingComponentFromMetadata,
  kindPresentationFromMetadata,
} from './derive-schema'
import { readOrWord } from './errors'
import { reportDuplicate } from './reports'

/** What a page needs to know of a kind to draw its values. */
export interface KindSchemaAndMeta {
  /**
   * Null when the stored definition is malformed.
   */
  readonly schema: KindSchema | null
  readonly loadingComponent: string | null
  readonly emittedJsonSchema: unknown
  readonly label: string | null
  /** Left out for visitors. */
  readonly presentation?: unknown
}

export interface KindEntry {
  readonly id: string
  readonly label: string
  readonly slug: string
  /**
   * Empty when no schema could be derived, so it does not prove that the kind has no fields.
   */
  readonly fields: KindFields
  /**
   * Absent when the column is null or was not read, which is distinct from false.
   */
  readonly isActive?: boolean
  readonly family: string | null
  readonly loadingComponent: string | null
  readonly emittedJsonSchema: unknown
  readonly isContractArtifact: boolean
}

export interface KindRenderRequest {
  readonly schemas?: readonly string[]
  readonly presentations?: readonly string[]
  /** By platform. */
  readonly components?: ReadonlyMap<string, readonly string[]>
}

/**
 * Each map is keyed by slug, the components by platform first. A slug without a definition has no
 * entry.
 */
export interface KindRenderSets {
  readonly schemas: ReadonlyMap<string, KindSchemaAndMeta>
  readonly presentations: ReadonlyMap<string, unknown>
  readonly components: ReadonlyMap<string, ReadonlyMap<string, readonly KindComponentRow[]>>
}

/** Null, and a line in the console, for a malformed kind: the others of its batch are there. */
function schemaOfRow(row: DefinitionRow): KindSchema | null {
  try {
    return deriveKindSchema(row.kind, row.emitted_json_schema, row.data, edgesOf(row))
  } catch (failure) {
    console.warn(`[content_ir] cold-fetch skipped malformed kind "${row.kind}": ${messageOf(failure)}`)
    return null
  }
}

/**
 * For a visitor the presentation key is missing altogether, while null tells a member that the
 * metadata has none.
 */
const schemaAndMetaOf = (row: DefinitionRow, isMember: boolean): KindSchemaAndMeta => ({
  schema: schemaOfRow(row),
  loadingComponent: kindLoadingComponentFromMetadata(row.metadata),
  emittedJsonSchema: row.emitted_json_schema ?? null,
  label: row.label ?? null,
  ...(isMember && { presentation: kindPresentationFromMetadata(row.metadata) }),
})

function entryOf(row: DefinitionRow, schema: KindSchema | null): KindEntry {
  return {
    id: row.id,
    label: row.label ?? row.kind,
    slug: row.kind,
    fields: schema?.fields ?? {},
    ...(row.is_active != null && { isActive: row.is_active }),
    family: kindFamilyFromMetadata(row.metadata),
    loadingComponent: kindLoadingComponentFromMetadata(row.metadata),
    emittedJsonSchema: row.emitted_json_schema ?? null,
    isContractArtifact: row.is_contract_artifact === true,
  }
}

/**
 * Keeps the order of the slugs and takes each once: for ['b', 'a', 'b'] with only "a" stored, the
 * result is the row of "a".
 */
const rowsOf = (rows: ReadonlyMap<string, DefinitionRow>, slugs: readonly string[]): DefinitionRow[] =>
  [...new Set(slugs)].flatMap((slug) => rows.get(slug) ?? [])

/** The schemas, presentations and components of many kinds in one read. */
export async function readKindRenderSets(request: KindRenderRequest): Promise<KindRenderSets> {
  const isMember = isMemberReader()
  const { schemas = [], components = new Map<string, readonly string[]>() } = request
  // Emptied before the slugs are gathered, so a visitor who asks for presentations alone causes no
  // read.
  const presentations = isMember ? (request.presentations ?? []) : []
  const slugs = [...schemas, ...presentations, ...[...components.values()].flat()]
  if (slugs.length === 0) return { schemas: new Map(), presentations: new Map(), components: new Map() }

  // One set of flags covers all slugs, so a row may carry more than was asked for its kind; rowsOf
  // picks the right slugs for each result below. Schemas need the metadata as well, since the
  // loading component is kept there.
  const asked = {
    schema: schemas.length > 0,
    metadata: schemas.length > 0 || presentations.length > 0,
    platforms: [...components.keys()],
  }
  // The failure is passed on unworded, because this read may serve several purposes; forSchemas
  // and forPresentations can word it later.
  const rows = await readOrWord(
    () => readDefinitionRows(slugs, asked),
    (failure) => failure,
  )
  // A row holds the components of all platforms asked for, hence the filter. A kind that has a
  // definition but no component for the platform gets an empty list.
  const componentsOf = (row: DefinitionRow, platform: string) =>
    projectRows(
      (row.components ?? []).filter((component) => component.platform === platform),
      new Map([[row.id, row.kind]]),
    )
  return {
    schemas: new Map(rowsOf(rows, schemas).map((row) => [row.kind, schemaAndMetaOf(row, isMember)])),
    presentations: new Map(
      rowsOf(rows, presentations).map((row) => [row.kind, kindPresentationFromMetadata(row.metadata)]),
    ),
    components: new Map(
      [...components].map(([platform, kinds]) => [
        platform,
        new Map(rowsOf(rows, kinds).map((row) => [row.kind, componentsOf(row, platform)])),
      ]),
    ),
  }
}

export async function getKindSchemasAndMetaBySlugsFromTables(
  slugs: readonly string[],
): Promise<Map<string, KindSchemaAndMeta>> {
  if (slugs.length === 0) return new Map()
  const isMember = isMemberReader()
  // Without this wording the caller would get the bare failure, which does not say which kinds
  // were being read.
  const rows = await readOrWord(
    () => readDefinitionRows(slugs, { schema: true, metadata: true }),
    (failure) => failure.forSchemas(slugs),
  )
  return new Map([...rows].map(([slug, row]) => [slug, schemaAndMetaOf(row, isMember)]))
}

export async function getKindSchemaAndMetaBySlugFromTables(slug: string): Promise<KindSchemaAndMeta | null> {
  return (await getKindSchemasAndMetaBySlugsFromTables([slug])).get(slug) ?? null
}

/**
 * Null stands both for a slug without a definition and for a malformed one;
 * getKindSchemaAndMetaBySlugFromTables tells them apart.
 */
export async function getKindSchemaBySlugFromTables(slug: string): Promise<KindSchema | null> {
  return (await getKindSchemaAndMetaBySlugFromTables(slug))?.schema ?? null
}

export async function getKindEntriesBySlugsFromTables(slugs: readonly string[]): Promise<KindEntry[]> {
  if (slugs.length === 0) return []
  const rows = await readOrWord(
    () => readDefinitionRows(slugs, { schema: true, metadata: true, withTrustColumns: true }),
    (failure) => failure.forSchemas(slugs),
  )
  // A malformed kind still gives an entry, with empty fields. The entries follow the order of the
  // rows and not that of the slugs.
  return [...rows.values()].map((row) => entryOf(row, schemaOfRow(row)))
}

const presentationRows = (db: Db, chunk: readonly string[]) =>
  // The whole metadata: the doors read no column by a path.
  listAll(db, KIND_DEFINITION_TABLE, (rows) => rows.in('kind', chunk), {
    columns: ['kind', 'metadata'],
    orderBy: 'created_at',
  })

export async function readKindPresentations(slugs: readonly string[]): Promise<Map<string, unknown>> {
  // Visitors get an empty map without a read, as they may not read the metadata.
  if (slugs.length === 0 || !isMemberReader()) return new Map()
  const db = await kindDataDb()
  // Deduplicated first, so that no kind is read in two chunks.
  const chunks = await readOrWord(
    () => Promise.all(chunkKindKeys([...new Set(slugs)]).map((chunk) => presentationRows(db, chunk))),
    (failure) => failure.forPresentations(slugs),
  )
  // The first row of a kind counts, so it is set last.
  return new Map(
    chunks
      .flat()
      .toReversed()
      .map(({ kind, metadata }) => [kind, kindPresentationFromMetadata(metadata)]),
  )
}

interface StoredEdgeRow {
  readonly parent_definition_id: string
  readonly child_definition_id: string
  readonly field_name: string
  readonly position: number | null
}

/** The same for rows that the caller already has. */
export function reconstructKindRegistry(definitions: readonly DefinitionRow[], edges: readonly StoredEdgeRow[]) {
  // Maps ids to kinds, because the edges name both of their ends by definition id.
  const kindOf = new Map(definitions.map(({ id, kind }) => [id, kind]))
  const edgesByParent = Map.groupBy(edges, ({ parent_definition_id: parent }) => parent)
  const schemas = new Map<string, KindSchema>()
  const entries: KindEntry[] = []
  for (const row of definitions) {
    // Only a derived schema claims its slug: if the first row of a kind is malformed, a later row
    // of that kind can still take its place.
    if (schemas.has(row.kind)) {
      reportDuplicate(row.kind, row.id)
      continue
    }
    // An edge whose child is not among the given definitions is dropped. The others keep the order
    // in which the caller passed them.
    const nested = (edgesByParent.get(row.id) ?? []).flatMap((edge): KindFieldEdge[] => {
      const childKind = kindOf.get(edge.child_definition_id)
      return childKind === undefined ? [] : [{ fieldPath: edge.field_name, position: edge.position, childKind }]
    })
    try {
      // Derived before anything is stored, so a row that throws leaves neither a schema nor an
      // entry.
      const schema = deriveKindSchema(row.kind, row.emitted_json_schema, row.data, nested)
      schemas.set(row.kind, schema)
      entries.push(entryOf(row, schema))
    } catch (failure) {
      console.warn(`[content_ir] skipped malformed kind "${row.kind}": ${messageOf(failure)}`)
    }
  }
  return { schemas: Object.fromEntries(schemas), entries }
}
