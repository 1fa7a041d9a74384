import type { RecordsResult } from '@quendal/data/types'
import type { SplitDocument } from '../documents'
import type { KindFacts } from './facts'

export interface SystemError {
  readonly kind: string
  readonly error_text: string
  readonly context: Readonly<Record<string, unknown>>
}

type Result<Data> = Promise<RecordsResult<Data>>

/** The reads that showing a record as a kind needs. */
export interface KindReaderPort {
  /** The id of the table that holds the record. */
  recordTable(recordId: string): Result<string>
  tableKindFacts(tableId: string): Result<KindFacts>
  readDocument(recordId: string): Result<SplitDocument>
  /** Reads a table's own record. Without this member, `readDocument` is used for it. */
  readTableDocument?(tableId: string): Result<SplitDocument>
  readMany(tableId: string, recordIds: readonly string[]): Result<readonly (SplitDocument & { readonly id: string })[]>
  /** By record id. */
  relationWords?(fieldId: string, recordIds: readonly string[]): Result<Readonly<Record<string, string>>>
  fileSystemError(error: SystemError): Promise<unknown>
}

/** Something that the person was not shown, why, and what would let them see it. */
export interface WithheldField {
  readonly record_id: string
  readonly field_key: string
  readonly reason: string
  readonly needs: string
  readonly or: string
}
