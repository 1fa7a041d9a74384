import {
  automaticAddressId,
  clearAddressStateLater,
  freeAddressId,
  holdAddressId,
  isAddressIdHeld,
  pagePath,
} from '@quendal/data-table/rules/address/address-ids'
import { useLayoutEffect, useState } from 'react'

// Ids are held from the layout on: a table that goes lets go of its id only then, and the one in its place may have it.

/**
 * The id under which a table without one of its own keeps its state in the address; the empty text when its name gives
 * none. The state goes with the table.
 */
export function useAutomaticAddressId(tableId: string | undefined): string {
  const base = automaticAddressId(tableId ?? '')
  const resolve = () => ({ base, id: base && freeAddressId(base) })
  const [kept, setKept] = useState(resolve)
  useLayoutEffect(() => {
    if (!base) return
    const id = freeAddressId(base)
    const letGo = holdAddressId(id)
    // Once the table goes, the person may be on another path already.
    const path = pagePath()
    setKept((before) => (before.base === base && before.id === id ? before : { base, id }))
    if (id !== base) {
      console.warn(
        `[OrvekDataTable] Two tables on this page share tableId "${tableId}"; this one keeps its view under "${id}". Give each a unique tableId.`,
      )
    }
    return () => {
      letGo()
      clearAddressStateLater(id, path)
    }
  }, [base, tableId])
  return kept.base === base ? kept.id : resolve().id
}

/** Holds the id that a host gave its table. Two tables can't share one, since each would undo the other. */
export function useExplicitAddressId(id: string): void {
  useLayoutEffect(() => {
    if (isAddressIdHeld(id)) {
      throw new Error(`Duplicate OrvekDataTable urlState.id "${id}" on one page. Give every table a unique stable id.`)
    }
    return holdAddressId(id)
  }, [id])
}
