export { registerToast } from './hosts'
export { noticeDurationMs } from './plain-notice'
export { tellFailure, toast } from './toast'
export type { NoticeId, ToastHost, ToastLevel, ToastOptions } from './types'
