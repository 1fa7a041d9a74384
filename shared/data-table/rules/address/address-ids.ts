// Which tables of the page keep their state in its address, and under which ids.
import { globalSlot } from '@quendal/kit/global-slot'
import { pageAddress, pageParams, writeAddressParams } from './page-address'

/** What the keys of all tables begin with. */
export const ANY_TABLE = 'table.'

export const tableKey = (id: string, name: string): string => `${ANY_TABLE}${id}.${name}`

const held = () => globalSlot('quendal.data-table.address-ids', () => new Set<string>())

export const isAddressIdHeld = (id: string): boolean => held().has(id)

/** Holds the id for one table. The answered function lets go of it. */
export function holdAddressId(id: string): () => void {
  held().add(id)
  return () => void held().delete(id)
}

/** The address id that a table's own id gives; the empty text when it gives none. */
export const automaticAddressId = (tableId: string): string => tableId.trim().replace(/[^a-z\d_-]/gi, '-')

/** The id, or the first free one after it: "orders", "orders-2", "orders-3". */
export function freeAddressId(id: string): string {
  let [free, count] = [id, 1]
  while (isAddressIdHeld(free)) free = `${id}-${++count}`
  return free
}

export const pagePath = (): string => pageAddress().replace(/[?#].*$/s, '')

/**
 * Takes a table's keys out of the address once it has gone. One that was only drawn anew holds its id again by then. On
 * another path than the table's own they stay: a link has carried them there, to lead back to the same table.
 */
export function clearAddressStateLater(id: string, ownPath: string): void {
  setTimeout(() => {
    if (isAddressIdHeld(id) || pagePath() !== ownPath) return
    const keys = [...pageParams().keys()].filter((key) => key.startsWith(tableKey(id, '')))
    writeAddressParams(Object.fromEntries(keys.map((key) => [key, null])), 'replace')
  })
}
