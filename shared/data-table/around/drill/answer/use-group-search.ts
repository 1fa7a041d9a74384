import { TEXT_PARAM, useAddressParam } from '@quendal/data-table/model/address/use-address-params'
import { tableKey } from '@quendal/data-table/rules/address/address-ids'
import { writeAddressParams } from '@quendal/data-table/rules/address/page-address'
import { useEffect, useState } from 'react'

/** No address has such a key. */
const NO_KEY = '\u0000'

/** By key, the texts that are about to leave the address. An answer that comes back at once keeps its own. */
const leaving = new Map<string, ReturnType<typeof setTimeout>>()

/** The text that is searched among the groups: in the address for as long as they are shown, if that has an id. */
export function useGroupSearch(urlStateId: string | undefined) {
  const [own, setOwn] = useState('')
  const key = urlStateId === undefined ? undefined : tableKey(urlStateId, 'gq')
  const [inAddress, setInAddress] = useAddressParam(key ?? NO_KEY, TEXT_PARAM)
  useEffect(() => {
    if (key === undefined) return
    clearTimeout(leaving.get(key))
    const path = location.pathname
    return () => {
      const timer = setTimeout(() => {
        leaving.delete(key)
        // Whoever went to another page finds the text again on the way back.
        if (location.pathname === path) writeAddressParams({ [key]: null }, 'replace')
      })
      leaving.set(key, timer)
    }
  }, [key])
  if (key === undefined) return [own, setOwn] as const
  return [inAddress, (text: string) => setInAddress(text, { history: 'replace' })] as const
}
