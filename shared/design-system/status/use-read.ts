import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useReloadKey } from '@quendal/design-system/reload'
import { type SetStateAction, useEffect, useState } from 'react'

export interface ReadOptions<Data> {
  enabled?: boolean
  initialData?: Data
}

/** How the latest read ended, and what it was asked for. */
interface ReadEnd {
  readonly inputs: string
  readonly ok: boolean
  readonly error?: unknown
}

/**
 * Reads when the inputs change, and keeps the last good data meanwhile. The promise of `retry` ends with its read, so
 * that a button can show it.
 */
export function useRead<Data>(
  read: () => Data | PromiseLike<Data>,
  deps: readonly unknown[],
  { enabled = true, initialData }: ReadOptions<Data> = {},
) {
  const { key, reload, settle } = useReloadKey()
  const [data, setData] = useState(initialData)
  const [hasData, setHasData] = useState(false)
  const [end, setEnd] = useState<ReadEnd>()
  const latestRead = useLatestRef(read)
  const inputs = JSON.stringify([key, ...deps])

  useEffect(() => {
    if (!enabled) {
      settle(key)
      return
    }
    let isCurrent = true
    // A read that throws at once has failed like any other.
    const work = (async () => latestRead.current())()
    work.then(
      (answer) => {
        if (isCurrent) {
          setData(() => answer)
          setHasData(true)
          setEnd({ inputs, ok: true })
        }
        settle(key)
      },
      (reason: unknown) => {
        const error = reason ?? new Error('The read failed')
        if (isCurrent) setEnd({ inputs, ok: false, error })
        settle(key, isCurrent ? error : undefined)
      },
    )
    return () => {
      isCurrent = false
    }
  }, [enabled, inputs, key, settle, latestRead])

  const known = end?.inputs === inputs ? end : undefined
  const status = !enabled || known?.ok ? 'ready' : known ? 'error' : 'loading'
  return {
    data,
    status,
    error: status === 'error' ? known?.error : undefined,
    isLoading: status === 'loading',
    isError: status === 'error',
    hasData,
    retry: reload,
    setData: setData as (next: SetStateAction<Data | undefined>) => void,
  } as const
}
