import { useEffect, useState } from 'react'

const CHECK_DELAYS_MS = [1000, 2000, 4000, 8000]
const SHARED_MS = 500

type Refresh = () => Promise<boolean>

const shared = new WeakMap<Refresh, { readonly at: number; readonly read: Promise<boolean> }>()

/** Replies of one conversation wait at the same time. One reading answers all that ask within half a second. */
function refreshOnce(refresh: Refresh): Promise<boolean> {
  const last = shared.get(refresh)
  if (last && performance.now() - last.at < SHARED_MS) return last.read
  const read = Promise.try(refresh).catch(() => false)
  shared.set(refresh, { at: performance.now(), read })
  return read
}

interface ReplyLedgerCheck {
  /** The ledger has been read, and doesn't name the reply. */
  readonly waiting: boolean
  refresh: Refresh
}

/** Reads the ledger a few more times while a reply is missing. "none" and "unread" say that it never came. */
export function useReplyLedgerCheck({ waiting, refresh }: ReplyLedgerCheck): 'pending' | 'none' | 'unread' {
  const [checks, setChecks] = useState({ done: 0, hasFailed: false })
  const delay = CHECK_DELAYS_MS[checks.done]
  useEffect(() => {
    if (!waiting || delay === undefined) return
    let isGone = false
    const timer = setTimeout(async () => {
      const wasRead = await refreshOnce(refresh)
      if (!isGone) setChecks(({ done }) => ({ done: done + 1, hasFailed: !wasRead }))
    }, delay)
    return () => {
      isGone = true
      clearTimeout(timer)
    }
  }, [waiting, refresh, delay])
  if (delay !== undefined) return 'pending'
  return checks.hasFailed ? 'unread' : 'none'
}
