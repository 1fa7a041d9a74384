import type { DataPortError } from '@quendal/data/entity'
import { batchTimer } from '@quendal/data/live/batch-timer'
import { DataRefusal, unwrapResult } from '@quendal/data/query'
import { messageOf } from '@quendal/kit/message-of'
import { stableJson } from '@quendal/kit/stable-json'
import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { aliasKey, type PortContext, rowsEventOf } from '../row-source'
import type { TotalsAnswer, TotalsQuestion } from './question'

const MOST_RETRIES = 2

/** Who fills in a column changes a row every other moment, and each answer takes the store through all rows. */
const QUIET_MS = 400
const MOST_WAIT_MS = 3000

function refusalIn(error: unknown): DataPortError | undefined {
  if (!error) return undefined
  if (error instanceof DataRefusal) return error.error as DataPortError
  return { code: 'unreachable', message: `The totals could not be reached: ${messageOf(error)}` }
}

/** The answer to a totals question, asked again whenever the source's rows change. Without a question it is idle. */
export function useDataPortTotals(
  alias: string,
  question: TotalsQuestion | null | undefined,
  context: PortContext,
  /** The page's, unless given. */
  queryClient?: QueryClient,
) {
  const cache = useQueryClient(queryClient)
  const { port, events, portKey } = context
  const prefix = stableJson([...aliasKey({ portKey }, alias), 'aggregate'])
  const query = useQuery(
    {
      queryKey: [...aliasKey(context, alias), 'aggregate', stableJson(question ?? null)],
      queryFn: async () => unwrapResult(await port.aggregate(alias, question)) as TotalsAnswer,
      enabled: Boolean(question),
      retry: (failures, error) => !(error instanceof DataRefusal) && failures < MOST_RETRIES,
    },
    cache,
  )
  useEffect(() => {
    const all = { queryKey: JSON.parse(prefix) }
    // A read that has begun before a change may miss it.
    const timer = batchTimer(() => void cache.invalidateQueries(all), QUIET_MS, MOST_WAIT_MS)
    const leave = events?.on(rowsEventOf(alias), () => {
      // Whoever asks meanwhile reads anew.
      void cache.invalidateQueries({ ...all, refetchType: 'none' })
      timer.poke()
    })
    return () => {
      timer.cancel()
      leave?.()
    }
  }, [cache, events, alias, prefix])
  return {
    data: question ? query.data : undefined,
    loading: Boolean(question) && query.isPending,
    error: refusalIn(query.error),
    refresh: async () => void (question && (await query.refetch())),
  }
}
