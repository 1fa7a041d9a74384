import { useQuery } from '@tanstack/react-query'
import type { JobDescription } from '../../contract'
import { plainJobError } from '../../jobs/plain-job-error'
import { useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'
import { describeQuery, errorOfQuery, readRecord } from '../frame/queries'
import { readStatusOf } from '../rows/read-state'

interface ListedJob extends Pick<JobDescription, 'key' | 'label' | 'goal' | 'outputKind'> {
  readonly alias: string
}

const NO_JOBS: readonly ListedJob[] = []

/** The applet's AI jobs, with what each does. */
export function useJobList() {
  const frame = useFrame()
  const { channel, queryClient } = frame
  const {
    data,
    error: thrown,
    isPending,
  } = useQuery(
    {
      queryKey: [...frameKey(channel), 'jobs'],
      queryFn: async () => {
        const { mandates } = await readRecord(frame)
        return Promise.all(
          mandates.map(async ({ alias, key }): Promise<ListedJob> => {
            const { label, goal, outputKind } = await queryClient.fetchQuery(describeQuery(channel, key))
            return { alias, key, label, goal, outputKind }
          }),
        )
      },
      retry: false,
    },
    queryClient,
  )
  const error = thrown && plainJobError(errorOfQuery(thrown))
  return { jobs: data ?? NO_JOBS, status: readStatusOf({ error, loading: isPending }), error }
}
