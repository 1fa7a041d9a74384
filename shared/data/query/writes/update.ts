/*
 * Draws a patch over a row at once and sends it to the source, then lets the answer confirm or
 * undo it. Edits of one row share a record, held per client by source key and id, with the row
 * beneath and the patches still unanswered. Each edit adds its patch, waits its turn unless it
 * names a base version, and takes its patch out when answered.
 */
import type { QueryClient } from '@tanstack/react-query'
import { getOrMake } from '../../remember'
import { heldRow, rowEntryOf } from '../lists'
import { putRows } from '../moves'
import { resultOf } from '../refusals'
import { rereadRows } from '../rereads'
import type { LiveSource, SourceResult, Values } from '../source'
import { onceCreated, pauseReads, rejectMissingWrite, setEntryBack } from './around'
import { drawEdits, type Edits, editsUnderWay, patched } from './edits'

export interface UpdateOptions {
  /** The version that the patch was made on. Without it, the cached version counts, or that of the edit before. */
  readonly baseVersion?: number | null
}

export async function updateRow<Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  id: string,
  patch: Values,
  { baseVersion }: UpdateOptions = {},
): Promise<SourceResult<Row, Refusal>> {
  const ask = (version?: number) =>
    resultOf(source.refusals, () => source.update?.(id, patch, version) ?? rejectMissingWrite('update'))
  if (!source.update) return ask()
  // The base version is not handed on: the repeated call gets the created row's id and finds a
  // version by itself.
  const added = onceCreated(client, source, id, (id) => updateRow(client, source, id, patch))
  if (added) {
    const draft = heldRow(client, source, id)
    if (draft) putRows(client, source, [patched(source, draft, patch)], { forced: true })
    return added
  }

  const underWay = editsUnderWay<Row>(client)
  const key = JSON.stringify([source.key, id])
  const held = heldRow(client, source, id)
  const version = baseVersion ?? underWay.get(key)?.version ?? (held && source.version(held)) ?? undefined
  if (source.requiresVersion && typeof version !== 'number')
    return { ok: false, error: source.refusals.unknownVersion() }

  const entry = rowEntryOf(client, source, id)
  const edits = getOrMake<string, Edits<Row>>(underWay, key, () => ({
    source,
    id,
    row: held,
    entry,
    version,
    patches: new Set(),
    earlierEdits: undefined,
  }))
  // Wrapped in an object of its own, so that one patch passed twice makes two entries and settling
  // one leaves the other.
  const own = { patch }
  const resumeReads = pauseReads(client, source.key)
  edits.patches.add(own)
  drawEdits(client, edits)

  function settle(result: SourceResult<Row, Refusal>) {
    edits.patches.delete(own)
    if (edits.patches.size === 0) underWay.delete(key)
    if (result.ok) {
      // The saved row becomes the ground for the patches that still wait, and its version the one
      // they are sent on.
      Object.assign(edits, {
        row: result.data,
        entry: result.data,
        version: source.version(result.data) ?? edits.version,
      })
      putRows(client, source, [result.data], { forced: true, fromStore: true })
    }
    drawEdits(client, edits)
    if (!result.ok && edits.patches.size === 0) setEntryBack(client, source, id, edits.entry)
    if (!result.ok) void rereadRows(client, source, [id])
    resumeReads()
    return result
  }

  // After a refused edit the version stays the one that the person saw, so a conflict is never written over.
  const before = edits.earlierEdits
  // The version is read once the earlier edits are done, not now: after a first edit sent on 1 and
  // saved as 2, this one goes out on 2.
  const sent = before && baseVersion == null ? before.then(() => ask(edits.version)) : ask(version)
  const saved = sent.then(settle)
  edits.earlierEdits = Promise.allSettled([before, saved])
  return saved
}
