export { registerToast } from './hosts'
export { toast } from './toast'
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
