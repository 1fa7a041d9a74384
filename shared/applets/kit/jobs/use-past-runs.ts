import { unwrapResult } from '@quendal/data/query'
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { type JobStatus, type PastJobRun, runStatusOf } from '../../contract'
import { useFrame } from '../frame/context'
import { runsKey } from '../frame/keys'
import { jobOf, recordQuery } from '../frame/queries'
import { useReadAgain } from '../frame/use-read-again'

/** In the words of the service. */
const NEWS: Partial<Record<JobStatus, string>> = { needs_input: 'waiting_input', done: 'completed', error: 'failed' }

/**
 * The runs of a job, as the host lists them; undefined until they have been read. Where they are shown, they are read
 * again whenever the person comes back to the window: some may have gone on at another computer.
 */
export function usePastRuns(alias: string, isShown = false): readonly PastJobRun[] | undefined {
  const { channel, queryClient, runs } = useFrame()
  const { data: record } = useQuery(recordQuery(channel), queryClient)
  const key = record && jobOf(record.mandates, alias)?.key
  const past = useQuery(
    {
      queryKey: runsKey(channel, key ?? ''),
      queryFn: async () => unwrapResult(await channel.intelligence.listRuns(key ?? '', record?.id)),
      enabled: key !== undefined,
      retry: false,
    },
    queryClient,
  )
  const { refetch } = past
  useReadAgain(past.error, refetch)
  useEffect(() => {
    if (!isShown || key === undefined) return
    const readAgain = () => void refetch()
    window.addEventListener('focus', readAgain)
    return () => window.removeEventListener('focus', readAgain)
  }, [isShown, key, refetch])
  // The service notes the end of a run a moment after it has told it, and the list may be read in between.
  return past.data?.map((run) => {
    const news = NEWS[runs.lastStatusOf(run.ref.requestId) ?? 'idle']
    return news && runStatusOf(run.status) === 'open' ? { ...run, status: news } : run
  })
}
