export { NoticeCards } from './notice-cards'
