import type { JobRunView, JobStatus } from '@quendal/applets/contract'
import { isOffline } from '@quendal/kit/net-errors'
import { ownValue } from '@quendal/kit/own-key'
import { useSyncExternalStore } from 'react'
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

/** How far a run is, in one line. */
export function RunStatusLine({ view }: { view: Pick<JobRunView, 'status' | 'error'> }) {
  const { status, error } = view
  const waits = useSyncExternalStore(onNetworkChange, isOffline) && status === 'resolving'
  // A start is followed by "Running" at once, and the end is told by the answer.
  const isHeard = waits || (status !== 'resolving' && status !== 'done')
  return (
    <KitText
      as="p"
      tone="secondary"
      variant="footnote"
      role="status"
      aria-live={isHeard ? 'polite' : 'off'}
      data-run-block-status={status}
    >
      {waits
        ? 'Sent as soon as you are online.'
        : [ownValue(RUN_STATUS_WORDS, status) ?? status, error?.message].filter(Boolean).join(': ')}
    </KitText>
  )
}
