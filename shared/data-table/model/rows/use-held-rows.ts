import { type HeldPlace, keepHeld, placeOf } from '@quendal/data-table/rules/grouping/held-rows'
import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useMemo, useState } from 'react'

/** The entries, of which some rows keep their place while somebody changes them. */
export function useHeldRows<Row>(entries: readonly RowEntry<Row>[]) {
  const [held, setHeld] = useState<ReadonlyMap<string, HeldPlace<RowEntry<Row>>>>(new Map())
  const kept = useMemo(() => keepHeld(entries, held), [entries, held])
  const latest = useLatestRef(kept)
  const hold = useCallback(
    (rowId: string) => {
      const entry = latest.current.find((other) => other.kind === 'row' && other.id === rowId)
      const place = entry && placeOf(latest.current, entry.key)
      if (!place) return () => {}
      const { key } = place.entry
      // Two editors may lie in one row, and it stays until both have closed.
      const mark = { ...place }
      setHeld((before) => new Map(before).set(key, mark))
      return () =>
        setHeld((before) =>
          before.get(key) === mark ? new Map([...before].filter(([other]) => other !== key)) : before,
        )
    },
    [latest],
  )
  return { entries: kept, hold }
}
