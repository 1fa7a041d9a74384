// Stored code may use the whole design system, so this brings it along. Pages load it when they first have such code.
export { bannedGlobalSubstitutes } from './banned-substitutes'
export { type CodeLinkResult, type LinkOptions, linkCodeGraph } from './link-code-graph'
export { linkPreparedCode } from './link-prepared-code'
export { buildScope, LinkScope } from './link-scope'
export { UnresolvedImport, type UnresolvedImportRecord } from './unresolved-import'
