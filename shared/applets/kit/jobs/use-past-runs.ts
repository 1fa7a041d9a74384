import { unwrapResult } from '@quendal/data/query'
import { useQuery } from '@tanstack/react-query'
import type { PastJobRun } from '../../contract'
import { useFrame } from '../frame/context'
import { runsKey } from '../frame/keys'
import { jobOf, recordQuery } from '../frame/queries'
import { useReadAgain } from '../frame/use-read-again'

/** The runs of a job, as the host lists them; undefined until they have been read. */
export function usePastRuns(alias: string): readonly PastJobRun[] | undefined {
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
  useReadAgain(past.error, past.refetch)
  return past.data
}
