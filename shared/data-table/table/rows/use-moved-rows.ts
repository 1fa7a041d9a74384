import type { TableRows } from '@quendal/data-table/model/table-base'
import { MovedPlaces } from '@quendal/kit/moved-places'
import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react'

/**
 * To be given every press in the rows. One does nothing that was meant for the row which stood there before: what others add comes
 * at any moment, and a switch saves itself.
 */
export function useMovedRows({ entries, loaded }: Pick<TableRows<unknown>, 'entries' | 'loaded'>) {
  const [moved] = useState(() => new MovedPlaces<string>())
  const before = useRef({ keys: [] as readonly string[], loaded })
  useLayoutEffect(() => {
    const keys = entries.map(({ key }) => key)
    // Whoever sorts or folds them sees what moves.
    if (before.current.loaded !== loaded) moved.note(before.current.keys, keys)
    before.current = { keys, loaded }
  }, [entries, loaded, moved])
  return (event: MouseEvent) => {
    const { target, nativeEvent } = event
    const row = target instanceof Element ? target.closest<HTMLElement>('[data-orvek-row-key]') : null
    if (moved.isForOther(nativeEvent, row?.dataset.orvekRowKey)) event.stopPropagation()
  }
}
