import { compareSortKeys, type SortKey, sortKeyOf, sortRows } from '@quendal/design-system/rows/sort-rows'
import { ROWS_PER_STEP, type Steps } from './steps'

interface Keyed<Row> {
  readonly row: Row
  readonly key: SortKey
}

function* merge<Row>(
  one: readonly Keyed<Row>[],
  other: readonly Keyed<Row>[],
  direction: 'asc' | 'desc',
): Steps<readonly Keyed<Row>[]> {
  const merged: Keyed<Row>[] = []
  let [left, right] = [0, 0]
  while (left < one.length || right < other.length) {
    const [first, second] = [one[left], other[right]]
    // Equal ones stay as they came.
    if (first && (!second || compareSortKeys(first.key, second.key, direction) <= 0)) {
      merged.push(first)
      left++
    } else if (second) {
      merged.push(second)
      right++
    }
    if (merged.length % ROWS_PER_STEP === 0) yield
  }
  return merged
}

/** The same as `sortRows`, with pauses. */
export function* sortSteps<Row>(
  rows: readonly Row[],
  readValue: (row: Row) => unknown,
  direction: 'asc' | 'desc',
): Steps<readonly Row[]> {
  if (rows.length <= ROWS_PER_STEP) return sortRows(rows, readValue, direction)
  let runs: (readonly Keyed<Row>[])[] = []
  for (let from = 0; from < rows.length; from += ROWS_PER_STEP) {
    const run = rows.slice(from, from + ROWS_PER_STEP).map((row) => ({ row, key: sortKeyOf(readValue(row)) }))
    runs.push(run.sort((one, other) => compareSortKeys(one.key, other.key, direction)))
    yield
  }
  while (runs.length > 1) {
    const longer: (readonly Keyed<Row>[])[] = []
    for (let at = 0; at < runs.length; at += 2) longer.push(yield* merge(runs[at] ?? [], runs[at + 1] ?? [], direction))
    runs = longer
  }
  return (runs[0] ?? []).map(({ row }) => row)
}
