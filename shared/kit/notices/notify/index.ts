export { registerToast } from './hosts'
export { noticeDurationMs } from './plain-notice'
export { tellFailure, toast } from './toast'
export type {
  NoticeId,
  ToastButton,
  ToastHost,
  ToastLevel,
  ToastOptions,
  ToastPeek,
  ToastPromiseMessages,
  ToastRecord,
} from './types'
