// What a batch of live notices does to the cache: first a verdict on each id, then one move of each kind.
import type { QueryClient } from '@tanstack/react-query'
import { lazyModule } from '../lazy'
import type { Batch, Noticed } from './batch'
import { rowKeys } from './keys'
import { heldRows, invalidateArchiveLists, liveListsOf } from './lists'
import { insertUnseenRows, rereadEverything, rereadRows, showStoredRows, trustsLiveRows } from './rereads'
import { isNewer, type SourceOf } from './source'

const heldRowFill = lazyModule(() => import('./held-row-fill'))
type Fill = typeof heldRowFill.loaded

type Verdict<Row> = 'reread' | 'known' | 'evict' | { readonly put: Row }

/**
 * A failed load ends in undefined instead of an error, so the batch still settles: a notice that
 * needed the fill is then judged 'reread'.
 */
async function loadFill(): Promise<Fill> {
  try {
    return await heldRowFill.load()
  } catch (failure) {
    console.error('@quendal/data: the held-row fill did not load; these notices are read', failure)
    return undefined
  }
}

/**
 * The carried row is used only if its version can be weighed against the held one. With nothing
 * held, the source must accept unheld rows. A row whose own id differs from the notice's is read
 * again.
 */
function verdictOn<Row>(source: SourceOf<Row>, id: string, live: Row, held: Row | null): Verdict<Row> {
  const hasVersion = (row: Row) => typeof source.version(row) === 'number'
  const isComparable = hasVersion(live) && (held ? hasVersion(held) : source.acceptsUnheldLiveRows)
  if (!isComparable || source.id(live) !== id) return 'reread'
  // With version 5 held, a carried 4 is 'known', but another 5 is put, since only a strictly newer
  // held row wins.
  if (held && isNewer(source, held, live)) return 'known'
  return source.liveEvicts?.(live) ? 'evict' : { put: live }
}

function settleLiveIds<Row>(client: QueryClient, source: SourceOf<Row>, ids: Batch['ids'], fill: Fill) {
  const held = heldRows(client, source)

  function judge(id: string, { carried, change }: Noticed): Verdict<Row> {
    if (!carried) return 'reread'
    const whole = source.liveRow ? source.liveRow(carried) : (carried as Row)
    // The fill gets its chance only when `liveRow` returned null; without a `liveRow`, the carried
    // values are taken as the row.
    const live = whole ?? fill?.filledFromHeld(client, source, id, carried, change)
    if (live) return verdictOn(source, id, live, held(id))
    return fill?.droppedAsHeld(client, source, id, carried) ? 'known' : 'reread'
  }

  const settled = { reread: [] as string[], known: [] as string[], evict: [] as string[], put: [] as Row[] }
  for (const [id, noticed] of ids) {
    const verdict = judge(id, noticed)
    // The string verdicts double as the keys of `settled`, so a new one needs a list there.
    if (typeof verdict === 'string') settled[verdict].push(id)
    else settled.put.push(verdict.put)
  }
  return settled
}

export async function settleBatch<Row>(client: QueryClient, source: SourceOf<Row>, batch: Batch): Promise<void> {
  if (batch.isUnknown) {
    rereadEverything(client, source)
    return invalidateArchiveLists(client, source)
  }
  // The await comes before the held rows are looked up. From there to the patching nothing yields,
  // so the verdicts still fit the cache.
  const wantsFill = source.fillsAbsentFromHeld && [...batch.ids.values()].some(({ carried }) => carried)
  const { reread, evict, put } = settleLiveIds(client, source, batch.ids, wantsFill ? await loadFill() : undefined)

  const unseen = showStoredRows(client, source, put, evict)
  for (const row of put) source.livePatched?.(row)
  if (reread.length > 0 || evict.length > 0) invalidateArchiveLists(client, source)

  const hasLists = liveListsOf(client, source).length > 0
  // Without a live list, an id is read only if it has a cache entry of its own.
  const shown = reread.filter((id) => hasLists || client.getQueryState(rowKeys.row(source, id)))
  async function insertUnseen() {
    if (unseen.length === 0) return
    // The source is asked for its trust only if it does not accept unheld rows anyway, and the
    // rereads don't wait for the answer.
    insertUnseenRows(client, source, unseen, source.acceptsUnheldLiveRows || (await trustsLiveRows(source)))
  }
  await Promise.all([rereadRows(client, source, shown), insertUnseen()])
}
