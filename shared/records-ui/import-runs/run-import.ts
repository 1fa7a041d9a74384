import type { Stored } from '@quendal/data/stored-values'
import { formatCount } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { type RecordsClient, type RecordsError, type RecordsResult, success } from '@quendal/records'
import type {
  ImportBeginning,
  ImportCounts,
  ImportMapping,
  ImportOutcome,
} from '@quendal/records/client/writes/imports'
import { ownRefusal } from '../refusals'
import { answerOrStop, NO_ANSWER, type Patience } from './answer-or-stop'
import { beatNotKept, type ImportFacts, keyOf, startImportBeat } from './kept-imports'
import { oneAtATime } from './one-at-a-time'
import { type RowArrangement, writtenPlaces } from './row-arrangement'
import { ended, isLost, NO_ROWS, refusedBefore, type StoppedImport, stoppedImport, sumOf } from './stopped-import'

const ROWS_PER_CALL = 250

const countsOf = ({ rows_seen, rows_written, rows_duplicate, rows_refused }: ImportCounts): ImportCounts => ({
  rows_seen,
  rows_written,
  rows_duplicate,
  rows_refused,
})

/** Sends the refused rows of this import again, and no others; nothing when none was refused. */
export function runOfRefused(run: ImportRun): ImportRun | undefined {
  const { arrangement } = refusedBefore(run.facts) ?? {}
  if (!arrangement) return undefined
  const again = new Set(arrangement.again)
  const places = writtenPlaces(run.arrangement, run.rows.length)
  return {
    ...run,
    beginning: { ...run.beginning, force: false },
    arrangement,
    rows: run.rows.filter((_, index) => again.has(places[index] ?? -1)),
  }
}

/** The store's sentence with the counts in their places. */
export function countedMessage(message: string, counts: ImportCounts): string {
  return message.replace(/\{(\w+)\}/g, (place, name: string) => {
    const count = ownValue({ ...counts }, name === 'refused' ? 'rows_refused' : `rows_${name}`)
    return count === undefined ? place : String(count)
  })
}

function sentenceOf({ rows_seen, rows_written, rows_duplicate, rows_refused }: ImportCounts): string {
  const others = [
    rows_duplicate > 0 && `${formatCount(rows_duplicate)} were there already`,
    rows_refused > 0 && `${formatCount(rows_refused)} were refused`,
  ].filter(Boolean)
  const written = `${formatCount(rows_written)} of ${formatCount(rows_seen)} rows were written`
  return `${[written, others.join(' and ')].filter(Boolean).join('; ')}.`
}

export interface ImportRun extends Patience {
  readonly facts: ImportFacts
  readonly beginning: Omit<ImportBeginning, 'table_id' | 'file_hash'>
  readonly arrangement: RowArrangement
  /** Only the rows that are written, in their order. */
  readonly rows: readonly Readonly<Record<string, string>>[]
  readonly mapping: ImportMapping
  readonly unmapped: 'propose' | 'create' | 'ignore'
  /** Kept beside the import, for whoever goes on with it. */
  readonly choices?: Stored
  /** Told after each batch with all that the import has come to. The outcomes count the run's rows from 1. */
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
  readonly refused?: readonly number[]
  readonly rowsPerCall?: number
}

const OTHER_ROWS = ownRefusal(
  'invalid_argument',
  'An import of these rows has begun in another way.',
  'Close this and open it again, so that it can go on.',
)

export const IMPORT_UNDER_WAY = ownRefusal(
  'invalid_argument',
  'These rows are being imported already, perhaps in another window.',
  'Wait until that import has ended, or close its window and go on here.',
)

type Ask = <Data>(request: Promise<RecordsResult<Data>>) => Promise<RecordsResult<Data>>

/** The import that this one follows. One that takes no more rows is ended first, so that none can still come. */
async function importBefore(
  client: RecordsClient,
  { facts, arrangement }: ImportRun,
  ask: Ask,
): Promise<RecordsResult<StoppedImport | undefined>> {
  let stopped = await ask(stoppedImport(client, facts))
  const { importId, isClosing, counts = NO_ROWS, total = 0 } = (stopped.ok && stopped.data) || {}
  if (stopped.ok && stopped.data && importId && isClosing && counts.rows_seen < total) {
    const closed = await ask(client.importFinish({ import_id: importId }))
    if (!closed.ok) return closed
    const all = sumOf(stopped.data.before ?? NO_ROWS, closed.data)
    stopped = await ask(ended(client, stopped.data, importId, all))
  }
  // Whoever imports all rows once more passes by those that were refused.
  const isOther = stopped.ok && !stopped.data?.importId && stopped.data?.arrangement.again && !arrangement.again
  return isOther ? success(undefined) : stopped
}

