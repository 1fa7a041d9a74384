import type { RecordsResult } from '@quendal/data/types'
import type { SplitDocument } from '../documents'
import type { KindFacts } from './facts'

export interface SystemError {
  readonly kind: string
  readonly error_text: string
  readonly context: Readonly<Record<string, unknown>>
}

type Answer<Data> = Promise<RecordsResult<Data>>

/** The reads that showing a record as a kind needs. */
export interface KindReaderPort {
  /** The id of the table that holds the record. */
  recordTable(recordId: string): Answer<string>
  tableKindFacts(tableId: string): Answer<KindFacts>
  readDocument(recordId: string): Answer<SplitDocument>
  /** `readDocument` stands in for it: a table is a record too. */
  readTableDocument?(tableId: string): Answer<SplitDocument>
  readMany(tableId: string, recordIds: readonly string[]): Answer<readonly (SplitDocument & { readonly id: string })[]>
  /** By record id. */
  relationWords?(fieldId: string, recordIds: readonly string[]): Answer<Readonly<Record<string, string>>>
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
