import type { DataPortError } from '@quendal/data/entity'
import { DataRefusal, unwrapResult } from '@quendal/data/query'
import { messageOf } from '@quendal/kit/message-of'
import { stableJson } from '@quendal/kit/stable-json'
import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { aliasKey, type PortContext, rowsEventOf } from '../row-source'
import type { TotalsAnswer, TotalsQuestion } from './question'

const MOST_RETRIES = 2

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
    const readAgain = () => cache.invalidateQueries(all, { cancelRefetch: false })
    return events?.on(rowsEventOf(alias), async () => {
      const wasReading = cache.isFetching(all) > 0
      await readAgain()
      // A read that had begun before the change may have missed it.
      if (wasReading) await readAgain()
    })
  }, [cache, events, alias, prefix])
  return {
    data: question ? query.data : undefined,
    loading: Boolean(question) && query.isPending,
    error: refusalIn(query.error),
    refresh: async () => void (question && (await query.refetch())),
  }
}
