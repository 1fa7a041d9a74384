// Stored code may use the whole design system, so this brings it along. Pages load it when they first have such code.
export { demandedScopeEntries } from './demanded'
export { SCOPE_ENTRIES, type ScopeEntry, scopeEntryOf } from './entries'
export { packageScopeLoader } from './package-modules'
export { prepareScope, type ScopeSpec } from './prepare'
export { provideScopeEntries, type ScopeModule } from './provided-modules'
export { type ScopeEntryState, scopeEntryState } from './scope-state'
