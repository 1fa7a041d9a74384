import { compareSortKeys, type SortKey, sortKeyOf, sortRows } from '@quendal/design-system/rows/sort-rows'
import { ROWS_PER_STEP, type Steps } from '@quendal/kit/run-in-slices'

const MOST_KEPT_KEYS = 20_000

/** One key for each value: many rows share a state, a client or a day. */
function keyReader(): (value: unknown) => SortKey {
  const kept = new Map<unknown, SortKey>()
  return (value) => {
    if (typeof value === 'object' && value !== null) return sortKeyOf(value)
    const key = kept.get(value) ?? sortKeyOf(value)
    if (kept.size < MOST_KEPT_KEYS) kept.set(value, key)
    return key
  }
}

/**
 * The same as `sortRows`, with pauses. Runs of a few rows are sorted, then merged. What moves are places in the list: a
 * million small objects would keep the page busy with clearing up.
 */
export function* sortSteps<Row>(
  rows: readonly Row[],
  readValue: (row: Row) => unknown,
  direction: 'asc' | 'desc',
): Steps<readonly Row[]> {
  if (rows.length <= ROWS_PER_STEP) return sortRows(rows, readValue, direction)
  const keyOf = keyReader()
  const keys: SortKey[] = []
  let places = new Uint32Array(rows.length)
  /** Below zero where the first comes before the other. Equal ones stay as they came. */
  const compare = (one: number, other: number) => {
    const [first, second] = [keys[one], keys[other]]
    return (first && second && first !== second && compareSortKeys(first, second, direction)) || one - other
  }

  for (let from = 0; from < rows.length; from += ROWS_PER_STEP) {
    const run = places.subarray(from, from + ROWS_PER_STEP)
    for (const [at, row] of rows.slice(from, from + ROWS_PER_STEP).entries()) {
      keys.push(keyOf(readValue(row)))
      run[at] = from + at
    }
    run.sort(compare)
    yield
  }

  let merged = new Uint32Array(rows.length)
  for (let length = ROWS_PER_STEP; length < rows.length; length *= 2) {
    for (let from = 0; from < rows.length; from += length * 2) {
      const [middle, end] = [Math.min(from + length, rows.length), Math.min(from + length * 2, rows.length)]
      let [left, right] = [from, middle]
      for (let at = from; at < end; at++) {
        const [one = 0, other = 0] = [places[left], places[right]]
        const takesLeft = right >= end || (left < middle && compare(one, other) < 0)
        merged[at] = takesLeft ? one : other
        if (takesLeft) left++
        else right++
        if (at % ROWS_PER_STEP === 0) yield
      }
    }
    ;[places, merged] = [merged, places]
  }

  const sorted: Row[] = []
  for (const place of places) {
    sorted.push(rows[place] as Row)
    if (sorted.length % (ROWS_PER_STEP * 10) === 0) yield
  }
  return sorted
}
