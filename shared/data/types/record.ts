/** A record's values, by field key. */
export type RecordValues = Readonly<Record<string, unknown>>

/** A record as lists answer it. */
export interface RecordRow {
  readonly id: string
  readonly document: RecordValues
  /** The person's level on the record, as the store answers it. */
  readonly level: string | null
  /** The fields withheld from this person, by field key. */
  readonly hidden: Readonly<Record<string, unknown>>
}
