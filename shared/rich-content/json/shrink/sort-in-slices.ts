/*
 * Sorts a long list as a generator that yields between runs and now and then within a merge, so
 * other work can go on. The runs are merged in pairs until one is left.
 */
import type { Slices } from '../../source/json-text/format'

const SORTED_AT_ONCE = 1000

type Compare<Item> = (one: Item, other: Item) => number

/** As `toSorted`, in pieces of a few milliseconds: short runs are sorted, and then merged. */
export function* sortInSlices<Item>(items: readonly Item[], compare: Compare<Item>): Slices<readonly Item[]> {
  let runs: (readonly Item[])[] = []
  for (let at = 0; at < items.length; at += SORTED_AT_ONCE) {
    // The slice is a copy, so the caller's list keeps its order.
    runs.push(items.slice(at, at + SORTED_AT_ONCE).sort(compare))
    yield
  }
  while (runs.length > 1) {
    const merged: (readonly Item[])[] = []
    for (let at = 0; at < runs.length; at += 2) merged.push(yield* merge(runs[at] ?? [], runs[at + 1] ?? [], compare))
    runs = merged
  }
  return runs[0] ?? []
}

function* merge<Item>(ones: readonly Item[], others: readonly Item[], compare: Compare<Item>): Slices<readonly Item[]> {
  const merged: Item[] = []
  let [from, start] = [0, 0]
  while (from < ones.length && start < others.length) {
    const [one, other] = [ones[from] as Item, others[start] as Item]
    // On a tie the item of the earlier run goes first, which keeps equal items in their old order.
    const isFirst = compare(one, other) <= 0
    merged.push(isFirst ? one : other)
    if (isFirst) from++
    else start++
    if (merged.length % SORTED_AT_ONCE === 0) yield
  }
  return merged.concat(ones.slice(from), others.slice(start))
}
