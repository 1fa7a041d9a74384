import type { Word } from '@quendal/design-system/attributes'

type ReadStatus = 'ready' | 'loading' | 'error'

/** Where a read stands, as the notices and gates take it. */
export interface ReadState {
  readonly status: Word<ReadStatus>
  /** True when it failed and nothing more is known. */
  readonly error?: unknown
  readonly onRetry?: () => unknown
  /** What was read, as sentences name it: "Couldn't load …". */
  readonly what?: string
  /** Whether something of an earlier read is on screen. */
  readonly hasData?: boolean
}

/** What the usual query libraries and our own hooks say of a read. */
export interface QueryLike {
  readonly isError?: unknown
  readonly error?: unknown
  readonly status?: unknown
  readonly isLoading?: unknown
  readonly loading?: unknown
  readonly hasData?: unknown
  readonly dataUpdatedAt?: unknown
  readonly data?: unknown
  readonly refetch?: () => unknown
  readonly retry?: () => unknown
}

const FAILED = ['error', 'failed']
const LOADING = ['loading', 'idle', 'pending']

/** Callers write "no failure" as nothing, as false or as an empty text. */
export const isFailure = (error: unknown): boolean => error != null && error !== false && error !== ''

export function readStatus(query: QueryLike): ReadStatus {
  const status = String(query.status)
  if (query.isError || isFailure(query.error) || FAILED.includes(status)) return 'error'
  return query.isLoading || query.loading || LOADING.includes(status) ? 'loading' : 'ready'
}

function holdsData({ hasData, dataUpdatedAt, data }: QueryLike): boolean {
  if (typeof hasData === 'boolean') return hasData
  if (typeof dataUpdatedAt === 'number' && dataUpdatedAt > 0) return true
  return Array.isArray(data) ? data.length > 0 : data != null
}

export function toReadState(query: QueryLike, options: Pick<ReadState, 'onRetry' | 'what'> = {}): ReadState {
  const { onRetry = query.refetch ?? query.retry, what } = options
  return {
    status: readStatus(query),
    error: query.error ?? (query.isError ? true : undefined),
    ...(onRetry && { onRetry: () => onRetry() }),
    ...(what !== undefined && { what }),
    hasData: holdsData(query),
  }
}
