import { useEffect, useRef } from 'react'
import { useFrame } from '../frame/context'
import { JobRunFace } from './job-run-face'
import { runViewOf } from './job-session'
import type { Job } from './use-job'

interface JobOutputProps {
  readonly job: Job
  readonly label?: string
  /** `window` opens each run in a window of the page's, where it has one. */
  readonly mode?: 'inline' | 'window'
}

export function JobOutput({ job, label, mode = 'inline' }: JobOutputProps) {
  const { openRun, runs } = useFrame()
  const opensWindow = mode === 'window' && openRun !== undefined
  const requestId = job.ref?.requestId
  useEffect(() => (requestId ? runs.noteDrawn(requestId) : undefined), [runs, requestId])
  const opened = useRef<string>(undefined)
  useEffect(() => {
    if (!opensWindow || !requestId || opened.current === requestId) return
    opened.current = requestId
    openRun(runViewOf(job, label))
  })

  const isBlank = job.status === 'idle' && !job.ref && !job.result && !job.error
  return opensWindow || isBlank ? null : <JobRunFace view={runViewOf(job, label)} />
}
