import { answerNumberReader, doubtfulDate, doubtfulNumber, NUMBER_KINDS, readDatesInRows } from '../typed-values'
import { type ColumnSetup, type SavedRows, valuesOf } from './column-setup'

/** How a value is read that would be another one elsewhere. */
export function readingOf({ use, header, guess: { type } }: ColumnSetup, saved: SavedRows): string | undefined {
  if (!use) return undefined
  const values = valuesOf(saved, header)
  if (type === 'datetime') return doubtfulDate(readDatesInRows(saved.rows, header))
  return NUMBER_KINDS.includes(type) ? doubtfulNumber(values, answerNumberReader(values, saved.rows)) : undefined
}
