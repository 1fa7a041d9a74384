import { globalSlot } from '@quendal/kit/global-slot'

export type ListenerDoor = Pick<
  typeof import('../listener'),
  | 'receiveReceipt'
  | 'subscribeReReads'
  | 'clearChangeMark'
  | 'markChanges'
  | 'holdSkipped'
  | 'registrationsFor'
  | 'recordTypes'
  | 'subscribeRegistrations'
>

interface NoticeState {
  /** The op ids of the agents' tool calls whose writes this page has read again. */
  readonly calls: Set<string>
  /** The keys of the notices that came. */
  readonly notices: Set<string>
  /** When a change was told, by `<side>|<change>`. */
  readonly said: Map<string, number[]>
  door?: Promise<ListenerDoor>
  /** Ends the listening for re-reads. */
  stop?: () => void
}

export const noticeState = () =>
  globalSlot<NoticeState>('quendal.data.change-notices', () => ({
    calls: new Set(),
    notices: new Set(),
    said: new Map(),
  }))
