import { useOwnStore, useStored } from '@quendal/data-table/model/live/stores'
import { type HeldPlace, keepHeld, placeOf } from '@quendal/data-table/rules/grouping/held-rows'
import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useMemo } from 'react'

type Entries<Row> = readonly RowEntry<Row>[]
type Held<Row> = ReadonlyMap<string, HeldPlace<RowEntry<Row>>>

type RowNow<Row> = (id: string) => Row | undefined

/** Gives the same entries again for the same held rows. */
function keeperOf<Row>(entries: Entries<Row>, rowNow: RowNow<Row>) {
  /** A row that has left the entries still shows what was changed in it. */
  const asNow = (place: HeldPlace<RowEntry<Row>>) => {
    const { entry } = place
    return entry.kind === 'row' ? { ...place, entry: { ...entry, row: rowNow(entry.id) ?? entry.row } } : place
  }
  let last: { readonly held: Held<Row>; readonly kept: Entries<Row> } | undefined
  return (held: Held<Row>) => {
    if (last?.held !== held) {
      last = { held, kept: keepHeld(entries, new Map([...held].map(([key, place]) => [key, asNow(place)]))) }
    }
    return last.kept
  }
}

/** The entries, of which some rows keep their place while somebody changes them. */
export function useHeldRows<Row>(entries: Entries<Row>, rowNow: RowNow<Row>) {
  const held = useOwnStore((): Held<Row> => new Map())
  // Most rows stay where they are while they are changed. The table isn't drawn anew for holding them.
  const keep = useMemo(() => keeperOf(entries, rowNow), [entries, rowNow])
  const kept = useStored(held, keep)
  const latestKeep = useLatestRef(keep)
  const hold = useCallback(
    (rowId: string) => {
      // Another row may have been let go just now, which isn't drawn yet.
      const shown = latestKeep.current(held.get())
      const entry = shown.find((other) => other.kind === 'row' && other.id === rowId)
      const place = entry && placeOf(shown, entry.key)
      if (!place) return () => {}
      const { key } = place.entry
      // Two editors may lie in one row, and it stays until both have closed.
      const mark = { ...place }
      held.set(new Map(held.get()).set(key, mark))
      return () => {
        if (held.get().get(key) !== mark) return
        held.set(new Map([...held.get()].filter(([other]) => other !== key)))
      }
    },
    [held, latestKeep],
  )
  return { entries: kept, hold }
}
