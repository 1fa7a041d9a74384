import type { KindComponentRow } from '../tables'
import { type LayerScope, type ResolverKey, resolverKey } from './resolution'

export interface ViewerLayers {
  readonly viewerId: string
  readonly organizationIds: readonly string[]
  readonly rows: readonly KindComponentRow[]
}

/** A view that a person or an organization has of its own. */
export interface LayerChoice {
  readonly row: KindComponentRow
  readonly scope: LayerScope
}

function scopeOf(row: KindComponentRow, { viewerId, organizationIds }: ViewerLayers): LayerScope | undefined {
  const { audienceUserId: user, audienceOrganizationId: organization } = row
  if (user && !organization) return user === viewerId ? 'user' : undefined
  return organization && !user && organizationIds.includes(organization) ? 'organization' : undefined
}

const timeOf = ({ updatedAt, id }: KindComponentRow) => [updatedAt ?? '', id ?? ''] as const

function isNewer(one: KindComponentRow, other: KindComponentRow): boolean {
  const [[time, id], [otherTime, otherId]] = [timeOf(one), timeOf(other)]
  return time > otherTime || (time === otherTime && id > otherId)
}

/** The view of each key that counts for the viewer: the person's own, else the newest of an organization. */
export function chooseLayers(layers: ViewerLayers): Map<ResolverKey, LayerChoice> {
  const chosen = new Map<ResolverKey, LayerChoice>()
  for (const row of layers.rows) {
    const scope = row.isActive ? scopeOf(row, layers) : undefined
    if (!scope) continue
    const key = resolverKey(row.kind, row.platform, row.role)
    const before = chosen.get(key)
    const wins = !before || (before.scope === scope ? isNewer(row, before.row) : scope === 'user')
    if (wins) chosen.set(key, { row, scope })
  }
  return chosen
}

/** Tells whether two choices would draw the same. */
export const signatureOf = (chosen: ReadonlyMap<ResolverKey, LayerChoice>): string =>
  JSON.stringify([...chosen].map(([key, { row, scope }]) => [key, scope, ...timeOf(row)].join('\u0001')).toSorted())
