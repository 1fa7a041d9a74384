// An import goes through these calls: a plan, perhaps new columns, the beginning, batches of rows, and the end.
import type { Stored } from '@quendal/data/stored-values'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'
import { argumentsWithDefaults, REQUIRED } from './door-arguments'

/** A field's key by the header of its column. */
export type ImportMapping = Readonly<Record<string, string>>

/**
 * The id comes from `importBegin` and ties the later calls together: the batches, the end and the
 * report.
 */
interface OfImport {
  readonly import_id: string
}

interface Rows {
  /** Each holds its texts by header. */
  readonly rows: readonly Stored[]
  /**
   * Tells the store which field each header fills. `importDeclareColumns` returns a mapping of the
   * same type, which can be passed on to `importRows`.
   */
  readonly mapping: ImportMapping
}

export type ImportCounts = Readonly<Record<'rows_seen' | 'rows_written' | 'rows_duplicate' | 'rows_refused', number>>

/**
 * The three outcomes correspond to the counts of written, duplicate and refused rows in
 * `ImportCounts`.
 */
export interface ImportOutcome {
  readonly row: number
  readonly outcome: 'landed' | 'duplicate' | 'refused'
  readonly reason: string | null
  readonly source: Stored
}

export interface ImportPlan {
  readonly columns: readonly (Stored & { header: string; matched: boolean; field_key: string | null })[]
  readonly fields: readonly { key: string; label: string; field_id: string; type: string }[]
}

/**
 * Sends only the headers with a few sample texts, not the rows, and needs no import id, so it can
 * run before an import has begun.
 */
export const importPlan = (
  core: ClientCore,
  input: OfTable & { readonly columns: readonly { readonly header: string; readonly samples?: readonly string[] }[] },
) => core.ask<ImportPlan>('io_import_plan', { p_table_id: input.table_id, p_columns: input.columns }, 'importPlan')

/**
 * Works on the table and not on an import, so it too can come before `importBegin`. The rows go
 * along with the mapping.
 */
export const importDeclareColumns = (core: ClientCore, { table_id, rows, mapping }: OfTable & Rows) =>
  core.ask<{ columns_added: Stored[]; mapping: ImportMapping }>(
    'io_import_declare_columns',
    { p_table_id: table_id, p_rows: rows, p_mapping: mapping },
    'importDeclareColumns',
  )

export interface ImportBeginning extends OfTable {
  readonly format?: string
  readonly source_name?: string | null
  readonly source_columns?: readonly string[]
  readonly file_hash?: string | null
  readonly policy?: Stored
  /** A row whose value in this field is in the table already is not imported again. */
  readonly dedupe_key?: string | null
  readonly file_bytes?: number | null
  /** Import the file although it was imported before. */
  readonly force?: boolean
}

export function importBegin(core: ClientCore, input: ImportBeginning) {
  // Only null and `undefined` give way to a default. A `file_bytes` of 0 is sent as 0, while a
  // `format` of null becomes 'csv'.
  const args = argumentsWithDefaults(input, {
    table_id: REQUIRED,
    format: 'csv',
    source_name: null,
    source_columns: [],
    file_hash: null,
    policy: {},
    dedupe_key: null,
    file_bytes: null,
    force: false,
  })
  // `already` and `message` arrive in a successful answer, so a caller has to look at them and not
  // only at whether the call succeeded.
  type Begun = OfImport & { already: boolean; message: string; rows_per_call?: number }
  return core.ask<Begun>('io_import_begin', args, 'importBegin')
}

/**
 * Sends all the rows it is given in one call. Cutting a file into batches is left to the caller,
 * who can go by `rows_per_call` where the store gives it; it is optional here and in the answer to
 * `importBegin`.
 */
export const importRows = (core: ClientCore, { import_id, rows, mapping }: OfImport & Rows) =>
  core.ask<ImportCounts & { outcomes: ImportOutcome[]; rows_per_call?: number }>(
    'io_import_rows',
    { p_import_id: import_id, p_rows: rows, p_mapping: mapping },
    'importRows',
  )

/**
 * Unless told otherwise, it asks the store to ignore what was not mapped. Proposing or creating
 * something for it has to be chosen explicitly.
 */
export const importFinish = (
  core: ClientCore,
  { import_id, unmapped = 'ignore' }: OfImport & { readonly unmapped?: 'propose' | 'create' | 'ignore' },
) =>
  core.ask<ImportCounts & { message: string; proposals: Stored[] }>(
    'io_import_finish',
    { p_import_id: import_id, p_unmapped: unmapped },
    'importFinish',
  )

/** The most recent first. */
export const imports = (core: ClientCore, { table_id, limit = 10 }: OfTable & { readonly limit?: number }) =>
  core.ask<(Stored & OfImport & ImportCounts)[]>('io_imports', { p_table_id: table_id, p_limit: limit }, 'imports')

/**
 * Without a `state` it asks for the refused rows, and for at most 200 of them. To see rows that
 * landed or were duplicates, the caller must name that outcome; the type allows one per call.
 */
export const importReport = (
  core: ClientCore,
  input: OfImport & { readonly state?: ImportOutcome['outcome']; readonly limit?: number },
) =>
  core.ask<OfImport & { rows: ImportOutcome[]; kept: number; total: number; note: string | null }>(
    'io_import_report',
    argumentsWithDefaults(input, { import_id: REQUIRED, state: 'refused', limit: 200 }),
    'importReport',
  )
