export {
  type ActionContext,
  type ActionContextOptions,
  type ActionItem,
  createActionContext,
  type SurfaceDeclaration,
} from './context'
export { DuplicateActionError, DuplicateProviderError } from './errors'
export { type InvokeOptions, invokeAction, invokeOnlyAction } from './invoke'
export { type ActionRegistry, createActionRegistry, type ResolvedAction } from './registry'
export {
  type FlatSurfaceAction,
  flattenSurfaceChain,
  type SurfaceAction,
  type SurfaceActionRow,
  surfaceActionFromRow,
} from './surface-actions'
export type {
  Action,
  ActionPorts,
  ActionProvider,
  ActionRestriction,
  ActionResult,
  Eligibility,
  RunContext,
} from './types'
