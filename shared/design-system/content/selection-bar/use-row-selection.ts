import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useMemo, useState } from 'react'

export interface RowSelection<Row = unknown, Key = string | number> {
  /** The ticked ones, in the order of the list. */
  readonly rows: readonly Row[]
  has(key: Key): boolean
  toggle(key: Key): void
  /** Unticks all when all are ticked, else ticks all. */
  toggleAll(): void
  setMany(keys: Iterable<Key>, on: boolean): void
  clear(): void
  readonly allSelected: boolean
  readonly someSelected: boolean
  /** Rows are being chosen, even if none is ticked yet. */
  readonly selecting: boolean
  start(): void
}

interface Ticks<Key> {
  readonly resetKey: unknown
  readonly keys: ReadonlySet<Key>
  readonly started: boolean
}

interface RowSelectionOptions {
  /** Keeps the ticks of rows that are missing, as they are in a list that loads anew. */
  holdWhileLoading?: boolean
}

/** Which rows of a list are ticked. With another `resetKey` it is another list, and none is. */
export function useRowSelection<Row, Key extends string | number>(
  rows: readonly Row[],
  keyOf: (row: Row) => Key,
  resetKey?: unknown,
  { holdWhileLoading = false }: RowSelectionOptions = {},
): RowSelection<Row, Key> {
  const [kept, setTicks] = useState<Ticks<Key>>(() => ({ resetKey, keys: new Set(), started: false }))
  const isSameList = Object.is(kept.resetKey, resetKey)
  let ticks = isSameList ? kept : { resetKey, keys: new Set<Key>(), started: false }

  const present = new Set<Key>()
  const ticked =
    ticks.keys.size === 0
      ? []
      : rows.filter((row) => {
          const key = keyOf(row)
          const isTicked = ticks.keys.has(key)
          if (isTicked) present.add(key)
          return isTicked
        })
  if (isSameList && !holdWhileLoading && present.size < ticks.keys.size) ticks = { ...ticks, keys: present }
  if (ticks !== kept) setTicks(ticks)

  const latest = useLatestRef({ rows, keyOf })
  const actions = useMemo(() => {
    const change = (next: (keys: ReadonlySet<Key>) => ReadonlySet<Key>) =>
      setTicks((now) => ({ ...now, keys: next(now.keys) }))
    const setMany = (keys: Iterable<Key>, on: boolean) =>
      change((now) => (on ? now.union(new Set(keys)) : now.difference(new Set(keys))))
    return {
      toggle: (key: Key) => change((now) => now.symmetricDifference(new Set([key]))),
      setMany,
      tickAll: () => change(() => new Set(latest.current.rows.map(latest.current.keyOf))),
      clear: () => setTicks((now) => ({ ...now, keys: new Set(), started: false })),
      start: () => setTicks((now) => ({ ...now, started: true })),
    }
  }, [latest])

  const allSelected = rows.length > 0 && ticked.length === rows.length
  const { tickAll, ...others } = actions
  return {
    ...others,
    rows: ticked,
    has: (key) => present.has(key),
    toggleAll: allSelected ? actions.clear : tickAll,
    allSelected,
    someSelected: ticked.length > 0 && !allSelected,
    selecting: ticks.started || ticked.length > 0,
  }
}
