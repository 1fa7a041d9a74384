import { recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordRow } from '@quendal/data/types'

export type SplitDocument = Pick<RecordRow, 'document' | 'hidden'>

/** A stored document as the values that the person may see, and the notes on the fields withheld from them. */
export function splitDocument(stored: unknown): SplitDocument {
  const { _hidden, ...document } = recordOf(stored)
  return { document, hidden: recordOf(_hidden) }
}

export const recordRowOf = (row: Stored): RecordRow => ({
  id: textOr(row.id, ''),
  ...splitDocument(row.document),
  level: textOr(row.level, null),
})

/** A page may hold rows of which the person is told only that they exist. */
export function splitLocked(rows: readonly Stored[]): { readonly readable: Stored[]; readonly locked: number } {
  const readable = rows.filter((row) => row.locked !== true)
  return { readable, locked: rows.length - readable.length }
}
