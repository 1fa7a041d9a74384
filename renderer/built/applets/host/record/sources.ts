import type { AppletSource } from '@quendal/applets/contract'
import { filledOr, oneOf, recordsOf } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'

/** What a source of platform records may narrow them to. */
const ENTITY_VIEWS = ['mine'] as const

/**
 * An id as the platform answers it. It takes other spellings for the same one (capitals, braces, no hyphens), and an
 * author who used one would seem to name none of the viewer's organizations.
 */
export function plainId(value: unknown): string | undefined {
  const written = filledOr(value, undefined)
  const digits = written?.replace(/[{}-]/g, '').toLowerCase() ?? ''
  const parts = /^([\da-f]{8})([\da-f]{4})([\da-f]{4})([\da-f]{4})([\da-f]{12})$/.exec(digits)
  return parts ? parts.slice(1).join('-') : written
}

function sourceOf(stored: Readonly<Record<string, unknown>>): AppletSource | undefined {
  const { alias, new_table, visitors } = stored
  const [table_id, organization_id] = [stored.table_id, stored.organization_id].map(plainId)
  const kind = filledOr(stored.kind, undefined)
  if (typeof alias !== 'string') return undefined
  const ofOrganization = organization_id !== undefined && { organization_id }
  if (isRecord(new_table) && Array.isArray(new_table.fields)) {
    const { name, fields } = new_table
    if (typeof name === 'string' && name.trim()) return { alias, new_table: { ...new_table, name, fields } }
  }
  if (table_id !== undefined && organization_id !== undefined) {
    return { alias, table_id, organization_id, ...(isRecord(visitors) && { visitors }) }
  }
  if (kind !== undefined) return { alias, entity: kind, kind, ...ofOrganization }
  if (typeof stored.entity !== 'string') return undefined
  const view = oneOf(ENTITY_VIEWS, stored.view)
  return { alias, entity: stored.entity, ...ofOrganization, ...(view && { view }) }
}

/**
 * What names no source is left out, and so is the second of one alias. Whoever asks about it by that would be told of the first,
 * and write into the other.
 */
export function readAppletSources(value: unknown): AppletSource[] {
  const sources = recordsOf(value).flatMap((stored) => sourceOf(stored) ?? [])
  return sources.filter(({ alias }, at) => sources.findIndex((source) => source.alias === alias) === at)
}
