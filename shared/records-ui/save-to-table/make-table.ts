// Makes a table of the columns that a person keeps, and fills it.
import { formatCount } from '@quendal/kit/format'
import { sha256Of } from '@quendal/kit/sha-256'
import type { RecordsClient, RecordsError, RecordsResult, RecordTable } from '@quendal/records'
import { success } from '@quendal/records'
import { type ImportEnd, type ImportFacts, type ImportRun, runImport } from '../import-runs'
import { ownRefusalFromThrown } from '../refusals'
import { counted } from '../table-candidates'
import { declareFields, declareTable, type FieldDeclaration } from '../table-declaration'
import { readDateColumn } from '../typed-values'
import { latestRecordVersion, updateWithRebase } from '../versioned-writes'
import { type ColumnSetup, declarationsOf, type SavedRows, setupProblem, valuesOf } from './column-setup'
import { findTableJustMade, freeTableName } from './made-table'

export interface NewTable {
  readonly name: string
  readonly description: string
  readonly columns: readonly ColumnSetup[]
  readonly saved: SavedRows
  readonly sourceName: string
  /** Of the rows, by which the store knows them again. */
  readonly text: string
}

export interface MakingReport {
  writing(): void
  /** Something failed, and the work goes on. */
  failed(error: RecordsError): void
  notKept(): void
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
      /** No row was even begun, so nothing was saved. */
      readonly isEmpty?: boolean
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
  tables: readonly RecordTable[],
): Promise<RecordsResult<Place>> {
  const keys = fields.map(({ key }) => key)
  const before = await findTableJustMade(client, name, keys, rows)
  if (!before) {
    const free = freeTableName(name, tables)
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
  return updated.ok ? success({ tableId, name: name.trim(), force: !before.isBegun }) : updated
}

/** The rows with the kept columns alone. Dates are written as they read, since the store can't know their order. */
function rowsFor(saved: SavedRows, declared: ReadonlyMap<string, FieldDeclaration>) {
  const dates = new Map(
    [...declared].flatMap(([header, { type, kind }]) =>
      type === 'datetime'
        ? [[header, readDateColumn(valuesOf(saved, header), { withTime: kind === 'datetime' }).readings] as const]
        : [],
    ),
  )
  return saved.rows.map((row) =>
    Object.fromEntries(
      [...declared.keys()].map((header) => {
        const text = row[header] ?? ''
        return [header, dates.get(header)?.get(text) ?? text]
      }),
    ),
  )
}

/** How an import into the new table ended, as the person reads it. */
export function makingAfter(end: ImportEnd, run: ImportRun, name: string, columns: number): Making {
  const table = { at: 'made', tableId: run.facts.tableId, name } as const
  const made = `“${name}” was made`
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
    case 'broke-off': {
      const { rows_seen } = end.counts
      const sentence = `${made}, and ${formatCount(rows_seen)} of ${counted(run.rows.length, 'row')} ${rows_seen === 1 ? 'is' : 'are'} in it.`
      return { ...table, error: end.error, sentence, rest }
    }
    case 'unfinished':
      return { ...table, error: end.error, sentence: `${made}.`, rest }
    case 'already':
      return { ...table, sentence: `${withColumns} ${end.message}` }
    case 'stopped':
      return { ...table, sentence: withColumns }
    case 'finished':
      return { ...table, sentence: `${withColumns} ${end.sentence}` }
  }
}

export async function makeTable(
  client: RecordsClient,
  table: NewTable,
  tables: readonly RecordTable[],
  report: MakingReport,
): Promise<Making> {
  const problem = setupProblem(table.columns)
  if (problem) return { at: 'refused', error: problem }
  try {
    const declared = declarationsOf(table.columns)
    const person = client.config.actor?.user_id
    const facts = { digest: await sha256Of(table.text), ...(person && { person }) }
    const place = await placeFor(client, table.name, facts, [...declared.values()], tables)
    if (!place.ok) return { at: 'refused', error: place.error }
    const { tableId, name, force } = place.data

    const description = table.description.trim()
    if (description) {
      const version = await latestRecordVersion(client, tableId)
      const described = await updateWithRebase(client, tableId, { description }, version, { description: null })
      if (!described.ok) report.failed(described.error)
    }
    if (table.saved.rows.length === 0) {
      const sentence = `“${name}” was made with ${counted(declared.size, 'column')} and no rows yet.`
      return { at: 'made', tableId, name, sentence }
    }

    report.writing()
    const run: ImportRun = {
      facts: { ...facts, tableId },
      arrangement: { leftOut: [] },
      rows: rowsFor(table.saved, declared),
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
    }
    return makingAfter(await runImport(client, run), run, name, declared.size)
  } catch (error) {
    return {
      at: 'refused',
      error: ownRefusalFromThrown(error, 'The table could not be made.', 'Try again in a moment.', 'internal'),
    }
  }
}
