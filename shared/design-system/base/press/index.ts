// What happens after a press has settled is loaded on demand; import it from `@quendal/design-system/press/answer`.
export { errorNoticeCount } from '@quendal/kit/error-notice-count'
export { isAbort } from '@quendal/kit/is-abort'
export { swallowEvent } from '@quendal/kit/swallow-event'
export { ActionPhaseGlyph } from './action-phase-glyph'
export { BusyGlyph, type BusyGlyphProps, MOTION_SPIN } from './busy-glyph'
export { type DeadClickSlot, deadClickSlot, runWatchingDeadClick } from './dead-click'
export { earlyPress, watchEarlyPress } from './early-press'
export { FAILURE_NOTICE_ATTR } from './inline-failure'
export type { PressOutcome } from './outcome'
export {
  ACTION_DONE_MS,
  ACTION_FAILED_MS,
  ACTION_LOCK_MAX_MS,
  ACTION_MIN_BUSY_MS,
  type ActionPhase,
  type PressRecord,
} from './phases'
export { countDeclined, declinedCount, questionClosed, questionOpened } from './questions'
export { runReported } from './run-reported'
export { runWhenIdle } from './run-when-idle'
export { type PressAction, useActionClick } from './use-action-click'
