// Makes a table of the columns that a person keeps, and fills it.
import { formatCount } from '@quendal/kit/format'
import { ROWS_READ_PER_STEP, runInSlices, type Steps } from '@quendal/kit/run-in-slices'
import { sha256Of } from '@quendal/kit/sha-256'
import { inQuotes } from '@quendal/kit/text-direction'
import type { RecordsClient, RecordsError, RecordsResult } from '@quendal/records'
import { success } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { type ImportEnd, type ImportFacts, type ImportRun, oneAtATime, runImport, runOfRefused } from '../import-runs'
import { ownRefusal, ownRefusalFromThrown } from '../refusals'
import { counted } from '../table-candidates'
import { declareFields, declareTable, type FieldDeclaration } from '../table-declaration'
import { answerNumberReader, choiceSpeller, NUMBER_KINDS, numberText, readDatesInRows } from '../typed-values'
import { latestRecordVersion, updateWithRebase } from '../versioned-writes'
import { type ColumnSetup, declarationsOf, type SavedRows, setupProblem, valuesOf } from './column-setup'
import { findTableJustMade, freeTableName, noteTry } from './made-table'

export interface NewTable {
  readonly name: string
  readonly description: string
  readonly columns: readonly ColumnSetup[]
  readonly saved: SavedRows
  readonly sourceName: string
  /** The text of the rows, by which the store recognises them. */
  readonly text: string
}

interface MakingReport {
  writing(): void
  /** Something failed, and the work goes on. */
  failed(error: RecordsError): void
  notKept(): void
  /** Told after each batch with all that the import has come to. */
  progress?(counts: ImportCounts, outcomes: readonly ImportOutcome[]): void
  /** Told when the store has not answered for a while, and again when it does. */
  silence?(isSilent: boolean): void
  /** Gives up a request without an answer. */
  readonly stop?: AbortSignal
}

export type Making =
  | { readonly at: 'refused'; readonly error: RecordsError }
  | {
      readonly at: 'made'
      readonly tableId: string
      readonly name: string
      readonly sentence: string
      readonly error?: RecordsError
      /** The rows that are still to come can be sent with this. */
      readonly rest?: ImportRun
      /** How many rows were refused, when `rest` sends them again. */
      readonly refused?: number
      /** No row was even begun, so nothing was saved. */
      readonly isEmpty?: boolean
      /** All rows were sent, but the store has not said so. */
      readonly isFull?: boolean
    }

interface Place {
  readonly tableId: string
  readonly name: string
  /** The store may know the rows, from an import into a table that holds none of them. */
  readonly force: boolean
}

/** Words that the choices of a reused table lack. */
async function addMissingChoices(
  client: RecordsClient,
  table_id: string,
  declared: readonly FieldDeclaration[],
): Promise<RecordsResult<unknown>> {
  const fields = await client.fields({ table_id, recordType: '*' })
  for (const field of fields.ok ? fields.data : []) {
    const wanted = (declared.find(({ key }) => key === field.key)?.options ?? []).map(String)
    if (wanted.length === 0) continue
    const options = await client.fieldOptions({ field_id: field.id })
    if (!options.ok) continue
    const known = new Set(options.data.filter((one) => !one.deleted_at).map(({ label }) => label.toLowerCase()))
    const missing = wanted.filter((word) => !known.has(word.toLowerCase()))
    if (missing.length === 0) continue
    const updated = await client.fieldUpdate({ field_id: field.id, patch: { options_add: missing } })
    if (!updated.ok) return updated
  }
  return success(undefined)
}

async function placeFor(
  client: RecordsClient,
  name: string,
  rows: Omit<ImportFacts, 'tableId'>,
  fields: readonly FieldDeclaration[],
): Promise<RecordsResult<Place>> {
  // Read anew, since another dialog or window may have made a table of that name.
  const listed = await client.tableList()
  if (!listed.ok) return listed
  const keys = fields.map(({ key }) => key)
  const before = await findTableJustMade(client, listed.data, name, keys, rows)
  if (!before) {
    const free = freeTableName(name, listed.data)
    noteTry(rows, free.slug)
    const made = await declareTable(client, { ...free, fields })
    return made.ok ? success({ tableId: made.data, name: free.name, force: false }) : made
  }
  const { tableId } = before
  const declared = await declareFields(
    client,
    tableId,
    fields.filter(({ key }) => !before.keys.has(key)),
  )
  if (!declared.ok) return declared
  const updated = await addMissingChoices(client, tableId, fields)
  return updated.ok ? success({ tableId, name: before.name, force: !before.isBegun }) : updated
}

/**
 * The rows with the kept columns alone. Dates, numbers and choices are written as they read: the store can't know the
 * order of a date, and takes no "+358".
 */
