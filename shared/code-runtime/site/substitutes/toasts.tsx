import { cn } from '@quendal/design-system/cn'
import { globalSlot } from '@quendal/kit/global-slot'
import { noticeDurationMs } from '@quendal/kit/notify'
import { type ReactNode, useSyncExternalStore } from 'react'

type NoticeKind = 'message' | 'success' | 'error' | 'info' | 'warning' | 'loading'
type NoticeId = string | number

interface StoredNotice {
  readonly id: NoticeId
  readonly kind: NoticeKind
  readonly title: ReactNode
  readonly description?: ReactNode
}

interface NoticeOptions {
  /** A later notice of the same id takes its place. */
  readonly id?: NoticeId
  readonly description?: ReactNode
  readonly duration?: number
}

interface ToastStore {
  items: readonly StoredNotice[]
  /** The last id given. */
  seq: number
  readonly listeners: Set<() => void>
}

const store = () =>
  globalSlot<ToastStore>('quendal.code-runtime.toasts', () => ({ items: [], seq: 0, listeners: new Set() }))

function setItems(items: readonly StoredNotice[]): void {
  store().items = items
  for (const listener of [...store().listeners]) listener()
}

function show(kind: NoticeKind, title: ReactNode, { id = ++store().seq, description, duration }: NoticeOptions = {}) {
  const notice: StoredNotice = { id, kind, title, ...(description != null && { description }) }
  const { items } = store()
  const isShown = items.some((item) => item.id === id)
  setItems(isShown ? items.map((item) => (item.id === id ? notice : item)) : [...items, notice])

  const staysMs = kind === 'loading' ? Number.POSITIVE_INFINITY : noticeDurationMs(kind, duration)
  if (Number.isFinite(staysMs)) setTimeout(() => setItems(store().items.filter((item) => item !== notice)), staysMs)
  return id
}

/** Without an id, all notices go. */
const dismiss = (id?: NoticeId): void =>
  setItems(id === undefined ? [] : store().items.filter((item) => item.id !== id))

interface PromiseTitles<Value> {
  readonly loading?: ReactNode
  readonly success?: ReactNode | ((value: Value) => ReactNode)
  readonly error?: ReactNode | ((reason: unknown) => ReactNode)
}

function promise<Value>(pending: Promise<Value>, titles: PromiseTitles<Value> = {}): Promise<Value> {
  const id = show('loading', titles.loading ?? 'Working…')
  const end = (kind: NoticeKind, title: ReactNode) => {
    dismiss(id)
    show(kind, title)
  }
  const { success = 'Done', error = 'That did not work' } = titles
  pending.then(
    (value) => end('success', typeof success === 'function' ? success(value) : success),
    (reason: unknown) => end('error', typeof error === 'function' ? error(reason) : error),
  )
  return pending
}

const showAs = (kind: NoticeKind) => (title: ReactNode, options?: NoticeOptions) => show(kind, title, options)

export const toast = Object.assign(showAs('message'), {
  success: showAs('success'),
  error: showAs('error'),
  info: showAs('info'),
  warning: showAs('warning'),
  message: showAs('message'),
  loading: showAs('loading'),
  dismiss,
  promise,
})

function listen(listener: () => void) {
  const { listeners } = store()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** The notices of stored code, in its own place on the screen. */
export function StoredCodeToaster({ className }: { className?: string }) {
  const items = useSyncExternalStore(
    listen,
    () => store().items,
    () => store().items,
  )
  if (items.length === 0) return null
  return (
    <ol
      aria-live="polite"
      data-orvek-toaster=""
      className={cn('fixed right-4 bottom-4 z-50 flex w-80 max-w-[calc(100vw-2rem)] flex-col gap-2', className)}
    >
      {items.map(({ id, kind, title, description }) => (
        <li key={id}>
          <div
            role={kind === 'error' ? 'alert' : 'status'}
            className={cn(
              'rounded-panel border border-border bg-popover px-3 py-2 text-body text-popover-foreground shadow-popover wrap-anywhere',
              kind === 'error' && 'border-destructive',
              kind === 'success' && 'border-primary',
            )}
          >
            <div className="font-medium">{title}</div>
            {description != null && <div className="text-muted-foreground">{description}</div>}
          </div>
        </li>
      ))}
    </ol>
  )
}

export { StoredCodeToaster as Toaster, toast as default }
