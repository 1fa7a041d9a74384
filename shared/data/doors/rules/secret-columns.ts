const SECRET_TOKENS =
  'short|access|refresh|id|bearer|auth|api|session|share|invite|invitation|magic|reset|unsubscribe|claim|connection|verification|client|eias|fencing|run'

/** Not every `_token`: `entity_token` names a type, and `token_count` counts. */
const SECRET_COLUMN = new RegExp(
  [
    '^(token|credentials)$',
    '(^|_)(secret|password|secret_key|api_key|private_key|ciphertext)$',
    '(^|_)(token|secret|password|pin|code)_hash$',
    `(^|_)(${SECRET_TOKENS})_token$`,
  ].join('|'),
)

/** Where a bare `token` is the short name of a type, never a credential. Tables first, then views over them. */
const REGISTRY_KEYS: ReadonlySet<string> = new Set([
  'audit.canonical_findings.token',
  'audit.stale_registry.token',
  'content_ir.kind_surface.token',
  'content_ir.legacy_shape_review.token',
  'iam.access_delta_probe.token',
  'iam.read_lane_v2_rollout.token',
  'platform.class_approval_by_person.token',
  'platform.class_approval_by_org_admin.token',
  'platform.entity_types.token',
  'platform.provision_base_contract_pending.token',
  'platform.provision_spec.token',
  'platform.strict_class_probe.token',
  'audit.registry_location_drift.token',
  'audit.summary.token',
  'platform.list_scope_registry.token',
  'platform.v_lifecycle_enlisted.token',
  'platform.v_lifecycle_registry_drift.token',
  'platform.v_provision_spec_current.token',
])

/** Judged by the name alone. `table` is a qualified name. */
export const isSecretColumn = (table: string, column: string) =>
  SECRET_COLUMN.test(column) && !REGISTRY_KEYS.has(`${table}.${column}`)
