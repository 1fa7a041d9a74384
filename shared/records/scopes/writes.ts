/*
 * Translates fields and values into the bodies that the store accepts for writes. A field is
 * mapped name by name. For a value, the kind and the actual JavaScript type together choose a
 * single `value_…` member, and the identifying members are added around it. In both, undefined
 * means "not given" and is left out, whereas null is sent.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { ContextPolicy, ScopeField } from './field'
import { referenceFence, type ScopeReference } from './references'
import type { ValueKind } from './value-kind'

const FETCH_HINTS: Record<ContextPolicy, string> = { include: 'always', on_request: 'on_demand', exclude: 'never' }

/** What a field write sends: the members that are given, under the names that the store's door takes. */
export function scopeFieldSpecOf(field: Partial<ScopeField>): Record<string, unknown> {
  // A field without a policy skips the lookup in `FETCH_HINTS`, so `fetch_hint` stays undefined
  // and is removed with the other absent members.
  return withoutUndefined({
    key: field.key,
    display_name: field.label,
    value_type: field.kind,
    description: field.description,
    category: field.category,
    fetch_hint: field.context_policy && FETCH_HINTS[field.context_policy],
    sensitivity: field.sensitivity,
    tags: field.tags,
    sort_order: field.sort,
    status: field.status,
    status_note: field.status_note,
    custom_component: field.custom_component,
    review_interval_days: field.review_interval_days,
    allowed_reference_types: field.allowed_reference_types,
    max_items: field.max_items,
    allowed_scope_type_ids: field.allowed_scope_type_ids,
    reference_source: field.reference_source,
  })
}

export interface ValueToWrite {
  readonly scope_id: string
  readonly field_id: string
  readonly kind: ValueKind
  readonly value?: unknown
  /**
   * Read only for the kinds reference and document, where a given list takes precedence over
   * `value`.
   */
  readonly references?: readonly ScopeReference[]
  readonly source_type?: string
  readonly change_summary?: string
}

function asText(value: unknown): string {
  // Has to come before the object check, since `JSON.stringify` would put the date's text in
  // quotes.
  if (value instanceof Date) return value.toISOString()
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function referenceMember({ kind, value, references }: ValueToWrite) {
  // An empty list clears the value; only an absent list lets `value` decide.
  if (references) return { value_text: references.length > 0 ? referenceFence(references) : null }
  if (typeof value !== 'string') return { value_text: null }
  // The `|| null` turns an empty string into a clearing write under the member that fits the kind.
  return kind === 'document' ? { value_document_url: value || null } : { value_text: value || null }
}

/** The one member that holds the value. A value that does not fit its kind goes as text, for the store to judge. */
function valueMember(write: ValueToWrite): Record<string, unknown> {
  const { kind, value } = write
  if (kind === 'reference' || kind === 'document') return referenceMember(write)
  // Compared one by one because a test for falsy values would also clear 0 and false.
  if (value === null || value === undefined || value === '') return { value_text: null }
  const text = asText(value)
  // As JSON, a number that is not finite would arrive as null and empty the value.
  const number = Number.isFinite(value) ? { value_number: value } : { value_text: text }
  switch (kind) {
    case 'number':
    case 'percent':
      return number
    case 'currency':
      // A record such as { amount: 1 } goes as JSON, a bare finite number as a number, and the
      // rest as text.
      return isRecord(value) ? { value_json: value } : number
    case 'boolean':
      return typeof value === 'boolean' ? { value_boolean: value } : { value_text: text }
    case 'date':
      return { value_date: text }
    case 'datetime':
      return { value_timestamp: text }
    case 'time':
      return { value_time: text }
    default:
      // Arrays and objects stay structured, whereas a string given for an array or object field is
      // sent as text without being parsed.
      return typeof value === 'object' ? { value_json: value } : { value_text: text }
  }
}

export function valueWriteOf(write: ValueToWrite): Record<string, unknown> {
  const { scope_id, field_id, source_type, change_summary } = write
  // The removal runs over the merged object, and the null of a clearing write has to pass it to
  // reach the store.
  return withoutUndefined({ scope_id, context_item_id: field_id, source_type, change_summary, ...valueMember(write) })
}
