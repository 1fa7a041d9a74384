import type { DataPortSource } from '@quendal/data/entity'
import { refusalOf, retryPolicyOf, unwrapResult } from '@quendal/data/query'
import { type TotalsQuestion, useDataPortTotals } from '@quendal/records/data-port'
import { useJoinedSource } from '@quendal/records/data-port/use-source-rows'
import { useQuery } from '@tanstack/react-query'
import type { AppletColumn } from '../../contract'
import { useFrame } from '../frame/context'
import { readStatusOf, useFirstAnswer, useReadError } from './read-state'
import { useAliasSource } from './use-rows'

const NO_COLUMNS: readonly AppletColumn[] = []
const NO_SOURCES: readonly DataPortSource[] = []

/** The columns of a source, with their choices. */
export function useColumns(alias: string) {
  const { queryClient, channel } = useFrame()
  const source = useAliasSource(alias)
  // The columns change when somebody changes the table, which only the live feed tells.
  useJoinedSource(queryClient, source, true)
  const query = useQuery(
    {
      queryKey: [...source.key, 'columns'],
      queryFn: async (): Promise<readonly AppletColumn[]> =>
        unwrapResult(await channel.data.columns(alias)) as AppletColumn[],
      staleTime: Number.POSITIVE_INFINITY,
      retry: retryPolicyOf(source.refusals),
    },
    queryClient,
  )
  const error = useReadError(refusalOf(source, query.error), `useColumns(${alias})`)
  return { columns: query.data ?? NO_COLUMNS, status: readStatusOf({ error, loading: query.isPending }), error }
}

/** What the applet can read, by alias. */
export function useSources(): readonly DataPortSource[] {
  const { queryClient, dataScope } = useFrame()
  const query = useQuery(
    {
      queryKey: [...dataScope.portKey, 'sources'],
      queryFn: async () => unwrapResult(await dataScope.port.sources()),
      staleTime: Number.POSITIVE_INFINITY,
    },
    queryClient,
  )
  return query.data ?? NO_SOURCES
}

/** Totals over the rows of a source, which follow what anybody changes. Without a question nothing is read. */
export function useAggregate(alias: string, question: TotalsQuestion | null | undefined) {
  const { dataScope, queryClient } = useFrame()
  const { data, loading, error: refusal, refresh } = useDataPortTotals(alias, question, dataScope, queryClient)
  const error = useReadError(refusal, `useAggregate(${alias})`)
  useFirstAnswer(loading && !error)
  return {
    groups: data?.groups ?? [],
    totals: data?.totals ?? null,
    truncated: data?.truncated ?? false,
    groupsTotal: data?.groupsTotal ?? null,
    status: question ? readStatusOf({ error, loading }) : 'idle',
    error,
    refresh,
  }
}
