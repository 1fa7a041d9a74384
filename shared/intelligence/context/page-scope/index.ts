// Turns what a page shows into the variables and context of a start. It is loaded when a start brings a page's scope.
export type { RunTierReader } from './declarations'
export { readPageOnce } from './read-page'
export type { ScopedRequest, ScopeMapping, ScopeMappings, ScopeReading } from './scope-request'
export { withMappedScope } from './with-mapped-scope'
