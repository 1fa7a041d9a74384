// Turns live notices into work for the change listener, and tells this page's own writes from those made elsewhere.
export { NOTICE_EACH_MAX, type NoticeOptions, type NoticeOutcome, noticeArrived } from './arrived'
export { type ChangeNotice, operationOf, receiptOfNotice } from './notice'
export { MIRROR_WINDOW_MS } from './repeats'
export { rereadAfterGap, rereadWholeType } from './rereads'
export { startChangeNotices } from './start'
export type { ListenerDoor } from './state'
export { callOpId, HOLD_MS } from './whose-change'
