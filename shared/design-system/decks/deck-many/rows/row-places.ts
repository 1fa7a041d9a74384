// Which row the keys are on, and which batch of rows is shown.
import type { DeckItem } from '@quendal/design-system/deck-rules/records'

interface Cursor {
  /** Where the person has gone last. */
  readonly at: string | undefined
  /** The row at which words are being typed. */
  readonly writesAt: string | undefined
  isOpen(row: DeckItem): boolean
}

/** The row of the cursor; once it is answered the next open one, else the last open one before it. */
export function activeRow(shown: readonly DeckItem[], { at, writesAt, isOpen }: Cursor): DeckItem | undefined {
  const place = shown.findIndex(({ id }) => id === at)
  const row = shown[place]
  if (!row) return shown.find(isOpen) ?? shown[0]
  if (isOpen(row) || writesAt === row.id) return row
  return shown.slice(place + 1).find(isOpen) ?? shown.slice(0, place).findLast(isOpen) ?? row
}

interface BatchPlace {
  readonly at: number
  readonly of: number
}

/** The batch that is shown, counted by what was answered before it. Rows without batches are one. */
export function batchPlace(size: number, rows: number, answeredBefore: number): BatchPlace {
  if (size <= 0) return { at: 1, of: 1 }
  const of = Math.max(1, Math.ceil(rows / size))
  return { at: Math.min(of, Math.floor(Math.max(0, answeredBefore) / size) + 1), of }
}
