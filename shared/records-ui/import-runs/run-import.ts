import { ownValue } from '@quendal/kit/own-key'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type RecordsClient, type RecordsError, type RecordsResult, success } from '@quendal/records'
import type {
  ImportBeginning,
  ImportCounts,
  ImportMapping,
  ImportOutcome,
} from '@quendal/records/client/writes/imports'
import { ownRefusal } from '../refusals'
import {
  beatNotKept,
  forgetStoppedImport,
  type ImportFacts,
  type KeptImport,
  keepImport,
  keptImport,
  type RowArrangement,
  startImportBeat,
} from './kept-imports'

const ROWS_PER_CALL = 250
/** How far back a stopped import is looked for. */
const RECENT_IMPORTS = 50

export interface StoppedImport extends KeptImport {
  /** How many of its rows the store has, also when the answer that said so was lost. */
  readonly counts: ImportCounts
}

const countsOf = ({ rows_seen, rows_written, rows_duplicate, rows_refused }: ImportCounts): ImportCounts => ({
  rows_seen,
  rows_written,
  rows_duplicate,
  rows_refused,
})

const NO_ROWS: ImportCounts = { rows_seen: 0, rows_written: 0, rows_duplicate: 0, rows_refused: 0 }

const NAMES = ['rows_seen', 'rows_written', 'rows_duplicate', 'rows_refused'] as const

const sumOf = (one: ImportCounts, other: ImportCounts): ImportCounts =>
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
  if (stored && !stored.finished_at) return success({ ...kept, counts: sumOf(before, stored) })
  forgetStoppedImport(importId)
  return success(undefined)
}

/** The store's sentence with the counts in their places. */
export function countedMessage(message: string, counts: ImportCounts): string {
  return message.replace(/\{(\w+)\}/g, (place, name: string) => {
    const count = ownValue({ ...counts }, name === 'refused' ? 'rows_refused' : `rows_${name}`)
    return count === undefined ? place : String(count)
  })
}

export interface ImportRun {
  readonly facts: ImportFacts
  readonly beginning: Omit<ImportBeginning, 'table_id' | 'file_hash'>
  readonly arrangement: RowArrangement
  /** Only the rows that are written, in their order. */
  readonly rows: readonly Readonly<Record<string, string>>[]
  readonly mapping: ImportMapping
  readonly unmapped: 'propose' | 'create' | 'ignore'
  /** Asked between two batches. */
  isStopped?(): boolean
  /** Told after each batch with all that the import has come to. */
  onProgress?(counts: ImportCounts, outcomes: readonly ImportOutcome[]): void
  /** The browser refuses to keep how far the import is. */
  onNotKept?(): void
}

export type ImportEnd =
  /** The same rows are in the table already. Nothing was sent. */
  | { readonly at: 'already'; readonly message: string }
  | { readonly at: 'not-begun' | 'unfinished'; readonly error: RecordsError }
  /** A batch failed. The next run goes on behind the rows that the store has. */
  | { readonly at: 'broke-off'; readonly error: RecordsError; readonly counts: ImportCounts }
  | { readonly at: 'stopped'; readonly counts: ImportCounts }
  | {
      readonly at: 'finished'
      readonly sentence: string
      readonly counts: ImportCounts
      readonly proposals: readonly Readonly<Record<string, unknown>>[]
    }

interface Begun {
  readonly importId: string
  /** With those of the stopped imports before it. */
  readonly counts: ImportCounts
  readonly before?: ImportCounts
  readonly rowsPerCall?: number
}

const OTHER_ROWS = ownRefusal(
  'invalid_argument',
  'An import of these rows has begun in another way.',
  'Close this and open it again, so that it can go on.',
)

async function begin(
  client: RecordsClient,
  { facts, beginning, rows }: ImportRun,
): Promise<Begun | { end: ImportEnd }> {
  const stopped = await stoppedImport(client, facts)
  if (!stopped.ok) return { end: { at: 'not-begun', error: stopped.error } }
  // It goes on by the number of its rows, so they have to be the same ones.
  if (stopped.data && stopped.data.total !== rows.length) return { end: { at: 'not-begun', error: OTHER_ROWS } }
  const { importId, counts = NO_ROWS, before, rowsPerCall } = stopped.data ?? {}
  if (importId) return { importId, counts, ...(before && { before }), ...(rowsPerCall && { rowsPerCall }) }
  const begun = await client.importBegin({
    ...beginning,
    table_id: facts.tableId,
    file_hash: facts.digest,
    // The store knows the rows from the import that was stopped.
    ...(before && { force: true }),
  })
  if (!begun.ok) return { end: { at: 'not-begun', error: begun.error } }
  const { import_id, already, message, rows_per_call } = begun.data
  if (already) return { end: { at: 'already', message } }
  return {
    importId: import_id,
    counts,
    ...(before && { before }),
    ...(rows_per_call && { rowsPerCall: rows_per_call }),
  }
}

/** A lost answer makes other writes doubtful. An import asks the store how far it is, so it can simply go on. */
const withSafeAdvice = (error: RecordsError): RecordsError =>
  ['unreachable', 'timed_out', 'internal'].includes(error.code)
    ? { ...error, hint: 'Go on when you are ready. No row comes twice.' }
    : error

/** Writes rows into a table, in batches. An import of the same rows that broke off goes on where it stopped. */
export async function runImport(client: RecordsClient, run: ImportRun): Promise<ImportEnd> {
  const begun = await begin(client, run)
  if ('end' in begun) return begun.end
  const { rows, mapping, unmapped, facts, arrangement } = run
  const { importId, rowsPerCall, before } = begun
  let { counts } = begun
  let size = rowsPerCall ?? ROWS_PER_CALL
  let isFinished = false
  let isStopped = false

  const kept = {
    ...facts,
    total: rows.length,
    arrangement,
    ...(before && { before }),
    ...(rowsPerCall && { rowsPerCall }),
  }
  const beat = startImportBeat({ ...kept, importId })
  if (beatNotKept(importId)) run.onNotKept?.()
  try {
    let next = counts.rows_seen
    while (next < rows.length && !isStopped) {
      const batch = rows.slice(next, next + size)
      const sent = await client.importRows({ import_id: importId, rows: batch, mapping })
      if (!sent.ok) return { at: 'broke-off', error: withSafeAdvice(sent.error), counts }
      counts = sumOf(counts, sent.data)
      next += batch.length
      size = sent.data.rows_per_call || size
      run.onProgress?.(counts, sent.data.outcomes)
      if (!beat.beat()) run.onNotKept?.()
      isStopped = next < rows.length && run.isStopped?.() === true
    }
    const finished = await client.importFinish({ import_id: importId, unmapped })
    if (!finished.ok) return { at: 'unfinished', error: withSafeAdvice(finished.error) }
    isFinished = true
    const { message, proposals } = finished.data
    return isStopped
      ? { at: 'stopped', counts }
      : { at: 'finished', sentence: countedMessage(message, finished.data), counts: countsOf(finished.data), proposals }
  } finally {
    beat.end()
    if (isFinished) forgetStoppedImport(importId)
    if (isFinished && isStopped) keepImport({ ...kept, before: counts, at: Date.now(), left: true })
  }
}
