export { NoticeCards } from './notice-cards'
export { NoticeHost } from './notice-host'
