export { type FixDefinition, type FixReference, registerFixes } from './fix-registry'
export { foldNotices, groupNotices, NOTICE_STACK_LIMITS, type NoticeGroup, noticeFingerprint } from './lists'
export {
  type DesignNotice,
  dismissNotice,
  type LiveNotice,
  liveNotices,
  type NoticeTone,
  showNotice,
  subscribeNotices,
} from './live-notices'
export { type ResolvedFix, resolveFix } from './resolve-fix'
