/*
 * Gives a component the record store that the surrounding host page offers, as a state to switch
 * on. An effect run at mount waits for the host's loader, then asks for a client and the person's
 * id, and stores the outcome. A missing client and a thrown error both end as `none`, so callers
 * never have to catch anything.
 */
import { type RecordsDataSource, recordsDataSourceFor } from '@quendal/records'
import { awaitHostLoader, readHostCapability } from '@quendal/rich-content/host'
import { useEffect, useState } from 'react'

type KindDataSource =
  | { readonly state: 'loading' | 'none' }
  | { readonly state: 'ready'; readonly dataSource: RecordsDataSource; readonly userId: string | null }

async function readKindDataSource(): Promise<KindDataSource> {
  try {
    await awaitHostLoader()
    const client = await readHostCapability('kindDataClient')?.()
    if (!client) return { state: 'none' }
    const userId = readHostCapability('kindViewer')?.actorId() ?? null
    return { state: 'ready', dataSource: recordsDataSourceFor(client), userId }
  } catch (failure) {
    console.error('rich-content: the record picker could not reach the database client', failure)
    return { state: 'none' }
  }
}

/** The store that the page around rich content brings. */
export function useKindDataSource(): KindDataSource {
  const [source, setSource] = useState<KindDataSource>({ state: 'loading' })
  useEffect(() => {
    let isGone = false
    // A read that ends after the cleanup has run is dropped instead of being stored.
    void readKindDataSource().then((read) => isGone || setSource(read))
    return () => {
      isGone = true
    }
  }, [])
  return source
}
