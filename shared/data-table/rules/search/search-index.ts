import type { SearchText } from '@quendal/data-table/rules/filters/cell-texts'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { displayLocale, displayZoneRevision } from '@quendal/kit/format-time'
import { isRecord } from '@quendal/kit/unknown-value'
import type { SearchField } from './search-fields'

/** Stands between two texts, so that no search finds the end of one with the beginning of the next. */
const BETWEEN = '\u0000'

/** All that a search can find in a row. */
export interface IndexedRow {
  readonly values: readonly unknown[]
  /** In lower case and without accents. */
  readonly plain: string
  readonly identifiers: readonly string[]
}

/** What objects hold may change while they stay the same. */
const comparable = (value: unknown) => (typeof value === 'object' && value !== null ? cellText(value) : value)

export function indexRow<Row>(row: Row, fields: readonly SearchField<Row>[], before?: IndexedRow): IndexedRow {
  const read = fields.map((field) => field.read(row))
  const values = read.map(comparable)
  if (before && values.every((value, at) => Object.is(value, before.values[at]))) return before
  const texts = fields.flatMap((field, at): readonly SearchText[] => field.textsOf(read[at]))
  return {
    values,
    plain: texts.flatMap(({ folded, isIdentifier }) => (isIdentifier ? [] : folded)).join(BETWEEN),
    identifiers: texts.flatMap(({ folded, isIdentifier }) => (isIdentifier ? folded : [])),
  }
}

/** Keeps what was read of each row, so that the next letter of a search reads none again. */
export interface SearchIndex {
  /** How many rows were read so far. */
  readonly builds: number
  /** Forgets all rows when they would read differently now. */
  prepare(settings: string): void
  entryOf<Row>(row: Row, fields: readonly SearchField<Row>[]): IndexedRow
}

export function createSearchIndex(): SearchIndex {
  let rows = new WeakMap<object, IndexedRow>()
  let known = ''
  let builds = 0
  return {
    get builds() {
      return builds
    },
    prepare(settings) {
      const now = `${displayLocale()} ${displayZoneRevision()} ${settings}`
      if (now === known) return
      known = now
      rows = new WeakMap()
    },
    entryOf(row, fields) {
      if (!isRecord(row)) return indexRow(row, fields)
      const before = rows.get(row)
      const entry = indexRow(row, fields, before)
      if (entry === before) return entry
      builds++
      rows.set(row, entry)
      return entry
    },
  }
}
