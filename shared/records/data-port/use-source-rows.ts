import {
  joinLive,
  owedPages,
  type RowPage,
  type RowPages,
  type RowSource,
  refusalOf,
  retryPolicyOf,
  rowKeys,
  unwrapResult,
} from '@quendal/data/query'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { afterDrag } from '@quendal/kit/presses/after-press'
import { stableJson } from '@quendal/kit/stable-json'
import { hashKey, type QueryClient, useInfiniteQuery } from '@tanstack/react-query'
import { useEffect, useMemo } from 'react'

/** Keeps what the cache holds of the source up to date while it is shown. */
export function useJoinedSource<Row, Params, Refusal>(
  cache: QueryClient,
  source: RowSource<Row, Params, Refusal>,
  enabled: boolean,
): void {
  const key = stableJson(source.key)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a source is made anew at every draw; its key tells which.
  useEffect(() => (enabled ? joinLive(cache, source) : undefined), [cache, key, enabled])
}

export interface SourceRowsOptions<Row> {
  /** The first page, which the page already holds. */
  readonly seed?: { readonly page: RowPage<Row>; readonly at: number }
  readonly enabled?: boolean
  readonly staleTime?: number
}

/** A list of the source, page by page. */
export function useSourceRows<Row, Params, Refusal>(
  cache: QueryClient,
  source: RowSource<Row, Params, Refusal>,
  params: Params,
  { seed, enabled = true, staleTime }: SourceRowsOptions<Row> = {},
) {
  useJoinedSource(cache, source, enabled)
  const queryKey = rowKeys.rows(source, params)
  const hash = hashKey(queryKey)
  const query = useInfiniteQuery(
    {
      queryKey,
      queryFn: async ({ pageParam }) => {
        const answer = await source.list(params, pageParam)
        // Rows that are added at the end move no others, and whoever drags a scroll bar waits for them.
        if (pageParam === null) await new Promise<void>(afterDrag)
        return unwrapResult(answer)
      },
      initialPageParam: null as string | null,
      getNextPageParam: (last: RowPage<Row>) => last.cursor ?? undefined,
      retry: retryPolicyOf(source.refusals),
      enabled,
      ...(staleTime !== undefined && { staleTime }),
      ...(seed && { initialData: { pages: [seed.page], pageParams: [null] }, initialDataUpdatedAt: seed.at }),
    },
    cache,
  )
  const { data, error, hasNextPage, isFetchingNextPage, fetchNextPage } = query
  const latestHash = useLatestRef(hash)

  /** While the list is read again, the page comes once that is done. */
  async function loadMore(): Promise<void> {
    if (!hasNextPage || isFetchingNextPage) return
    const pages = (data?.pages.length ?? 0) + 1
    const fetchNext = () => fetchNextPage({ cancelRefetch: false })
    owedPages(cache).set(hash, { pages, fetchNext })
    while (latestHash.current === hash) {
      // It may only have joined a read that was under way.
      const now = await fetchNext()
      const isPaid = (now.data?.pages.length ?? 0) >= pages
      if (isPaid || !now.hasNextPage || now.isFetchNextPageError) break
    }
    owedPages(cache).delete(hash)
  }

  const rows = useMemo(() => {
    const byId = new Map<string, Row>()
    for (const row of data?.pages.flatMap((page) => page.rows) ?? []) {
      if (!byId.has(source.id(row))) byId.set(source.id(row), row)
    }
    return [...byId.values()]
  }, [data, source.id])
  return {
    rows,
    total: data?.pages[0]?.total ?? null,
    loading: enabled && query.isPending,
    loadingMore: isFetchingNextPage,
    hasMore: hasNextPage,
    error: refusalOf(source, error),
    loadMore,
    /** How many newer rows the list does not show yet. */
    newer: (data as RowPages<Row> | undefined)?.newer ?? 0,
    refresh: async () => void (enabled && (await query.refetch())),
  }
}
