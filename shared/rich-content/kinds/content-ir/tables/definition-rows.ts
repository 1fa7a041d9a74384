/*
 * Builds a query for definitions whose columns and embedded tables depend on what the caller asks
 * for, and keeps one row for each kind. Slugs are read in chunks through the cache, and a slug
 * that matched nothing has no entry in the result. edgesOf turns the embedded edges of such a row
 * into the nested fields from which a schema is derived.
 */
import { listAll } from '@quendal/data'
import { chunkKindKeys, isMemberReader, kindDataDb, readKindsThroughCache } from '@quendal/rich-content/kinds/data'
import type { KindFieldEdge } from '../schema'
import { KIND_COMPONENT_COLUMNS, type StoredComponentRow } from './component-rows'
import { KIND_DEFINITION_TABLE } from './declarations'
import { reportDuplicate } from './reports'

/** A definition with the columns that were asked for. */
export interface DefinitionRow {
  readonly id: string
  readonly kind: string
  readonly label?: string | null
  readonly data?: unknown
  readonly emitted_json_schema?: unknown
  readonly metadata?: unknown
  readonly is_active?: boolean | null
  readonly is_contract_artifact?: boolean | null
  /**
   * Embedded only when the schema was asked for.
   */
  readonly edges?: readonly EmbeddedEdge[]
  /**
   * Embedded only when platforms were named, and then for those platforms together.
   */
  readonly components?: readonly StoredComponentRow[]
}

interface EmbeddedEdge {
  readonly field_name: string
  readonly position: number | null
  readonly child: { readonly kind: string; readonly deleted_at: string | null } | null
}

interface DefinitionRead {
  readonly schema?: boolean
  /** Left out for visitors, who may not read it. */
  readonly metadata?: boolean
  readonly withTrustColumns?: boolean
  readonly platforms?: readonly string[]
}

const EDGES =
  'kind_edge!kind_edge_parent_definition_id_fkey(child_definition_id,field_name,position,child:kind_definition!kind_edge_child_definition_id_fkey(kind,deleted_at))'
const COMPONENTS = `kind_component!kind_component_kind_definition_id_fkey(${KIND_COMPONENT_COLUMNS.join(',')})`

/** The live definition of each kind. Of two with one slug the one created first counts. */
export async function readDefinitionRows(
  slugs: readonly string[],
  { schema = false, metadata = false, withTrustColumns = false, platforms: asked = [] }: DefinitionRead,
): Promise<Map<string, DefinitionRow>> {
  const kinds = [...new Set(slugs)]
  const platforms = [...new Set(asked)].toSorted()
  const isMember = isMemberReader()
  // The key below holds this outcome and not the request, because it decides which columns the
  // rows have.
  const readsMetadata = metadata && isMember
  const columns = [
    'id',
    'kind',
    ...(schema ? (['label', 'data', 'emitted_json_schema'] as const) : []),
    ...(readsMetadata ? (['metadata'] as const) : []),
    ...(withTrustColumns ? (['is_active'] as const) : []),
    ...(withTrustColumns && isMember ? (['is_contract_artifact'] as const) : []),
  ] as const
  const embed: Readonly<Record<string, string>> = {
    ...(schema && { edges: EDGES }),
    ...(platforms.length > 0 && { components: COMPONENTS }),
  }

  async function readChunk(chunk: readonly string[]): Promise<DefinitionRow[]> {
    const rows = await listAll(
      await kindDataDb(),
      KIND_DEFINITION_TABLE,
      (definitions) => {
        let narrowed = definitions.in('kind', chunk)
        // EDGES embeds without !inner, so this filter removes deleted edges but keeps a definition
        // that has none left. The filter on platforms works alike.
        if (schema) narrowed = narrowed.is('edges.deleted_at', null)
        return platforms.length > 0 ? narrowed.in('components.platform', platforms) : narrowed
      },
      { columns: [...columns], embed, orderBy: 'created_at' },
    )
    // The columns vary with the flags, so the row type is asserted: a column that was not asked
    // for is undefined.
    return rows as unknown as DefinitionRow[]
  }

  const key = JSON.stringify(['definitions', kinds.toSorted(), withTrustColumns, schema, readsMetadata, platforms])
  const rows = await readKindsThroughCache(isMember, key, async () =>
    (await Promise.all(chunkKindKeys(kinds).map(readChunk))).flat(),
  )
  const byKind = new Map<string, DefinitionRow>()
  for (const row of rows) {
    // The rows of one kind come in order of creation, so the first one met is kept and later ones
    // are only reported.
    if (byKind.has(row.kind)) reportDuplicate(row.kind, row.id)
    else byKind.set(row.kind, row)
  }
  return byKind
}

/** The kinds nested in a definition's fields; those without a position come last. */
export function edgesOf({ edges = [] }: DefinitionRow): KindFieldEdge[] {
  // Positions null, 2 and 1 come out as 1, 2 and null; equal positions fall back to the field
  // name.
  const place = ({ position }: EmbeddedEdge) => position ?? Number.MAX_SAFE_INTEGER
  return edges
    .toSorted((one, other) => place(one) - place(other) || one.field_name.localeCompare(other.field_name))
    .flatMap(({ field_name: fieldPath, position, child }) =>
      child?.kind && child.deleted_at === null ? [{ fieldPath, position, childKind: child.kind }] : [],
    )
}
