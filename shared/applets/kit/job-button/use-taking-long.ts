import { useEffect, useState } from 'react'
import type { Job } from '../jobs/use-job'
import { isRunning } from './phase'

/** Whether a run has shown no sign for that long, and what begins the wait anew. */
export function useTakingLong(job: Pick<Job, 'status' | 'text' | 'ref'>, afterMs: number) {
  const { status, text, ref } = job
  const [isTakingLong, setTakingLong] = useState(false)
  const [waits, setWaits] = useState(0)
  const isWaiting = isRunning(job)
  // biome-ignore lint/correctness/useExhaustiveDependencies: any change of the run is a sign of it.
  useEffect(() => {
    setTakingLong(false)
    if (!isWaiting) return
    const timer = setTimeout(() => setTakingLong(true), afterMs)
    return () => clearTimeout(timer)
  }, [isWaiting, status, text, ref?.requestId, waits, afterMs])
  return { isTakingLong, waitOn: () => setWaits((count) => count + 1) }
}
