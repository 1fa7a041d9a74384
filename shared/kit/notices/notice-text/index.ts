export { linkAsWords } from './links'
export { findNoticeTextFaults, plainNoticeText, plainNoticeTextPass } from './plain-notice-text'
