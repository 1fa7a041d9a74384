/*
 * Reads the stored components of kinds and groups them by kind. Slugs are deduplicated and split
 * into chunks that are read side by side through the cache; projectRows then sorts and reshapes
 * the rows. A failure while reading or projecting surfaces as one KindComponentTablesError that
 * names the kinds asked for.
 */
import { type Db, listAll } from '@quendal/data'
import {
  chunkKindKeys,
  isMemberReader,
  kindDataDb,
  kindReadErrorCode,
  kindReadErrorMessage,
  readKindsThroughCache,
} from '@quendal/rich-content/kinds/data'
import { KIND_COMPONENT_COLUMNS, type KindComponentRow, projectRows } from './component-rows'
import { KIND_COMPONENT_TABLE } from './declarations'
import { KindComponentTablesError } from './errors'

async function listComponents(db: Db, kinds: readonly string[], platform: string | undefined) {
  const chunks = chunkKindKeys(kinds).map((chunk) =>
    listAll(
      db,
      KIND_COMPONENT_TABLE,
      (rows) => {
        // The embed joins the definition with !inner, so these filters drop the component rows
        // themselves.
        const ofKinds = rows.in('definition.kind', chunk).is('definition.deleted_at', null)
        return platform === undefined ? ofKinds : ofKinds.eq('platform', platform)
      },
      { columns: KIND_COMPONENT_COLUMNS, embed: { definition: 'kind_definition!inner(kind,deleted_at)' } },
    ),
  )
  return (await Promise.all(chunks)).flat()
}

/** The components of each kind in the order of preference. A kind without any has no entry. */
export async function getKindComponentsBySlugs(
  slugs: readonly string[],
  platform?: string,
  connection?: Db,
): Promise<Map<string, KindComponentRow[]>> {
  const kinds = [...new Set(slugs)]
  if (kinds.length === 0) return new Map()
  const db = connection ?? (await kindDataDb())
  // Sorted, so that ['b', 'a'] and ['a', 'b'] give one key.
  const key = JSON.stringify(['components', kinds.toSorted(), platform ?? null])
  // The key does not name the connection, so a read over one that the caller passed is flagged as
  // personal too.
  const isPersonal = connection !== undefined || isMemberReader()
  try {
    const rows = await readKindsThroughCache(isPersonal, key, () => listComponents(db, kinds, platform))
    const kindOf = new Map(
      rows.map((row) => [row.kind_definition_id, (row.definition as { kind: string }).kind] as const),
    )
    // Grouping keeps the sorted order within each kind.
    return Map.groupBy(projectRows(rows, kindOf), ({ kind }) => kind)
  } catch (failure) {
    throw KindComponentTablesError.for(kinds, kindReadErrorCode(failure) ?? null, kindReadErrorMessage(failure))
  }
}

export async function getKindComponentBySlug(
  slug: string,
  platform?: string,
  connection?: Db,
): Promise<KindComponentRow[]> {
  return (await getKindComponentsBySlugs([slug], platform, connection)).get(slug) ?? []
}
