import { tableKey } from '@quendal/data-table/rules/address/address-ids'
import type { AddressUpdates } from '@quendal/data-table/rules/address/page-address'
import { useEffect, useRef, useState } from 'react'

/** Parameters that aren't kept in the address, and their setter. */
export type HeldParams = readonly [URLSearchParams, (params: URLSearchParams) => void]

interface HeldOptions {
  readonly held?: boolean
  readonly heldState?: HeldParams
  readonly initialSearch?: string
  onSearchChange?(search: string): void
}

/** A table's parameters in memory; nothing for a table that keeps them in the address. */
export function useHeldParams(tableId: string, options: HeldOptions) {
  const { held = false, heldState, initialSearch, onSearchChange } = options
  const searchKey = tableKey(tableId, 'q')
  const own = useState(() => new URLSearchParams(initialSearch ? { [searchKey]: initialSearch } : {}))
  const [params, setParams] = heldState ?? own
  // Two changes in one turn come before the next drawing.
  const latest = useRef(params)
  useEffect(() => {
    latest.current = params
  }, [params])
  if (!held) return undefined
  return {
    params,
    now: () => latest.current,
    write(updates: AddressUpdates) {
      const before = latest.current
      const after = new URLSearchParams(before)
      for (const [key, text] of Object.entries(updates)) {
        if (text) after.set(key, text)
        else after.delete(key)
      }
      latest.current = after
      setParams(after)
      const search = after.get(searchKey) ?? ''
      if (search !== (before.get(searchKey) ?? '')) onSearchChange?.(search)
    },
  }
}
