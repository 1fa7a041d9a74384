/*
 * Gives a table the host's selection or one kept in local state. The kept ids are stored with the
 * key of their table, so that ids ticked under one key don't carry over to another.
 */
import type { SelectionSettings } from '@quendal/data-table/model/settings/selection-settings'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { useMemo, useState } from 'react'

const NO_IDS: readonly string[] = []

/** The host's selection, or one that the table keeps for itself; false where no rows can be ticked. */
export function useOwnSelection<Row>(settings: OrvekDataTableProps<Row>): false | SelectionSettings<Row> {
  const { selection, copy, data, query, tableId, urlState } = settings
  const key = tableId ?? (urlState ? urlState.id : undefined)
  const [own, setOwn] = useState({ key, selectedIds: NO_IDS })
  const hasRows = query?.mode === 'controlled-append' || data != null
  // Setting state while drawing makes React draw again at once, before children get the old ids.
  // The length check ends the round: without rows and without ids nothing is set.
  if (selection === undefined && (own.key !== key || (!hasRows && own.selectedIds.length > 0))) {
    setOwn({ key, selectedIds: NO_IDS })
  }
  const ownSelection = useMemo(
    () => ({
      selectedIds: own.selectedIds,
      onSelectedIdsChange: (selectedIds: readonly string[]) => setOwn({ key, selectedIds }),
    }),
    [own, key],
  )
  return selection ?? (copy === false ? false : ownSelection)
}
