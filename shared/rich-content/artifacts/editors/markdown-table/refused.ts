/** The table can't be written without changing other cells. */
export class TableWriteRefused extends Error {
  override readonly name = 'TableWriteRefused'
  /** The line, or the whole table, that would read differently. */
  readonly row: string

  constructor(row: string, reason: string) {
    super(
      `The table could not be written without changing other cells (${reason}). Your edit is kept — nothing was saved.`,
    )
    this.row = row
  }
}
