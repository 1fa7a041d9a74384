// Where a host stores what the page reads, a change that is only written into the lists of the cache would be missing.
import type { Query, QueryClient } from '@tanstack/react-query'
import { QUERY_LOG } from './cache'
import { allListsOf, isBeingRead, noteStoredPages, pagesOf, storedPagesOf } from './lists'
import type { RowPage, SourceOf } from './source'
import { storingHost } from './storing-host'

/** On a slow line, nobody should wait for what is only read for later. */
const MOST_PAGES = 5

type ReadPage = (context: { readonly pageParam: unknown }) => Promise<RowPage<unknown>>

/** Reads the pages that were edited, and those after them that begin at another row now. False: there are more. */
async function readEditedPages(client: QueryClient, list: Query): Promise<boolean> {
  const { pages = [], pageParams = [] } = pagesOf(list) ?? {}
  const stored = storedPagesOf(client, list) ?? pages
  const readPage = list.options.queryFn as ReadPage
  let cursor = pageParams[0]
  let reads = 0
  for (const [index, page] of pages.entries()) {
    const isStored = page === stored[index] && cursor === pageParams[index]
    if (!isStored && ++reads > MOST_PAGES) return false
    cursor = isStored ? page.cursor : (await readPage({ pageParam: cursor })).cursor
    if (cursor === null) break
  }
  return true
}

async function readEditedLists<Row>(client: QueryClient, source: SourceOf<Row>, isOnline: () => boolean) {
  let isAllStored = true
  // What is being read anyway is stored with that.
  for (const list of allListsOf(client, source).filter((list) => !isBeingRead(list))) {
    const pages = pagesOf(list)?.pages ?? []
    try {
      const isStored = (await readEditedPages(client, list)) && isOnline()
      if (isStored) noteStoredPages(client, list, pages)
      else isAllStored = false
    } catch (failure) {
      console.info(`${QUERY_LOG} a changed list could not be read for later`, failure)
      isAllStored = false
    }
  }
  return isAllStored
}

/** To be called when the store has saved a change to rows of this source, or told of one that was made elsewhere. */
export function storeEditedLists<Row>(client: QueryClient, source: SourceOf<Row>, whose: 'own' | 'elsewhere'): void {
  const readAgain = (isOnline: () => boolean) => readEditedLists(client, source, isOnline)
  storingHost()?.listsEdited(JSON.stringify(source.key), readAgain, whose)
}

/** The same after a row was archived or restored, which the lists don't show by another row in its place. */
export function storeWholeLists<Row>(client: QueryClient, source: SourceOf<Row>): void {
  for (const list of allListsOf(client, source)) noteStoredPages(client, list, [])
  storeEditedLists(client, source, 'own')
}
