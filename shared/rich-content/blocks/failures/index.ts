// The cards themselves are loaded when a block fails.
export { type BlockIncident, type ReportedBlockFailure, reportBlockIncident } from './block-incidents'
export { BlockLoadingFrame, type BlockLoadingFrameProps } from './block-loading-frame'
export { FailurePath, useUnifiedFailurePath } from './failure-path'
export { type BlockPlace, type GuardedBlock, useGuardedBlock } from './guarded-block'
export { LazyBlockFailure } from './lazy-block-failure'
export {
  BLOCK_LOAD_TIMEOUT_DEFAULT_MS,
  BLOCK_LOAD_TIMEOUT_KNOB,
  blockLoadTimeoutMs,
  useBlockLoadExpired,
} from './load-timeout'
export { type BlockFailureReason, blockFailureSentence } from './sentences'
