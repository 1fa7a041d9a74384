// Where a host stores what the page reads, a change that is only written into the lists of the cache would be missing.
import type { Query, QueryClient } from '@tanstack/react-query'
import { QUERY_LOG } from './cache'
import { allListsOf, isBeingRead, pagesAsRead, pagesOf } from './lists'
import type { RowPage, SourceOf } from './source'
import { storingHost } from './storing-host'

/** Of a longer list, the rest stays as it was stored, and may be out of reach without a network. */
const MOST_PAGES = 10

type ReadPage = (context: { readonly pageParam: unknown }) => Promise<RowPage<unknown>>

/** Reads the pages that were edited, and those after them that begin at another row now. */
async function readEditedPages(client: QueryClient, list: Query): Promise<void> {
  const { pages = [], pageParams = [] } = pagesOf(list) ?? {}
  const asRead = list.state.isInvalidated ? [] : (pagesAsRead(client, list) ?? pages)
  const readPage = list.options.queryFn as ReadPage | undefined
  let cursor = pageParams[0]
  let reads = 0
  for (const [index, page] of pages.entries()) {
    const isStored = page === asRead[index] && cursor === pageParams[index]
    if (!readPage || (!isStored && ++reads > MOST_PAGES)) return
    cursor = isStored ? page.cursor : (await readPage({ pageParam: cursor })).cursor
    if (cursor === null) return
  }
}

async function readEditedLists<Row>(client: QueryClient, source: SourceOf<Row>): Promise<void> {
  // What is being read anyway is stored with that.
  for (const list of allListsOf(client, source).filter((list) => !isBeingRead(list))) {
    try {
      await readEditedPages(client, list)
    } catch (failure) {
      console.info(`${QUERY_LOG} a changed list could not be read for later`, failure)
    }
  }
}

/** To be called when the store has saved a change to rows of this source, or told of one that was made elsewhere. */
export function storeEditedLists<Row>(client: QueryClient, source: SourceOf<Row>, whose: 'own' | 'elsewhere'): void {
  storingHost()?.listsEdited(JSON.stringify(source.key), () => readEditedLists(client, source), whose)
}
