/*
 * Archives and restores a row, in the store and in the cache. Archiving takes the row out of the
 * lists before the store answers and puts the old pages back on a refusal. Restoring waits for the
 * answer and then has the lists read again, since the row's place is not known here.
 */
import type { QueryClient } from '@tanstack/react-query'
import { rowKeys } from '../keys'
import { editList, invalidateArchiveLists, liveListsOf, pagesOf, rowEntryOf } from '../lists'
import { removeRows } from '../moves'
import { forgetGoneRows } from '../recent-rows'
import { resultOf } from '../refusals'
import type { LiveSource, SourceResult } from '../source'
import { onceCreated, pauseReads, rejectMissingWrite, setEntryBack } from './around'

export async function archiveRow<Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  id: string,
): Promise<SourceResult<unknown, Refusal>> {
  const ask = () => resultOf(source.refusals, () => source.archive?.(id) ?? rejectMissingWrite('archive'))
  if (!source.archive) return ask()
  // For a draft's id this calls `archiveRow` again with the real id once the row exists; if the
  // creation was refused, that refusal is the result.
  const added = onceCreated(client, source, id, (id) => archiveRow(client, source, id))
  if (added) {
    removeRows(client, source, [id])
    return added
  }

  const everyList = rowKeys.rowsPrefix(source)
  const resumeReads = pauseReads(client, everyList)
  // Reads are paused first, so that none brings the row back, and the pages are kept before the
  // removal changes them.
  const aside = liveListsOf(client, source).map((list) => ({ list, pages: pagesOf<Row>(list) }))
  const entry = rowEntryOf(client, source, id)
  removeRows(client, source, [id])

  const result = await ask()
  if (result.ok) {
    removeRows(client, source, [id], { fromStore: true })
    resumeReads()
    invalidateArchiveLists(client, source)
  } else {
    // A list that had no pages then keeps what it has now.
    for (const { list, pages } of aside) editList<Row>(client, list, (now) => pages ?? now)
    setEntryBack(client, source, id, entry)
    void client.invalidateQueries({ queryKey: everyList })
  }
  return result
}

export async function restoreRow<Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  id: string,
) {
  const result = await resultOf(source.refusals, () => source.restore?.(id) ?? rejectMissingWrite('restore'))
  if (result.ok) {
    // First, or the note would take the row out of the lists that are read now.
    forgetGoneRows(client, source, id)
    void client.invalidateQueries({ queryKey: rowKeys.rowsPrefix(source) })
    void client.invalidateQueries({ queryKey: rowKeys.row(source, id) })
  }
  return result
}
