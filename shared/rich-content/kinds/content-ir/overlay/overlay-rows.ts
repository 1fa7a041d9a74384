/*
 * Reads the layer rows addressed to one person or to one of their organizations, and turns them
 * from column names into `KindComponentRow` objects. The organization ids go out in chunks, one
 * query after another. The person's own rows match every one of these queries, so a map keyed by
 * row id joins the answers and leaves each row once.
 */
import { listAll } from '@quendal/data'
import { isRecord } from '@quendal/kit/unknown-value'
import { chunkKindKeys, kindDataDb } from '@quendal/rich-content/kinds/data'
import { COMPONENT_ROLES } from '../components/resolution'
import { KIND_COMPONENT_LAYER_TABLE, type KindComponentRow } from '../tables'

const COLUMNS = [
  'id',
  'kind',
  'platform',
  'role',
  'component_key',
  'source',
  'is_active',
  'config',
  'component_source',
  'props_transform',
  'pinned_kind_version',
  'updated_at',
  'created_by',
  'audience_user_id',
  'audience_organization_id',
] as const

async function readLayerRows(audience: string) {
  return listAll(await kindDataDb(), KIND_COMPONENT_LAYER_TABLE, (rows) => rows.or(audience), {
    columns: [...COLUMNS],
  })
}

type LayerRow = Awaited<ReturnType<typeof readLayerRows>>[number]

/**
 * A `config` that isn't a record becomes `{}`, so readers can look up members without a check.
 */
const toComponentRow = (row: LayerRow): KindComponentRow => ({
  id: row.id,
  kind: row.kind,
  platform: row.platform,
  role: row.role,
  componentKey: row.component_key,
  source: row.source,
  config: isRecord(row.config) ? row.config : {},
  isActive: row.is_active,
  componentSource: row.component_source,
  propsTransform: row.props_transform,
  pinnedKindVersion: row.pinned_kind_version,
  updatedAt: row.updated_at,
  createdBy: row.created_by,
  audienceUserId: row.audience_user_id,
  audienceOrganizationId: row.audience_organization_id,
})

const UUID = /^[\da-f-]{36}$/i

/** The views that are meant for the person or for members of these organizations. */
export async function readOverlayRows(userId: string, organizationIds: readonly string[]): Promise<KindComponentRow[]> {
  // The filter is text, so nothing but an id may get into it.
  const ids = organizationIds.filter((id) => UUID.test(id))
  // With no organization there is still one empty chunk, so that the person's own rows are asked
  // for.
  const chunks = ids.length > 0 ? chunkKindKeys(ids) : [[]]
  const found = new Map<string, KindComponentRow>()
  // A user id in the wrong form means no query at all and an empty result, even when the
  // organizations are valid.
  for (const chunk of UUID.test(userId) ? chunks : []) {
    const organizations = chunk.length > 0 ? `,audience_organization_id.in.(${chunk.join()})` : ''
    for (const row of await readLayerRows(`audience_user_id.eq.${userId}${organizations}`)) {
      if (COMPONENT_ROLES.some((role) => role === row.role)) found.set(row.id, toComponentRow(row))
    }
  }
  return [...found.values()]
}
