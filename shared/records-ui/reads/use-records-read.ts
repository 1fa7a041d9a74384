import { useEffect, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { useRecordsClient } from './provider'
import { readCache } from './read-cache'
import type { ReadSnapshot, RunRead } from './read-entry'

export interface RecordsRead<Data> extends ReadSnapshot<Data> {
  /** Settles with the answer, so that a button shows that it is at work, and says when it was refused again. */
  reload(): Promise<Pick<ReadSnapshot<Data>, 'error'>>
  setData(update: (data: Data | undefined) => Data | undefined): void
  /** What shows is the answer to the former question, until the new one is answered. */
  readonly isFormer: boolean
}

/**
 * A read of the store that all components with the same key share. While a new key is read, the former answer stays on
 * screen, but only within one person's view of one organization.
 */
export function useRecordsRead<Data>(run: RunRead<Data>, key: string): RecordsRead<Data> {
  const client = useRecordsClient()
  const cache = readCache()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest function is handed over below, at every draw.
  const entry = useMemo(() => cache.entryFor(client, key, run), [cache, client, key])
  useLayoutEffect(() => {
    entry.run = run
    entry.client = client
  })
  const snapshot = useSyncExternalStore(entry.subscribe, () => entry.snapshot)
  useEffect(() => entry.hold(), [entry])

  const last = useRef<{ data: Data; siblings: unknown; person: number }>(undefined)
  const { data } = snapshot
  useLayoutEffect(() => {
    if (data !== undefined) last.current = { data, siblings: entry.siblings, person: cache.person }
  }, [data, entry, cache])

  const isUnread = data === undefined && !snapshot.error && snapshot.loading
  const former =
    isUnread && last.current?.siblings === entry.siblings && last.current.person === cache.person
      ? last.current
      : undefined
  return {
    ...snapshot,
    ...(former && { data: former.data }),
    isFormer: former !== undefined,
    reload: async () => {
      await entry.read()
      return { error: entry.snapshot.error }
    },
    setData: (update) => entry.setData(update),
  }
}
