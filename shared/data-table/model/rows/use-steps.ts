import { runAtOnce, runInSlices, type Steps } from '@quendal/kit/run-in-slices'
import { useEffect, useMemo, useState } from 'react'

/** A task over so many rows runs within one frame. */
const MOST_AT_ONCE = 20_000

interface StepsResult<Result> {
  /** Of the task before while this one runs; absent before the first has ended. */
  readonly result: Result | undefined
  readonly isRunning: boolean
}

/**
 * What a task over rows gives. Over many rows it runs in slices, so that typing goes on meanwhile, and a newer task ends
 * it. The task has to stay the same between draws.
 */
export function useSteps<Result>(task: () => Steps<Result>, rowCount: number): StepsResult<Result> {
  const isLong = rowCount > MOST_AT_ONCE
  const atOnce = useMemo(() => (isLong ? undefined : { task, result: runAtOnce(task()) }), [task, isLong])
  const [late, setLate] = useState(atOnce)
  useEffect(() => {
    if (!isLong) return
    const abort = new AbortController()
    runInSlices(task(), abort.signal).then(
      (result) => setLate({ task, result }),
      (failure) => {
        if (!abort.signal.aborted) console.error('[OrvekDataTable] The rows could not be readied', failure)
      },
    )
    return () => abort.abort()
  }, [task, isLong])
  const known = atOnce ?? late
  return { result: known?.result, isRunning: known?.task !== task }
}
