/*
 * Binds three host members for receipts. Without them no thread opens and no progress is drawn,
 * while `DirectiveRecordCard` draws the `fallback` its caller passed in.
 */
import { bindHostComponent, bindHostHook } from './bind'
import { nothing } from './fallbacks'

export const useOpenCommentThread = bindHostHook(
  'useOpenCommentThread',
  nothing,
  'a directive receipt cannot open its comment thread',
)
export const AgentBuildProgress = bindHostComponent(
  'AgentBuildProgress',
  undefined,
  'a build receipt draws no build progress',
)
export const DirectiveRecordCard = bindHostComponent(
  'DirectiveRecordCard',
  ({ fallback }) => fallback,
  'a directive receipt draws its sentence, not the record card',
)
