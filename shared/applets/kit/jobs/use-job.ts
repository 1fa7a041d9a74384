import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { PastJobRun } from '../../contract'
import { intoTargetOf, type JobInto } from '../../jobs/into-target'
import { jobKeepKey } from '../../jobs/kept-run'
import { useFrame } from '../frame/context'
import { useRecordPlace } from '../pages/record-place'
import { guardJobMembers } from './job-members'
import { JobSession } from './job-session'
import { usePastRuns } from './use-past-runs'

const NO_RUNS: readonly PastJobRun[] = []

interface UseJobOptions {
  /** Keeps the runs of this place apart from those of others that use the same job. */
  readonly keep?: { readonly into?: JobInto; readonly key?: string }
}

function keepKeyOf(alias: string, keep: UseJobOptions['keep']): string | undefined {
  if (!keep) return undefined
  const into = keep.into && intoTargetOf(alias, keep.into)
  return jobKeepKey(alias, { into: into?.ok ? into.data : undefined, key: keep.key })
}

/** One of the applet's AI jobs, by its alias. */
export function useJob(alias: string, { keep }: UseJobOptions = {}) {
  const frame = useFrame()
  const { channel, runs } = frame
  const latestFrame = useLatestRef(frame)
  const keepKey = keepKeyOf(alias, keep)
  const place = useRecordPlace()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the runs belong to the frame's channel.
  const session = useMemo(
    () => new JobSession(() => latestFrame.current, alias, keepKey, place),
    [latestFrame, runs, alias, keepKey, place],
  )
  useEffect(() => session.join(), [session])
  const shown = useSyncExternalStore(session.store.subscribe, session.store.get)

  const canKeep = frame.jobRuns !== undefined
  const pastRuns = usePastRuns(alias) ?? NO_RUNS
  return useMemo(() => {
    const { isKept, ...state } = shown
    const { run, retry, rejoin, answer, open } = session
    return guardJobMembers(channel, alias, {
      ...state,
      ...{ run, retry, rejoin, answer, open },
      runs: pastRuns,
      kept: canKeep && isKept,
    })
  }, [channel, alias, session, shown, pastRuns, canKeep])
}

export type Job = ReturnType<typeof useJob>
