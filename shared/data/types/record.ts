/** A record's values, by field key. */
export type RecordValues = Readonly<Record<string, unknown>>

export interface RecordRow {
  readonly id: string
  readonly document: RecordValues
  /** The person's access level on the record, as the store sends it. */
  readonly level: string | null
  /** The fields withheld from this person, by field key. */
  readonly hidden: Readonly<Record<string, unknown>>
}
