/** How many unchanged items stay visible on each side of a change. */
const FOLD_CONTEXT_LINES = 3

/** What a list shows: an item by its index, or the items from an index on as one fold. */
export type DisplayEntry = { item: number } | { foldedFrom: number; count: number }

/** Folds what is far from every change, but for the folds that were opened. Each is named by its first item. */
export function foldedEntries(changed: readonly boolean[], opened: ReadonlySet<number>): DisplayEntry[] {
  const isVisible = new Uint8Array(changed.length)
  changed.forEach((isChanged, item) => {
    if (isChanged) isVisible.fill(1, Math.max(0, item - FOLD_CONTEXT_LINES), item + FOLD_CONTEXT_LINES + 1)
  })
  const entries: DisplayEntry[] = []
  for (let item = 0; item < changed.length; ) {
    let end = item
    while (end < changed.length && !isVisible[end]) end++
    if (end > item && !opened.has(item)) entries.push({ foldedFrom: item, count: end - item })
    else for (let shown = item; shown < Math.max(end, item + 1); shown++) entries.push({ item: shown })
    item = Math.max(end, item + 1)
  }
  return entries
}

/** The first item of each stretch of changes. */
export const changeStarts = (changed: readonly boolean[]): number[] =>
  changed.flatMap((isChanged, item) => (isChanged && !changed[item - 1] ? [item] : []))

/** The change before or after the one at the cursor, which is -1 at first; around the ends it goes on. */
export function stepCursor(cursor: number, step: 1 | -1, count: number): number {
  if (step === 1) return (cursor + 1) % count
  return cursor <= 0 ? count - 1 : cursor - 1
}
