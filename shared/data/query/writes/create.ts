/*
 * Creates a row and shows a draft of it in the live lists until the store answers. The draft is
 * drawn once running reads are paused, and they resume only after each list has been settled. A
 * success puts the created row in the draft's place, and a refusal removes the draft. The creation
 * is noted under the draft's id, so that later writes to that id can wait for it.
 */
import type { Query, QueryClient } from '@tanstack/react-query'
import { noteFirstId } from '../first-ids'
import { rowKeys } from '../keys'
import { editList, isBeingRead, liveListsOf, placementOf } from '../lists'
import { putRows } from '../moves'
import { mapRows, rowsOf, withoutRows, withRowsAt } from '../pages'
import { resultOf } from '../refusals'
import { rereadList } from '../reread-list'
import type { LiveSource, RowPages, SourceOf, Values } from '../source'
import { noteCreation, pauseReads, rejectMissingWrite } from './around'

let drafts = 0

function draftOf<Row>(source: SourceOf<Row>, values: Values): Row {
  // The counter keeps two drafts of the same millisecond apart.
  const id = `pending-${Date.now().toString(36)}-${++drafts}`
  return source.draft ? source.draft(values, id) : ({ ...values, id, _pending: true } as Row)
}

function placeDraft<Row>(client: QueryClient, source: SourceOf<Row>, list: Query, draft: Row): void {
  const place = placementOf(source, draft, list)
  // A draft whose place is unknown, or that does not belong in the list, is not drawn there.
  if (place === 'top' || place === 'end') editList<Row>(client, list, (pages) => withRowsAt(pages, place, [draft]))
}

/** The draft leaves, or gives its place to the row that was created. */
function settleDraft<Row>(client: QueryClient, source: SourceOf<Row>, list: Query, draft: Row, created?: Row): void {
  const place = created ? placementOf(source, created, list) : null
  const isDraft = (row: Row) => source.id(row) === source.id(draft)

  editList(client, list, (pages: RowPages<Row>) => {
    const rows = rowsOf(pages)
    // A live notice may have brought the row before the store's response.
    const isMissing = created && !rows.some((row) => source.id(row) === source.id(created))
    // If a notice brought x first, the list reads x, x*, b, and only the draft x* goes. A refused
    // creation ends here too, as `isMissing` is then undefined.
    if (!isMissing || (place !== 'top' && place !== 'end')) return withoutRows(pages, isDraft)
    // A draft that is still there is replaced where it stands; if it has gone meanwhile, the row
    // is inserted at its place.
    return rows.some(isDraft)
      ? mapRows(pages, (row) => (isDraft(row) ? created : row))
      : withRowsAt(pages, place, [created])
  })
  // A read in flight may have been sent before the row was there.
  if (place === 'unknown' || (place && isBeingRead(list))) rereadList(client, list)
}

export async function createRow<Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  values: Values,
  options?: Values,
) {
  const ask = () => resultOf(source.refusals, () => source.create?.(values, options) ?? rejectMissingWrite('create'))
  if (!source.create) return ask()

  const draft = draftOf(source, values)
  const resumeReads = pauseReads(client, rowKeys.rowsPrefix(source))
  for (const list of liveListsOf(client, source)) placeDraft(client, source, list, draft)

  const creation = ask().then((result) => {
    const created = result.ok ? result.data : undefined
    if (created) noteFirstId(source.id(created), source.id(draft))
    // The lists are looked up anew, as they may have changed during the request.
    for (const list of liveListsOf(client, source)) settleDraft(client, source, list, draft, created)
    if (created) putRows(client, source, [created], { fromStore: true })
    resumeReads()
    return result
  })
  noteCreation(client, source.id(draft), creation)
  return creation
}
