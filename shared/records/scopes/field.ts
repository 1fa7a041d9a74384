/*
 * Turns stored rows into the fields of scope types, with a default for what is missing or
 * malformed, so that readers of a `ScopeField` need no checks of their own. Organization fields go
 * through `scopeFieldOf`. Built-in items have a different shape: `systemFieldOf` rearranges them,
 * passes them through the same function for the common defaults, and then overrides what differs.
 */
import { listOf, numberOr, oneOf, recordOf, textOr, textsOf } from '@quendal/data/stored-values'
import { type Stamps, type StoredRow, stampsOf } from './scope'
import { VALUE_KINDS, type ValueKind, valueKindOf } from './value-kind'

/** Whether an agent is given a field's value always, when it asks, or never. */
export const CONTEXT_POLICIES = ['include', 'on_request', 'exclude'] as const
/**
 * `oneOf` checks stored texts against this list, and the type below is derived from it, so a new
 * level is added here alone.
 */
export const SENSITIVITIES = ['public', 'internal', 'confidential', 'restricted'] as const
export type ContextPolicy = (typeof CONTEXT_POLICIES)[number]
export type Sensitivity = (typeof SENSITIVITIES)[number]

/** The scope type of the built-in items, which belong to no organization. */
export const SYSTEM_SCOPE_TYPE_ID = 'system'

/** A scope's name and description take the first places among its table's fields. */
const BUILT_IN_PLACES = 2

/** A field that a scope type defines. */
export interface ScopeField extends Stamps {
  readonly id: string
  readonly scope_type_id: string
  readonly organization_id: string
  readonly key: string
  readonly label: string
  readonly description: string
  /**
   * Derived by `valueKindOf` from the field's data and what the row carries, whereas `type` is the
   * stored text itself.
   */
  readonly kind: ValueKind
  readonly type: string
  readonly multi: boolean
  readonly format: string | null
  readonly config: StoredRow
  readonly relation_target: string | null
  /**
   * Place among the defined fields, counted from 0 without the built-in name and description.
   */
  readonly sort: number
  readonly context_policy: ContextPolicy
  readonly sensitivity: Sensitivity
  readonly source: string
  readonly status: string
  readonly status_note: string | null
  readonly category: string | null
  readonly tags: readonly string[]
  readonly max_items: number
  readonly custom_component: unknown
  readonly reference_source: unknown
  /**
   * Null means that no list is stored, which is kept apart from a stored empty list.
   */
  readonly allowed_scope_type_ids: readonly string[] | null
  readonly allowed_reference_types: readonly string[] | null
  readonly review_interval_days: number | null
  readonly depends_on: readonly unknown[]
  readonly version: number
}

export interface SystemField extends ScopeField {
  readonly item_class: string | null
  readonly variants: readonly unknown[]
  readonly default_variant: string | null
}

const textsOrNull = (value: unknown) => (Array.isArray(value) ? textsOf(value) : null)

/**
 * Ids, version and stamps come from the row, the definition from its `data`. The stored place is
 * shifted by the two built-in fields and held at 0 or above: 5 becomes 3, and 0, 1 and 2 all
 * become 0.
 */
export function scopeFieldOf(row: StoredRow): ScopeField {
  const data = recordOf(row.data)
  // Also the label of a field that has none.
  const key = textOr(data.key, '')
  return {
    id: textOr(row.id, ''),
    scope_type_id: textOr(row.scope_type_id, ''),
    organization_id: textOr(row.organization_id, ''),
    key,
    label: textOr(data.label, key),
    description: textOr(data.description, ''),
    kind: valueKindOf(data, recordOf(row.carried)),
    type: textOr(data.type, 'text'),
    multi: Boolean(data.multi),
    format: textOr(data.format, null),
    config: recordOf(data.config),
    relation_target: textOr(data.relation_target, null),
    sort: Math.max(0, numberOr(data.sort, 0) - BUILT_IN_PLACES),
    context_policy: oneOf(CONTEXT_POLICIES, data.context_policy) ?? 'include',
    sensitivity: oneOf(SENSITIVITIES, data.sensitivity) ?? 'internal',
    source: textOr(data.source, 'manual'),
    status: textOr(data.status, 'active'),
    status_note: textOr(data.status_note, null),
    category: textOr(data.category, null),
    tags: textsOf(data.tags),
    max_items: numberOr(data.max_items, 1),
    custom_component: data.custom_component ?? null,
    reference_source: data.reference_source ?? null,
    allowed_scope_type_ids: textsOrNull(data.allowed_scope_type_ids),
    allowed_reference_types: textsOrNull(data.allowed_reference_types),
    review_interval_days: numberOr(data.review_interval_days, null),
    depends_on: listOf(data.depends_on),
    version: numberOr(row.version, 1),
    ...stampsOf(row),
  }
}

/** A built-in item as a field. `position` is its place in the store's list. */
export function systemFieldOf(item: StoredRow, position: number): SystemField {
  // An unknown value type is read as `string`. The kind also decides `multi`, which is true for
  // `array` alone.
  const kind = oneOf(VALUE_KINDS, item.value_type) ?? 'string'
  // Only these three properties are passed on, so the rest take the defaults of `scopeFieldOf`,
  // among them the policy `include`. The properties after the spread must stay after it to win:
  // the sort order is used unshifted, and a missing sensitivity means `public` here, not
  // `internal`.
  const data = { key: item.key, label: item.display_name, description: item.description }
  return {
    ...scopeFieldOf({ id: item.id, scope_type_id: SYSTEM_SCOPE_TYPE_ID, data }),
    kind,
    type: 'system',
    multi: kind === 'array',
    sort: typeof item.sort_order === 'number' ? item.sort_order : position,
    sensitivity: oneOf(SENSITIVITIES, item.sensitivity) ?? 'public',
    source: 'system',
    max_items: 0,
    version: 0,
    item_class: textOr(item.item_class, null),
    variants: listOf(item.variants),
    default_variant: textOr(item.default_variant, null),
  }
}
