import { globalSlot } from '../../values/global-slot'
import type { ToastHost } from './types'

interface NotifyState {
  /** Oldest first. */
  readonly hosts: ToastHost[]
  /** The hosts that are inside one of their methods right now. */
  readonly active: Set<ToastHost>
  /** Whether the console has been told that there is no host. */
  announced: boolean
  seq: number
}

export const notifyState = () =>
  globalSlot<NotifyState>('quendal.kit.notify-state', () => ({
    hosts: [],
    active: new Set(),
    announced: false,
    seq: 0,
  }))

export type NoticeKind = 'notice' | 'loading' | 'peek'

export function newNoticeId(kind: NoticeKind): string {
  return `quendal-${kind}-${++notifyState().seq}`
}
