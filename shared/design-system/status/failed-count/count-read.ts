import { isFailure, type ReadState } from '@quendal/design-system/read-state/read-state'

export const COUNT_FAILED_TEXT = "Couldn't load"
export const COUNT_RETRY_TEXT = 'Try again'
export const unavailableCountLabel = (label: string): string => `${label} unavailable — could not be read`

export type CountRead = Pick<ReadState, 'error' | 'hasData'> & { readonly status?: string }

const hasFailed = ({ status, error }: CountRead) => status === 'error' || isFailure(error)

/** Whether a count may be shown. An older number stays while it is read again, also when that fails. */
export function countReadState({
  read,
  trustworthy,
}: {
  readonly read?: CountRead | null
  readonly trustworthy?: boolean
}): 'ready' | 'loading' | 'failed' {
  if (trustworthy === false) return 'failed'
  if (!read || read.hasData) return 'ready'
  if (hasFailed(read)) return 'failed'
  return read.status === 'loading' ? 'loading' : 'ready'
}

/** Whether the count is an older one, which the last read failed to confirm. */
export const countIsStale = (read?: CountRead | null): boolean => Boolean(read?.hasData && hasFailed(read))
