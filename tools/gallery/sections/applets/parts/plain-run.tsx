import type { JobRunView } from '@quendal/applets/contract'
import { RunQuestion } from '@quendal/applets/kit/layouts/run-question'
import { Button } from '@quendal/design-system/control-button'
import { StateChip } from '@quendal/design-system/state-chip'

/** A run as a page might draw it. */
export const PlainRun = (view: JobRunView) => {
  const { text, status, error, retry } = view
  return (
    <div className="flex max-w-prose flex-col items-start gap-1">
      <StateChip state={status} />
      {text && <p className="wrap-anywhere">{text}</p>}
      {error && <p className="text-destructive-ink">{error.message}</p>}
      {error && retry && <Button onClick={() => retry()}>Try again</Button>}
      <RunQuestion view={view} />
    </div>
  )
}
