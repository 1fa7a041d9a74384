/** What a block hands over to have its rows saved as a table. */
export interface SaveSource {
  /** Markdown or plain text, in which rows are looked for. */
  readonly content?: string
  /** A parsed JSON value. */
  readonly value?: unknown
  /** Rows that are cut into cells already. */
  readonly grid?: {
    readonly headers: readonly string[]
    readonly rows: readonly (readonly string[])[]
  }
  /** What the rows are called. */
  readonly title?: string | null
}

/** What a view asks the page around to save. */
export interface SaveRequest extends SaveSource {
  /** The new table is made without further questions. */
  readonly makeAtOnce?: boolean
  /** Told of the table that holds the rows. */
  onSaved?(tableId: string, how: 'new' | 'existing'): void
}
