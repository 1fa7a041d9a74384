// What the writes have in common.
import type { QueryClient, QueryKey } from '@tanstack/react-query'
import { remember } from '../../remember'
import { stateOf } from '../cache'
import { rowKeys } from '../keys'
import { isBeingRead } from '../lists'
import { rereadList } from '../reread-list'
import type { LiveSource, SourceOf, SourceResult } from '../source'

export const rejectMissingWrite = (write: string) => Promise.reject(new Error(`This source does not ${write}.`))

/**
 * Cancels the reads that would draw over a draft or a patch. Returns the function that starts them again after the
 * write: nobody else would, and a list that was being read for the first time would stay empty.
 */
export function pauseReads(client: QueryClient, queryKey: QueryKey): () => void {
  const out = client.getQueryCache().findAll({ queryKey }).filter(isBeingRead)
  // A reader that was cut off from its next page asks again by itself.
  const cutOff = out.filter(({ state }) => !state.fetchMeta?.fetchMore)
  // The cancelling takes hold at once; its promise only waits for the callers to hear of it.
  void client.cancelQueries({ queryKey })
  return () => {
    for (const query of cutOff) rereadList(client, query)
  }
}

type Creation<Row, Refusal> = Promise<SourceResult<Row, Refusal>>

/** By the ids of their drafts. A view may go on to know its row by that id after the row is there. */
const creationsOf = <Row, Refusal>(client: QueryClient) =>
  stateOf(client, 'creations', () => new Map<string, Creation<Row, Refusal>>())

export const noteCreation = <Row, Refusal>(client: QueryClient, draftId: string, creation: Creation<Row, Refusal>) =>
  remember(creationsOf<Row, Refusal>(client), draftId, creation)

/**
 * Lets a write wait until its row, which is still being added, is there. `write` gets the row's id. Returns nothing for
 * a row that did not begin as a draft.
 */
export function onceCreated<Row, Refusal, Data>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  id: string,
  write: (id: string) => Promise<SourceResult<Data, Refusal>>,
): Promise<SourceResult<Data, Refusal>> | undefined {
  return creationsOf<Row, Refusal>(client)
    .get(id)
    ?.then((created) => {
      // What was drawn meanwhile went into the draft's own entry too.
      client.removeQueries({ queryKey: rowKeys.row(source, id), exact: true })
      return created.ok ? write(source.id(created.data)) : created
    })
}

/** Sets a row's own cache entry back to what it was before. Undefined means that it had not been read. */
export function setEntryBack<Row>(client: QueryClient, source: SourceOf<Row>, id: string, entry: unknown): void {
  const queryKey = rowKeys.row(source, id)
  if (entry === undefined) void client.resetQueries({ queryKey, exact: true })
  else client.setQueryData(queryKey, entry)
}
