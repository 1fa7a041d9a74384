import { unwrapResult } from '@quendal/data/query'
import { useQuery } from '@tanstack/react-query'
import type { PastJobRun } from '../../contract'
import { useFrame } from '../frame/context'
import { runsKey } from '../frame/keys'
import { jobOf, recordQuery } from '../frame/queries'

const NO_RUNS: readonly PastJobRun[] = []

/** The runs of a job, as the host lists them. */
export function usePastRuns(alias: string): readonly PastJobRun[] {
  const { channel, queryClient } = useFrame()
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
  return past.data ?? NO_RUNS
}
