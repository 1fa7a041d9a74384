import type { RecordsError, RecordsResult, TableField } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import type { ImportFacts, ImportRun, RowArrangement } from '../import-runs'
import type { DateColumn, RelationNameIndex } from '../typed-values'
import type { ArrangedRows } from './arrange-rows'
import type { NewKind } from './column-kinds'
import type { CellRefusal, ColumnVerdict } from './judge-column'
import type { LinkChoices } from './linked-names'
import type { Mapping, PlanColumn } from './plan'

export interface LinkColumn {
  readonly header: string
  readonly field: TableField
}

export type NameIndexes = ReadonlyMap<string, RelationNameIndex>

/** A column whose cells are written as the dates that they read as. */
export interface DateColumnToWrite {
  readonly header: string
  readonly withTime: boolean
  readonly read: DateColumn
  /** Cells that are no dates are emptied, or sent for the store to refuse their rows. */
  readonly unread: 'empty' | 'skip'
}

export interface ImportJob {
  readonly facts: ImportFacts
  readonly sourceName: string
  readonly bytes: number
  readonly columns: readonly PlanColumn[]
  /** The keys of the fields that the table had when the columns were looked at. */
  readonly knownKeys: readonly string[]
  readonly leftOut: ReadonlySet<string>
  readonly mapping: Mapping
  readonly arranged: ArrangedRows
  readonly arrangement: RowArrangement
  /** The linked column whose names fill the field that names a row. */
  readonly titleFromLink?: string | undefined
  readonly links: readonly LinkColumn[]
  readonly names: NameIndexes
  /** By field key. */
  readonly linkChoices: ReadonlyMap<string, LinkChoices>
  readonly dates: readonly DateColumnToWrite[]
  readonly verdicts: readonly ColumnVerdict[]
  /** Cells that would be refused are emptied, and listed afterwards. */
  readonly setsAside: boolean
  readonly addsChoices: boolean
  /** Columns that go nowhere become new fields. */
  readonly creates: boolean
  readonly kinds: ReadonlyMap<string, NewKind>
  readonly unmapped: 'propose' | 'create' | 'ignore'
  readonly onDuplicate: string
  readonly dedupeKey: string
  /** Also if the store knows the rows. */
  readonly force: boolean
  readonly choices?: ImportRun['choices']
  readonly stop?: AbortSignal
}

export type JobPhase = 'linking' | 'declaring' | 'writing'

export interface JobReport {
  phase(phase: JobPhase): void
  mapped(mapping: Mapping): void
  matched(names: NameIndexes): void
  columnsAdded(columns: readonly Readonly<Record<string, unknown>>[]): void
  setAside(cells: readonly CellRefusal[]): void
  progress(counts: ImportCounts, outcomes: readonly ImportOutcome[]): void
  notKept(): void
  silence(isSilent: boolean): void
}

/** Ends the work; the person reads why. */
export class Refused extends Error {
  constructor(readonly error: RecordsError) {
    super(error.message)
  }
}

export async function done<Data>(answer: Promise<RecordsResult<Data>>): Promise<Data> {
  const result = await answer
  if (!result.ok) throw new Refused(result.error)
  return result.data
}