function* rowsFor(saved: SavedRows, declared: ReadonlyMap<string, FieldDeclaration>): Steps<ImportRun['rows']> {
  const dates = new Map(
    [...declared].flatMap(([header, { type, kind }]) =>
      type === 'datetime'
        ? [[header, readDatesInRows(saved.rows, header, { withTime: kind === 'datetime' }).readings] as const]
        : [],
    ),
  )
  const numbers = new Map(
    [...declared].flatMap(([header, { type, unit }]) =>
      type && NUMBER_KINDS.includes(type)
        ? [[header, answerNumberReader(valuesOf(saved, header), saved.rows, unit)] as const]
        : [],
    ),
  )
  const spellers = new Map(
    [...declared].flatMap(([header, { type, options = [] }]) =>
      type === 'select' ? [[header, choiceSpeller(options.map(String))] as const] : [],
    ),
  )
  const rows: ImportRun['rows'][number][] = []
  for (const row of saved.rows) {
    if (rows.length % ROWS_READ_PER_STEP === 0) yield
    const cells = [...declared.keys()].map((header) => {
      const text = row[header] ?? ''
      const readNumber = numbers.get(header)
      if (readNumber) return [header, numberText(text, readNumber)]
      return [header, dates.get(header)?.get(text) ?? spellers.get(header)?.(text) ?? text]
    })
    rows.push(Object.fromEntries(cells))
  }
  return rows
}

/** How an import into the new table ended, as the person reads it. */
export function makingAfter(end: ImportEnd, run: ImportRun, name: string, columns: number): Making {
  const table = { at: 'made', tableId: run.facts.tableId, name } as const
  const made = `${inQuotes(name)} was made`
  const withColumns = `${made} with ${counted(columns, 'column')}.`
  const rest: ImportRun = { ...run, beginning: { ...run.beginning, force: false } }
  switch (end.at) {
    case 'not-begun':
      return {
        ...table,
        error: end.error,
        sentence: `${made}, and its rows were not written.`,
        rest: run,
        isEmpty: true,
      }
    case 'broke-off':
    case 'stopped': {
      const { rows_seen } = end.counts
      const sentence = `${made}, and ${formatCount(rows_seen)} of ${counted(run.rows.length, 'row')} ${rows_seen === 1 ? 'is' : 'are'} in it.`
      return { ...table, ...(end.at === 'broke-off' && { error: end.error }), sentence, rest }
    }
    case 'unfinished':
      return { ...table, error: end.error, sentence: `${made}.`, rest, isFull: true }
    case 'already':
      return { ...table, sentence: `${withColumns} ${end.message}` }
    case 'finished': {
      const sentence = `${withColumns} ${end.sentence}`
      const again = runOfRefused(run)
      return { ...table, sentence, ...(again && { rest: again, refused: again.rows.length }) }
    }
  }
}

const UNDER_WAY = ownRefusal(
  'invalid_argument',
  'This table is being made already, perhaps in another window.',
  'Wait until its rows are in.',
)

export async function makeTable(client: RecordsClient, table: NewTable, report: MakingReport): Promise<Making> {
  const problem = setupProblem(table.columns)
  if (problem) return { at: 'refused', error: problem }
  try {
    const person = client.config.actor?.user_id
    const facts = { digest: await sha256Of(table.text), ...(person && { person }) }
    return await oneAtATime<Making>(
      `quendal.records-ui.making:${facts.digest}:${table.name.trim().toLowerCase()}`,
      () => makeAndFill(client, table, facts, report),
      () => ({ at: 'refused', error: UNDER_WAY }),
    )
  } catch (error) {
    return {
      at: 'refused',
      error: ownRefusalFromThrown(error, 'The table could not be made.', 'Try again in a moment.', 'internal'),
    }
  }
}

async function makeAndFill(
  client: RecordsClient,
  table: NewTable,
  facts: Omit<ImportFacts, 'tableId'>,
  report: MakingReport,
): Promise<Making> {
  const declared = declarationsOf(table.columns)
  const place = await placeFor(client, table.name, facts, [...declared.values()])
  if (!place.ok) return { at: 'refused', error: place.error }
  const { tableId, name, force } = place.data

  const description = table.description.trim()
  if (description) {
    const version = await latestRecordVersion(client, tableId)
    const described = await updateWithRebase(client, tableId, { description }, version, { description: null })
    if (!described.ok) report.failed(described.error)
  }
  if (table.saved.rows.length === 0) {
    const sentence = `${inQuotes(name)} was made with ${counted(declared.size, 'column')} and no rows yet.`
    return { at: 'made', tableId, name, sentence }
  }

  report.writing()
  const run: ImportRun = {
    facts: { ...facts, tableId },
    arrangement: { leftOut: table.saved.leftOut ?? [] },
    rows: await runInSlices(rowsFor(table.saved, declared)),
    mapping: Object.fromEntries([...declared].map(([header, { key }]) => [header, key])),
    unmapped: 'ignore',
    beginning: {
      format: 'csv',
      source_name: table.sourceName,
      source_columns: [...declared.keys()],
      file_bytes: table.text.length,
      policy: { on_duplicate: 'skip', unmapped: 'ignore' },
      force,
    },
    onNotKept: report.notKept,
    ...(report.progress && { onProgress: report.progress }),
    ...(report.silence && { onSilence: report.silence }),
    ...(report.stop && { stop: report.stop }),
  }
  return makingAfter(await runImport(client, run), run, name, declared.size)
}
