import type { JobRunView, JobStatus } from '@quendal/applets/contract'
import { ownValue } from '@quendal/kit/own-key'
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

/** How far a run is, in one line. */
export function RunStatusLine({ view }: { view: Pick<JobRunView, 'status' | 'error'> }) {
  const { status, error } = view
  return (
    <KitText as="p" tone="secondary" variant="footnote" role="status" data-run-block-status={status}>
      {[ownValue(RUN_STATUS_WORDS, status) ?? status, error?.message].filter(Boolean).join(': ')}
    </KitText>
  )
}
