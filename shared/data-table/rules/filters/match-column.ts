/*
 * Turns one column filter into a test on a cell's value. columnFilterTest first asks
 * columnFilterActive whether the filter narrows anything, then has kindTest pick the builder for
 * its kind, and last turns the answer round for a negated filter. Needles, choice sets and time
 * windows are prepared when the test is built, so running it over many cells repeats none of that
 * work.
 */
import { momentReader } from '@quendal/data-table/rules/columns/moments'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { choiceTexts } from './cell-texts'
import {
  ANY_CHOICE,
  type ColumnFilter,
  type DateFilter,
  EMPTY_CHOICE,
  NOT_EMPTY_CHOICE,
  NULL_CHOICE,
  type NumberFilter,
  type SelectFilter,
  type TextFilter,
} from './column-filter'
import { readNumberIn } from './read-number'
import { resolveTimeWindow } from './time-windows'

export type ValueTest = (value: unknown) => boolean

/**
 * An empty text isn't absent, which keeps the "null" and "empty" modes and choices apart.
 */
const isAbsent = (value: unknown) => value === null || value === undefined

function textTest({ value, mode = 'contains' }: TextFilter): ValueTest {
  const needle = foldAccents(value)
  switch (mode) {
    case 'null':
      return isAbsent
    case 'not_null':
      return (cell) => !isAbsent(cell)
    case 'empty':
      return (cell) => cellText(cell).trim() === ''
    case 'not_empty':
      return (cell) => cellText(cell).trim() !== ''
    case 'contains':
      return (cell) => foldAccents(cellText(cell)).includes(needle)
  }
}

/** The values that a choice filter names. */
export function chosenValues({ value, values }: SelectFilter): readonly string[] {
  // An empty list of values is kept and matches nothing, while an empty single value means that
  // nothing was chosen, which leaves the filter inactive.
  return values ?? (value === '' || value === ANY_CHOICE ? [] : [value])
}

const holdsEmptyText = (cell: unknown) => cell === '' || (Array.isArray(cell) && cell.includes(''))

function selectTest(filter: SelectFilter): ValueTest {
  // Cells are compared without the blanks around them.
  const chosen = new Set(chosenValues(filter).flatMap((value) => [value, value.trim() || value]))
  return (cell) => {
    if (chosen.has(NULL_CHOICE) && isAbsent(cell)) return true
    if (chosen.has('') && holdsEmptyText(cell)) return true
    const texts = choiceTexts(cell)
    // A listed choice may be nothing but blanks.
    if (texts.length === 0) return chosen.has(EMPTY_CHOICE) || (typeof cell === 'string' && chosen.has(cell))
    // One matching text is enough for a cell that holds several.
    return chosen.has(NOT_EMPTY_CHOICE) || texts.some((text) => chosen.has(text))
  }
}

const readNumber = (cell: unknown) =>
  typeof cell === 'number' ? (isFiniteNumber(cell) ? cell : undefined) : readNumberIn(cellText(cell))

function numberTest({ min, max, op }: NumberFilter): ValueTest {
  const isEmpty = (cell: unknown) => cellText(cell).trim() === ''
  if (op === 'empty') return isEmpty
  if (op === 'not_empty') return (cell) => !isEmpty(cell)
  return (cell) => {
    const number = readNumber(cell)
    // A cell without a readable number fails even "ne". Negating the filter turns that into a
    // pass.
    if (number === undefined) return false
    switch (op) {
      case 'ne':
        return number !== min
      case 'gt':
        // "gt" looks at min alone and "lt" at max alone, both without the bound itself. The
        // default range takes in both ends.
        return min === undefined || number > min
      case 'lt':
        return max === undefined || number < max
      default:
        return (min === undefined || number >= min) && (max === undefined || number <= max)
    }
  }
}

function dateTest(filter: DateFilter): ValueTest {
  const { since, until } = resolveTimeWindow(filter)
  const momentOf = momentReader()
  // A bound that is no date compares with nothing, and so lets no row through.
  const [from = Number.NaN, to = Number.NaN] = [since, until].map(momentOf)
  return (cell) => {
    const moment = momentOf(cell)
    // The window takes in its start and leaves out its end. Whether a bound is there is asked of
    // since and until, because comparing with a NaN in from or to would fail each cell.
    return moment !== undefined && (since === undefined || moment >= from) && (until === undefined || moment < to)
  }
}

const isNo = (text: string) => /^(?:false|no|0)?$/i.test(text.trim())
/**
 * Only strings are read as words: "No" and "0" are no, "off" is yes. Other values go by
 * truthiness, so null is no and an empty list is yes.
 */
const isYes = (cell: unknown) => (typeof cell === 'string' ? !isNo(cell) : Boolean(cell))

function kindTest(filter: ColumnFilter): ValueTest {
  switch (filter.kind) {
    case 'text':
      return textTest(filter)
    case 'select':
      return selectTest(filter)
    case 'boolean':
      return (cell) => isYes(cell) === filter.value
    case 'number':
      return numberTest(filter)
    case 'date':
      return dateTest(filter)
  }
}

/** Whether the filter narrows anything. Where it doesn't, its column isn't marked as filtered. */
export function columnFilterActive(filter: ColumnFilter | undefined): boolean {
  switch (filter?.kind) {
    case undefined:
      return false
    case 'text':
      // Modes such as "empty" need no value, so they count even when it is blank.
      return filter.value.trim() !== '' || (filter.mode ?? 'contains') !== 'contains'
    case 'select':
      return filter.values !== undefined || chosenValues(filter).length > 0
    case 'boolean':
      return true
    case 'number':
      return filter.op === 'empty' || filter.op === 'not_empty' || filter.min !== undefined || filter.max !== undefined
    case 'date': {
      const { since, until } = resolveTimeWindow(filter)
      return since !== undefined || until !== undefined
    }
  }
}

/** The test of a filter, readied once for many cells. A filter that isn't active lets every row through. */
export function columnFilterTest(filter: ColumnFilter): ValueTest {
  // This has to come before the negation, or a negated text filter with nothing typed would hide
  // each row.
  if (!columnFilterActive(filter)) return () => true
  const test = kindTest(filter)
  return 'negated' in filter && filter.negated ? (value) => !test(value) : test
}

export const columnFilterMatches = (value: unknown, filter: ColumnFilter): boolean => columnFilterTest(filter)(value)
