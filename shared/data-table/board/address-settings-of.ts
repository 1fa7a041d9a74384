import type { AddressSettings } from '@quendal/data-table/model/settings/address-settings'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { automaticAddressId } from '@quendal/data-table/rules/address/address-ids'

interface AddressChoice {
  readonly settings: AddressSettings
  /** The table found the id itself, so it makes way for another table with the same one. */
  readonly isAutomatic: boolean
}

/** How the table keeps its view in the page's address; nothing where it doesn't. */
export function addressChoiceOf<Row>(
  settings: OrvekDataTableProps<Row>,
  /** As the host gave them. */
  props: object,
  isNested: boolean,
): AddressChoice | undefined {
  const { urlState, tableId, query, defaultSort } = settings
  if (urlState === false) return undefined
  if (urlState) return { settings: urlState, isAutomatic: false }
  const id = isNested || (query && query.mode !== 'local') ? '' : automaticAddressId(tableId ?? '')
  if (!id) return undefined
  // A host that has a say in which row is open keeps that itself, also while none is.
  const address = { id, defaultSort, selectedRow: !('selectedId' in props), windowRow: !('windowRowId' in props) }
  return { settings: address, isAutomatic: true }
}
