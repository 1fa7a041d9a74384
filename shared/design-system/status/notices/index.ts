export { type FixDefinition, type FixReference, registerFixes } from './fix-registry'
export { foldNotices, groupNotices, NOTICE_STACK_LIMITS, type NoticeGroup, noticeFingerprint } from './lists'
export {
  type DesignNotice,
  dismissNotice,
  dismissToastNotice,
  type LiveNotice,
  liveNotices,
  type NoticeAction,
  type NoticeTone,
  showNotice,
  showToastNotice,
  subscribeNotices,
} from './live-notices'
export { type ResolvedFix, resolveFix } from './resolve-fix'
