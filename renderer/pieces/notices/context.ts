import { createContext, useSyncExternalStore } from 'react'
import { EMPTY_STACK, type NoticeStackSnapshot, type NoticeStackStore } from './store'

export const NoticeStackContext = createContext<NoticeStackStore | null>(null)

const NO_STACK = { subscribe: () => () => {}, snapshot: () => EMPTY_STACK }

export function useNoticeStack(store: NoticeStackStore | null): NoticeStackSnapshot {
  const { subscribe, snapshot } = store ?? NO_STACK
  return useSyncExternalStore(subscribe, snapshot)
}
