// What can still follow an import: its other rows, or those that were refused.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type RecordsClient, type RecordsError, type RecordsResult, success } from '@quendal/records'
import type { ImportCounts } from '@quendal/records/client/writes/imports'
import { forgetStoppedImport, type ImportFacts, type KeptImport, keepImport, keptImport } from './kept-imports'
import { writtenPlaces } from './row-arrangement'

/** How far back a stopped import is looked for. */
const RECENT_IMPORTS = 50

export interface StoppedImport extends KeptImport {
  /** How many of its rows the store has, also when the answer that said so was lost. */
  readonly counts: ImportCounts
}

export const NO_ROWS: ImportCounts = { rows_seen: 0, rows_written: 0, rows_duplicate: 0, rows_refused: 0 }

const NAMES = ['rows_seen', 'rows_written', 'rows_duplicate', 'rows_refused'] as const

export const sumOf = (one: ImportCounts, other: ImportCounts): ImportCounts =>
  Object.fromEntries(
    NAMES.map((name) => [name, one[name] + (isFiniteNumber(other[name]) ? other[name] : 0)]),
  ) as ImportCounts

/** The import of these rows that broke off and can go on; nothing when there is none. */
export async function stoppedImport(
  client: RecordsClient,
  facts: ImportFacts,
): Promise<RecordsResult<StoppedImport | undefined>> {
  const kept = keptImport(facts)
  const { importId, before = NO_ROWS } = kept ?? {}
  if (!kept) return success(undefined)
  if (!importId) return success({ ...kept, counts: before })
  const recent = await client.imports({ table_id: facts.tableId, limit: RECENT_IMPORTS })
  if (!recent.ok) return recent
  const stored = recent.data.find(({ import_id }) => import_id === importId)
  if (stored?.finished_at) return ended(client, kept, importId, sumOf(before, stored))
  if (stored) return success({ ...kept, counts: sumOf(before, stored) })
  forgetStoppedImport(importId)
  return success(undefined)
}

export const isLost = ({ code }: RecordsError) => ['unreachable', 'timed_out', 'internal'].includes(code)

/** The places of all refused rows, also of those whose answer was lost. */
async function refusedRows(
  client: RecordsClient,
  importId: string,
  behind: number,
  known: readonly number[],
  count: number,
): Promise<RecordsResult<readonly number[]>> {
  if (known.length >= count) return success(known)
  const report = await client.importReport({ import_id: importId, state: 'refused', limit: count })
  // Whoever may not read the report can still send those that are known.
  if (!report.ok) return isLost(report.error) ? report : success(known)
  const reported = report.data.rows.map(({ row }) => behind + row - 1)
  return success([...new Set([...known, ...reported])].sort((one, other) => one - other))
}

/** What can follow an import that has ended: its other rows, or else those that were refused. */
function followUp(
  { importId: _, isClosing: __, ...kept }: KeptImport,
  counts: ImportCounts,
  refused: readonly number[],
): (KeptImport & { readonly before: ImportCounts }) | undefined {
  const rest = { ...kept, at: Date.now(), left: true }
  if (counts.rows_seen < kept.total) return { ...rest, before: counts, refused }
  if (refused.length === 0) return undefined
  const places = writtenPlaces(kept.arrangement, kept.total)
  const again = refused.flatMap((row) => places[row] ?? [])
  return { ...rest, before: NO_ROWS, refused: [], total: again.length, arrangement: { ...kept.arrangement, again } }
}

/** Keeps what can follow an import in its place. The counts are all that it has come to. */
export async function ended(
  client: RecordsClient,
  kept: KeptImport,
  importId: string,
  counts: ImportCounts,
): Promise<RecordsResult<StoppedImport | undefined>> {
  const { before = NO_ROWS, refused = [] } = kept
  const all = await refusedRows(client, importId, before.rows_seen, refused, counts.rows_refused)
  if (!all.ok) return all
  forgetStoppedImport(importId)
  const next = followUp(kept, counts, all.data)
  if (next) keepImport(next)
  return success(next && { ...next, counts: next.before })
}

/** The refused rows of an import that has ended, which nobody has begun to send again. */
export function refusedBefore(facts: ImportFacts): StoppedImport | undefined {
  const kept = keptImport(facts)
  return kept?.before && !kept.importId && kept.arrangement.again ? { ...kept, counts: kept.before } : undefined
}
