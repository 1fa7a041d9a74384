/*
 * Gathers asks for relation words so that many callers cause few reads. The first ask for a field
 * opens a batch and starts its wait; later asks add their ids to the same set until the wait ends.
 * The batch is then closed and read once, and each caller cuts its own ids out of the shared
 * result.
 */
import { errorOfThrown, failure } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'
import { nap } from '@quendal/kit/nap'

export interface RelationWordsAsk {
  readonly field_id: string
  readonly record_ids: readonly string[]
}

export interface RelationIcon {
  readonly icon: unknown
  readonly tableIcon: unknown
}

/** `data` and `icons` are by record id. A record that the person may not see has no words. */
export type RelationWordsResult = RecordsResult<
  Readonly<Record<string, string>>,
  { readonly archived?: readonly string[]; readonly icons?: Readonly<Record<string, RelationIcon>> }
>

export type RelationWordsReader = (ask: RelationWordsAsk) => Promise<RelationWordsResult>

/**
 * A failure goes unchanged to each caller of the batch.
 */
function shareOf(result: RelationWordsResult, ids: readonly string[]): RelationWordsResult {
  if (!result.ok) return result
  // An id without an entry is left out, not set to undefined. The own-property check keeps an id
  // such as "constructor" from matching an inherited member.
  const own = <Value>(byId: Readonly<Record<string, Value>>) =>
    Object.fromEntries(ids.filter((id) => Object.hasOwn(byId, id)).map((id) => [id, byId[id] as Value]))
  const { data, archived, icons } = result
  return {
    ok: true,
    data: own(data),
    ...(archived && { archived: archived.filter((id) => ids.includes(id)) }),
    ...(icons && { icons: own(icons) }),
  }
}

/** The reader gathers the calls for one field for a moment, reads once, and gives each caller its own share. */
export function batchedRelationWords(read: RelationWordsReader, waitMs = 20): RelationWordsReader {
  // By field id. An entry lives from the first ask until its wait is over.
  const open = new Map<string, { readonly ids: Set<string>; readonly result: Promise<RelationWordsResult> }>()

  async function readLater(first: RelationWordsAsk, ids: Set<string>): Promise<RelationWordsResult> {
    await nap(waitMs)
    // The batch must close before its ids are copied for the read. An id added after that would
    // never be asked for, and its caller would get no words.
    open.delete(first.field_id)
    try {
      return await read({ ...first, record_ids: [...ids] })
    } catch (thrown) {
      return failure({ detail: thrown, ...errorOfThrown(thrown, 'relationWordsMany') })
    }
  }

  return async (ask) => {
    // Nothing to gather, so the ask goes straight on without a wait.
    if (ask.record_ids.length === 0) return read(ask)
    const ids = open.get(ask.field_id)?.ids ?? new Set<string>()
    const result = open.get(ask.field_id)?.result ?? readLater(ask, ids)
    open.set(ask.field_id, { ids, result })
    // This is the very set that readLater holds, and no await stands before this line, so the ids
    // arrive while the batch is still open.
    for (const id of ask.record_ids) ids.add(id)
    return shareOf(await result, ask.record_ids)
  }
}
