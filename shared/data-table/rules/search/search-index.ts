import { cellText } from '@quendal/design-system/rows/cell-text'
import { foldAccents } from '@quendal/kit/fold-accents'
import { displayLocale, displayZoneRevision } from '@quendal/kit/format-time'
import { ownZone } from '@quendal/kit/format-time/wall-time'
import { isRecord } from '@quendal/kit/unknown-value'
import type { SearchField } from './search-fields'

/** Stands between two texts, so that no search finds the end of one with the beginning of the next. */
const BETWEEN = '\u0000'

const NO_IDENTIFIERS: readonly string[] = []

/** All that a search can find in a row. */
export interface IndexedRow {
  readonly values: readonly unknown[]
  /** In lower case and without accents. */
  readonly plain: string
  readonly identifiers: readonly string[]
}

/** What objects hold may change while they stay the same. */
const comparable = (value: unknown) => (typeof value === 'object' && value !== null ? cellText(value) : value)

/** Whether the row still holds what was read. It is asked for each row at each letter. */
function isAsRead<Row>(row: Row, fields: readonly SearchField<Row>[], { values }: IndexedRow): boolean {
  for (let at = 0; at < fields.length; at++) {
    if (!Object.is(comparable(fields[at]?.read(row)), values[at])) return false
  }
  return true
}

export function indexRow<Row>(row: Row, fields: readonly SearchField<Row>[]): IndexedRow {
  const values: unknown[] = []
  let identifiers = NO_IDENTIFIERS
  let stored = ''
  let ready = ''
  for (const field of fields) {
    const value = field.read(row)
    values.push(comparable(value))
    const text = field.storedText?.(value)
    if (text !== undefined) stored += BETWEEN + text
    else {
      for (const { folded, isIdentifier } of field.textsOf(value)) {
        if (isIdentifier) identifiers = [...identifiers, folded]
        else ready += BETWEEN + folded
      }
    }
  }
  return { values, plain: foldAccents(stored) + ready, identifiers }
}

/** Keeps what was read of each row, so that the next letter of a search reads none again. */
export interface SearchIndex {
  /** How many rows were read so far. */
  readonly builds: number
  /**
   * Forgets all rows when they would read differently now. `shown` names the columns whose numbers and dates are looked
   * for as they are shown; answered are those that have to be read so from now on.
   */
  prepare(settings: string, shown: ReadonlySet<string>): ReadonlySet<string>
  entryOf<Row>(row: Row, fields: readonly SearchField<Row>[]): IndexedRow
}

export function createSearchIndex(): SearchIndex {
  let rows = new WeakMap<object, IndexedRow>()
  let known = ''
  let read: ReadonlySet<string> = new Set()
  let builds = 0
  return {
    get builds() {
      return builds
    },
    prepare(settings, shown) {
      const now = `${displayLocale()} ${displayZoneRevision()} ${ownZone()} ${settings}`
      if (now === known && shown.isSubsetOf(read)) return read
      // Formatting costs most, so what has been formatted once stays so.
      read = now === known ? read.union(shown) : shown
      known = now
      rows = new WeakMap()
      return read
    },
    entryOf(row, fields) {
      if (!isRecord(row)) return indexRow(row, fields)
      const before = rows.get(row)
      if (before && isAsRead(row, fields, before)) return before
      const entry = indexRow(row, fields)
      builds++
      rows.set(row, entry)
      return entry
    },
  }
}
