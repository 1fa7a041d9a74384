import { onPersonChange } from '@quendal/auth/custody/person-change'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { summarizeError } from '@quendal/kit/net-errors'
import { useEffect, useState } from 'react'

export type KeyedRead<Value> =
  | { readonly status: 'loading' }
  | { readonly status: 'done'; readonly value: Value }
  | { readonly status: 'failed'; readonly error: string }

const LOADING = { status: 'loading' } as const

/**
 * Reads once for each key, which may be any object; nothing for null. What an earlier key is answered doesn't count, nor
 * what an earlier person of the page is.
 */
export function useKeyedRead<Value>(key: unknown, read: () => Promise<Value>): KeyedRead<Value> {
  const [state, setState] = useState<{ readonly key: unknown; readonly read: KeyedRead<Value> }>()
  const latest = useLatestRef(read)
  const [person, setPerson] = useState({})
  useEffect(
    () =>
      onPersonChange(() => {
        setState(undefined)
        setPerson({})
      }),
    [],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: another person is answered otherwise.
  useEffect(() => {
    if (key === null) return
    let isCurrent = true
    const settle = (next: KeyedRead<Value>) => isCurrent && setState({ key, read: next })
    Promise.try(() => latest.current()).then(
      (value) => settle({ status: 'done', value }),
      (failure: unknown) => settle({ status: 'failed', error: summarizeError(failure, 'The read failed') }),
    )
    return () => {
      isCurrent = false
    }
  }, [key, latest, person])
  return state && state.key === key ? state.read : LOADING
}
