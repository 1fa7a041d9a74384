export { createScopesClient, type ScopesClient } from './client'
export {
  CONTEXT_POLICIES,
  type ContextPolicy,
  type ScopeField,
  SENSITIVITIES,
  type Sensitivity,
  SYSTEM_SCOPE_TYPE_ID,
  type SystemField,
  scopeFieldOf,
  systemFieldOf,
} from './field'
export { referenceFence, referencesOf, type ScopeReference } from './references'
export { type Scope, type ScopeType, type StoredRow, scopeOf, scopeTypeOf } from './scope'
export { type IncompleteText, type ScopeValue, scopeValueOf, type WholeValue } from './value'
export { VALUE_KINDS, type ValueKind, valueKindOf } from './value-kind'
export { completeWholeTexts, type FileTextReader } from './whole-texts'
export { scopeFieldSpecOf, type ValueToWrite, valueWriteOf } from './writes'
