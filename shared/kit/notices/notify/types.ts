export type ToastLevel = 'message' | 'success' | 'info' | 'warning' | 'guidance' | 'error'

export type NoticeId = string | number

export interface ToastButton {
  readonly label: string
  onClick(): unknown
}

export interface ToastOptions {
  /** A later call with the same id replaces the notice. */
  readonly id?: NoticeId | null
  readonly description?: unknown
  /** What the person can do about it. */
  readonly remedy?: unknown
  readonly action?: ToastButton
  readonly cancel?: ToastButton
  /** The person has closed it, which ends what it tells of. Hosts whose notices have nothing to close them may ignore it. */
  readonly onClose?: () => void
  /** In milliseconds; `Infinity` keeps the notice until it is dismissed or replaced. */
  readonly duration?: number
  /** Anything else reaches a host unchanged. */
  readonly [forHost: string]: unknown
}

export interface ToastPromiseMessages<Value> {
  readonly loading: string
  readonly success: string | ((value: Value) => string)
  readonly error: string | ((reason: unknown) => string)
}

/** The record that a notice is about. */
export interface ToastRecord {
  readonly type: string
  readonly id: NoticeId
}

export interface ToastPeek {
  readonly title: string
  readonly level: ToastLevel
  readonly subtitle?: string
  readonly items?: readonly { readonly text: string }[]
  readonly id?: NoticeId
  readonly duration?: number
}

/** Whoever draws the page's notices. A method that shows one may answer the id it gave it. */
export interface ToastHost {
  message?(message: unknown, options?: ToastOptions): unknown
  success?(message: unknown, options?: ToastOptions): unknown
  info?(message: unknown, options?: ToastOptions): unknown
  warning?(message: unknown, options?: ToastOptions): unknown
  guidance?(message: unknown, options?: ToastOptions): unknown
  error?(message: unknown, options?: ToastOptions): unknown
  loading?(message: unknown, options?: ToastOptions): unknown
  promise?(promise: Promise<unknown>, messages: ToastPromiseMessages<never>): unknown
  record?(level: ToastLevel, record: ToastRecord, message: unknown, options?: ToastOptions): unknown
  peek?(peek: ToastPeek): unknown
  dismiss?(id?: NoticeId | null): unknown
}
