// What the platform's entity functions take and return.

export interface EntityRow {
  readonly id: string
  readonly organization_id: string
  readonly version?: number
  readonly _state?: { readonly archived?: boolean }
  readonly [column: string]: unknown
}

export type EntityValues = Readonly<Record<string, unknown>>

export interface EntityFilterLeaf {
  readonly column: string
  readonly op: 'eq' | 'neq' | 'lt' | 'lte' | 'gt' | 'gte' | 'contains' | 'in' | 'empty'
  readonly value?: unknown
  /** For `in`. */
  readonly values?: readonly unknown[]
  readonly negated?: boolean
}

export interface EntityListQuery {
  /** The entity type: a key of `platform.entity_types`. */
  readonly token: string
  /** `kind` is one of the type's views. */
  readonly scope?: { readonly kind?: string; readonly organization_id?: string }
  readonly filter?: { readonly all: readonly EntityFilterLeaf[] }
  readonly search?: string
  readonly sort?: readonly { readonly column: string; readonly dir: 'asc' | 'desc'; readonly nulls?: 'last' }[]
  readonly archived?: 'active' | 'archived'
  readonly pageSize?: number
  /** The `next_after` of the page before. */
  readonly after?: string | null
  readonly withTotal?: boolean
}

export interface EntityRows {
  readonly rows: readonly EntityRow[]
}

export interface EntityList extends EntityRows {
  readonly total: number | null
  /** The count stopped at a cap. */
  readonly total_is_capped: boolean
  readonly has_more: boolean
  readonly next_after: string | null
  /** The sort columns that were not applied. */
  readonly sort_ignored?: readonly string[]
}

export interface EntityColumn {
  readonly key: string
  readonly label?: string
  readonly type?: string
  /** `custom` for a column that an organization added. */
  readonly origin?: string
  readonly required?: boolean
  readonly writable?: boolean
}

export interface EntityColumns {
  readonly label: string | null
  readonly can_create: boolean
  readonly can_update: boolean
  readonly columns: readonly EntityColumn[]
}
