/** What becomes of the lines of one change: two that belong together, or one that stands alone. */
type ChangedLines =
  | { type: 'pair'; oldIndex: number; newIndex: number }
  | { type: 'removed'; oldIndex: number }
  | { type: 'added'; newIndex: number }

/** Up to here, all lines of a change are compared with each other. */
const MAX_PAIRING_CELLS = 400

/**
 * Pairs the removed lines of one change with its added ones, so that as many as can be stand beside a line they
 * resemble. What lies between two such pairs is paired in order. Without `similar`, all lines are.
 */
export function pairChangedLines(
  removed: readonly number[],
  added: readonly number[],
  similar?: (oldIndex: number, newIndex: number) => boolean,
): ChangedLines[] {
  const cells = removed.length * added.length
  if (!similar || cells <= 1 || cells > MAX_PAIRING_CELLS) return pairInOrder(removed, added)

  const alike = removed.map((oldIndex) => added.map((newIndex) => similar(oldIndex, newIndex)))
  const pairsFrom = mostPairs(alike, added.length)
  const most = (r: number, a: number) => pairsFrom[r]?.[a] ?? 0
  const output: ChangedLines[] = []
  let pendingRemoved: number[] = []
  let pendingAdded: number[] = []
  const flush = () => {
    output.push(...pairInOrder(pendingRemoved, pendingAdded))
    pendingRemoved = []
    pendingAdded = []
  }
  let r = 0
  let a = 0
  for (;;) {
    const oldIndex = removed[r]
    const newIndex = added[a]
    if (oldIndex === undefined || newIndex === undefined) break
    if (alike[r]?.[a] && most(r, a) === 1 + most(r + 1, a + 1)) {
      flush()
      output.push({ type: 'pair', oldIndex, newIndex })
      r++
      a++
    } else if (most(r + 1, a) === most(r, a)) {
      pendingRemoved.push(oldIndex)
      r++
    } else {
      pendingAdded.push(newIndex)
      a++
    }
  }
  pendingRemoved.push(...removed.slice(r))
  pendingAdded.push(...added.slice(a))
  flush()
  return output
}

/** For each pair of endings, how many similar pairs they can hold without crossing. */
function mostPairs(alike: readonly (readonly boolean[])[], addedCount: number): number[][] {
  const most = Array.from({ length: alike.length + 1 }, () => new Array<number>(addedCount + 1).fill(0))
  for (let r = alike.length - 1; r >= 0; r--) {
    const row = most[r] ?? []
    const below = most[r + 1] ?? []
    for (let a = addedCount - 1; a >= 0; a--) {
      row[a] = alike[r]?.[a] ? 1 + (below[a + 1] ?? 0) : Math.max(below[a] ?? 0, row[a + 1] ?? 0)
    }
  }
  return most
}

function pairInOrder(removed: readonly number[], added: readonly number[]): ChangedLines[] {
  const output: ChangedLines[] = []
  for (let k = 0; k < Math.max(removed.length, added.length); k++) {
    const oldIndex = removed[k]
    const newIndex = added[k]
    if (oldIndex !== undefined && newIndex !== undefined) output.push({ type: 'pair', oldIndex, newIndex })
    else if (oldIndex !== undefined) output.push({ type: 'removed', oldIndex })
    else if (newIndex !== undefined) output.push({ type: 'added', newIndex })
  }
  return output
}
