import type { QueryClient } from '@tanstack/react-query'
import { getOrMake } from '../../remember'
import { stateOf } from '../cache'
import { heldRow, rowEntryOf } from '../lists'
import { putRows } from '../moves'
import { resultOf } from '../refusals'
import { rereadRows } from '../rereads'
import type { LiveSource, SourceOf, SourceResult, Values } from '../source'
import { lacks, onceCreated, pauseReads, setEntryBack } from './around'

export interface UpdateOptions {
  /** The version that the patch was made on. Without it, the cached version counts, or that of the edit before. */
  readonly baseVersion?: number | null
}

/** The edits of one row that are still on their way. */
interface Edits<Row> {
  /** The row and its entry without them. */
  row: Row | null
  entry: Row | null | undefined
  version: number | undefined
  readonly patches: Set<{ readonly patch: Values }>
  earlierEdits: Promise<unknown> | undefined
}

const editsUnderWay = <Row>(client: QueryClient) => stateOf(client, 'edits', () => new Map<string, Edits<Row>>())

const patched = <Row>(source: SourceOf<Row>, row: Row, patch: Values): Row =>
  source.drawPatch ? source.drawPatch(row, patch) : { ...row, ...patch }

/** Shows the row with every patch that is still on its way, so that one response does not take back the next edit. */
function draw<Row>(client: QueryClient, source: SourceOf<Row>, { row, patches }: Edits<Row>): void {
  if (!row) return
  const shown = [...patches].reduce<Row>((before, { patch }) => patched(source, before, patch), row)
  putRows(client, source, [shown], { forced: true })
}

export async function updateRow<Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
  id: string,
  patch: Values,
  { baseVersion }: UpdateOptions = {},
): Promise<SourceResult<Row, Refusal>> {
  const ask = (version?: number) =>
    resultOf(source.refusals, () => source.update?.(id, patch, version) ?? lacks('update'))
  if (!source.update) return ask()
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
    row: held,
    entry,
    version,
    patches: new Set(),
    earlierEdits: undefined,
  }))
  const own = { patch }
  const resumeReads = pauseReads(client, source.key)
  edits.patches.add(own)
  draw(client, source, edits)

  function settle(result: SourceResult<Row, Refusal>) {
    edits.patches.delete(own)
    if (edits.patches.size === 0) underWay.delete(key)
    if (result.ok) {
      Object.assign(edits, {
        row: result.data,
        entry: result.data,
        version: source.version(result.data) ?? edits.version,
      })
      putRows(client, source, [result.data], { forced: true, fromStore: true })
    }
    draw(client, source, edits)
    if (!result.ok && edits.patches.size === 0) setEntryBack(client, source, id, edits.entry)
    if (!result.ok) void rereadRows(client, source, [id])
    resumeReads()
    return result
  }

  // After a refused edit the version stays the one that the person saw, so a conflict is never written over.
  const before = edits.earlierEdits
  const sent = before && baseVersion == null ? before.then(() => ask(edits.version)) : ask(version)
  const saved = sent.then(settle)
  edits.earlierEdits = Promise.allSettled([before, saved])
  return saved
}
