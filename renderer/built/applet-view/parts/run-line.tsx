import type { JobRunView, JobStatus } from '@quendal/applets/contract'
import { isOffline } from '@quendal/kit/net-errors'
import { ownValue } from '@quendal/kit/own-value'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { KitText } from '../../../pieces/text'

const RUN_STATUS_WORDS: Readonly<Record<JobStatus, string>> = {
  idle: 'Not started',
  resolving: 'Starting',
  running: 'Running',
  queued: 'Queued',
  needs_input: 'Waiting for an answer',
  done: 'Done',
  error: 'Stopped',
}

function onNetworkChange(listener: () => void): () => void {
  const listening = new AbortController()
  for (const event of ['online', 'offline']) window.addEventListener(event, listener, { signal: listening.signal })
  return () => listening.abort()
}

/** By then a start has been answered, unless the connection is slow, or gone without the computer's noticing. */
const ANSWERED_WITHIN_MS = 8000
const NO_ANSWER = 'Still no answer. Your connection may be slow or gone.'

function useIsUnanswered(isStarting: boolean): boolean {
  const [isUnanswered, setUnanswered] = useState(false)
  useEffect(() => {
    if (!isStarting) return
    const late = setTimeout(() => setUnanswered(true), ANSWERED_WITHIN_MS)
    return () => {
      clearTimeout(late)
      setUnanswered(false)
    }
  }, [isStarting])
  return isUnanswered
}

/** How far a run is, in one line. */
export function RunStatusLine({ view }: { view: Pick<JobRunView, 'status' | 'error'> }) {
  const { status, error } = view
  const waits = useSyncExternalStore(onNetworkChange, isOffline) && status === 'resolving'
  const isUnanswered = useIsUnanswered(status === 'resolving' && !waits)
  // A start is followed by "Running" at once, and the end is told by the answer.
  const isHeard = waits || isUnanswered || (status !== 'resolving' && status !== 'done')
  const statusWords = [ownValue(RUN_STATUS_WORDS, status) ?? status, error?.message].filter(Boolean).join(': ')
  return (
    <KitText
      as="p"
      tone="secondary"
      variant="footnote"
      role="status"
      aria-live={isHeard ? 'polite' : 'off'}
      data-run-block-status={status}
    >
      {waits ? 'Sent as soon as you are online.' : isUnanswered ? NO_ANSWER : statusWords}
    </KitText>
  )
}
