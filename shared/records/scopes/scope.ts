/*
 * Turns loosely typed rows of the store into two typed records, a scope type and a scope, filling
 * in a default wherever a row has nothing usable. Both builders are plain mappings without shared
 * state, and both take their creation and change stamps from one helper. No row is refused: one
 * without an id comes out with an empty id, so a caller that needs a real one has to check for it.
 */
import { numberOr, recordOf, textOr, textsOf } from '@quendal/data/stored-values'

export type StoredRow = Readonly<Record<string, unknown>>

export interface Stamps {
  readonly created_by: string | null
  readonly created_at: string
  readonly updated_at: string
}

/** A kind of grouping of an organization's context, such as its clients. */
export interface ScopeType extends Stamps {
  readonly id: string
  readonly organization_id: string
  readonly label_singular: string
  readonly label_plural: string
  readonly icon: string
  readonly color: string
  readonly slug: string | null
  readonly description: string
  readonly sort_order: number
  /**
   * Null where the row has no number, which keeps a missing limit distinct from a limit of 0.
   */
  readonly max_assignments_per_entity: number | null
  readonly default_variable_keys: readonly string[]
}

/** One member of a scope type. */
export interface Scope extends Stamps {
  readonly id: string
  readonly scope_type_id: string
  readonly organization_id: string
  readonly name: string
  readonly description: string
  readonly slug: string | null
  readonly sort_order: number
  readonly parent_scope_id: string | null
  readonly settings: StoredRow
}

export const stampsOf = (row: StoredRow): Stamps => ({
  created_by: textOr(row.created_by, null),
  created_at: textOr(row.created_at, ''),
  updated_at: textOr(row.updated_at, ''),
})

export function scopeTypeOf(row: StoredRow): ScopeType {
  // Also the fallback of the plural label: a row with only the name "Client" gets "Client" for
  // both, since nothing here forms a plural.
  const singular = textOr(row.label_singular, textOr(row.name, ''))
  return {
    id: textOr(row.id, ''),
    organization_id: textOr(row.organization_id, ''),
    label_singular: singular,
    label_plural: textOr(row.label_plural, singular),
    icon: textOr(row.icon, 'folder'),
    color: textOr(row.color, ''),
    slug: textOr(row.slug, '').trim() || null,
    description: textOr(row.description, ''),
    sort_order: numberOr(row.sort_order, 0),
    max_assignments_per_entity: numberOr(row.max_assignments_per_entity, null),
    default_variable_keys: textsOf(row.default_variable_keys),
    ...stampsOf(row),
  }
}

/**
 * Unlike in `scopeTypeOf`, the slug is not trimmed here, so the two can differ for a slug of
 * blanks.
 */
export function scopeOf(row: StoredRow): Scope {
  return {
    id: textOr(row.id, ''),
    scope_type_id: textOr(row.scope_type_id, ''),
    organization_id: textOr(row.organization_id, ''),
    name: textOr(row.name, ''),
    description: textOr(row.description, ''),
    slug: textOr(row.slug, null),
    sort_order: numberOr(row.sort_order, 0),
    parent_scope_id: textOr(row.parent_scope_id, null),
    settings: recordOf(row.settings),
    ...stampsOf(row),
  }
}
