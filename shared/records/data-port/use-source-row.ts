import { heldRow, mayPass, type RowSource, refusalOf, retryPolicyOf, rowKeys, unwrapResult } from '@quendal/data/query'
import { type QueryClient, useQuery } from '@tanstack/react-query'
import { useJoinedSource } from './use-source-rows'

const NO_ROW = '-'

/** One row of the source. Until it is read, a copy from any cached list stands in, also while it can't be reached. */
export function useSourceRow<Row, Params, Refusal>(
  cache: QueryClient,
  source: RowSource<Row, Params, Refusal>,
  id: string | null | undefined,
  { staleTime }: { readonly staleTime?: number } = {},
) {
  const enabled = Boolean(id)
  const listed = () => (id ? (heldRow(cache, source, id) ?? undefined) : undefined)
  useJoinedSource(cache, source, enabled)
  const query = useQuery<unknown>(
    {
      queryKey: rowKeys.row(source, id || NO_ROW),
      queryFn: async () => unwrapResult(await source.get(id ?? '')),
      retry: retryPolicyOf(source.refusals),
      enabled,
      ...(staleTime !== undefined && { staleTime }),
      placeholderData: listed,
    },
    cache,
  )
  const isUnreached = query.isLoadingError && mayPass(source.refusals, query.error)
  const data = isUnreached ? listed() : query.data
  return {
    data: enabled ? (data as Row | null | undefined) : undefined,
    loading: enabled && query.isPending,
    error: refusalOf(source, query.error),
    refresh: async () => void (enabled && (await query.refetch())),
    /** 0 until it is read. */
    updatedAt: query.isPlaceholderData ? 0 : query.dataUpdatedAt,
  }
}