async function begin(client: RecordsClient, run: ImportRun, ask: Ask): Promise<Begun | { end: ImportEnd }> {
  const { facts, beginning, rows } = run
  const stopped = await importBefore(client, run, ask)
  if (!stopped.ok) return { end: { at: 'not-begun', error: withSafeAdvice(stopped.error) } }
  // It goes on by the number of its rows, so they have to be the same ones.
  if (stopped.data && stopped.data.total !== rows.length) return { end: { at: 'not-begun', error: OTHER_ROWS } }
  const { importId, counts = NO_ROWS, before, refused, rowsPerCall } = stopped.data ?? {}
  const begun = { counts, ...(before && { before }), ...(refused && { refused }) }
  if (importId) return { ...begun, importId, ...(rowsPerCall && { rowsPerCall }) }
  const answer = await ask(
    client.importBegin({
      ...beginning,
      table_id: facts.tableId,
      file_hash: facts.digest,
      // The store knows the rows from the import before.
      ...(before && { force: true }),
    }),
  )
  if (!answer.ok) return { end: { at: 'not-begun', error: withSafeAdvice(answer.error) } }
  const { import_id, already, message, rows_per_call } = answer.data
  if (already) return { end: { at: 'already', message } }
  return { ...begun, importId: import_id, ...(rows_per_call && { rowsPerCall: rows_per_call }) }
}

/** A lost answer makes other writes doubtful. An import asks the store how far it is, so it can simply go on. */
const withSafeAdvice = (error: RecordsError): RecordsError =>
  error !== NO_ANSWER && isLost(error) ? { ...error, hint: 'Go on when you are ready. No row comes twice.' } : error

/** Writes rows into a table, in batches. An import of the same rows that broke off goes on where it stopped. */
export const runImport = (client: RecordsClient, run: ImportRun): Promise<ImportEnd> =>
  oneAtATime<ImportEnd>(
    keyOf(run.facts),
    () => sendRows(client, run),
    () => ({ at: 'not-begun', error: IMPORT_UNDER_WAY }),
  )

/** A cell may end in half an emoji, where a program has cut it. No store takes that, and its whole batch would fail. */
const wholeRow = (row: Readonly<Record<string, string>>) =>
  Object.fromEntries(Object.entries(row).map(([header, cell]) => [header.toWellFormed(), cell.toWellFormed()]))

async function sendRows(client: RecordsClient, run: ImportRun): Promise<ImportEnd> {
  const ask: Ask = (request) => answerOrStop(request, run)
  const begun = await begin(client, run, ask)
  if ('end' in begun) return begun.end
  const { rows, mapping, unmapped, facts, arrangement, choices } = run
  const { importId, rowsPerCall, before } = begun
  const behind = before?.rows_seen ?? 0
  const refused = [...(begun.refused ?? [])]
  let { counts } = begun
  let size = rowsPerCall ?? ROWS_PER_CALL
  let isStopped = false
  let isClosing = false

  const kept = {
    ...facts,
    importId,
    total: rows.length,
    arrangement,
    mapping,
    ...(choices && { choices }),
    ...(before && { before }),
    ...(begun.refused && { refused: begun.refused }),
    ...(rowsPerCall && { rowsPerCall }),
  }
  const beat = startImportBeat(kept)
  if (beatNotKept(importId)) run.onNotKept?.()
  let next = counts.rows_seen
  const finish = async () => {
    while (next < rows.length && !isStopped) {
      const batch = rows.slice(next, next + size)
      const sent = await ask(client.importRows({ import_id: importId, rows: batch.map(wholeRow), mapping }))
      if (!sent.ok) {
        isClosing = sent.error === NO_ANSWER
        return sent
      }
      counts = sumOf(counts, sent.data)
      next += batch.length
      size = sent.data.rows_per_call || size
      const outcomes = sent.data.outcomes.map((one) => ({ ...one, row: behind + one.row }))
      refused.push(...outcomes.flatMap(({ row, outcome }) => (outcome === 'refused' ? row - 1 : [])))
      run.onProgress?.(counts, outcomes)
      if (!beat.beat()) run.onNotKept?.()
      isStopped = next < rows.length && run.stop?.aborted === true
    }
    isClosing = isStopped
    return ask(client.importFinish({ import_id: importId, unmapped }))
  }
  const finished = await finish().finally(() => beat.end({ isClosing }))
  if (!finished.ok) {
    const error = withSafeAdvice(finished.error)
    return next < rows.length ? { at: 'broke-off', error, counts } : { at: 'unfinished', error }
  }
  // When this fails, the import is still kept, and whoever comes back to it asks again.
  await ask(ended(client, { ...kept, refused, at: Date.now() }, importId, { ...counts, rows_seen: next }))
  const { message, proposals } = finished.data
  if (isStopped) return { at: 'stopped', counts }
  // To the person, an import that was stopped and went on is one.
  const all = before && !arrangement.again ? sumOf(before, finished.data) : undefined
  const sentence = all ? sentenceOf(all) : countedMessage(message, finished.data)
  return { at: 'finished', sentence, counts: countsOf(finished.data), proposals }
}
