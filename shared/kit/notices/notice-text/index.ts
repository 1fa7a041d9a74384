export type { NoticeTextFault } from './faults'
export { linkAsWords } from './links'
export {
  findNoticeTextFaults,
  type NoticeTextOptions,
  plainNoticeText,
  plainNoticeTextPass,
} from './plain-notice-text'
export type { LinksMode } from './untouchable'
