import type { SelectionSettings } from '@quendal/data-table/model/settings/selection-settings'
import type { TableBase } from '@quendal/data-table/model/table-base'
import { useState } from 'react'

/** How many rows match, also those that never came; nothing where nobody knows. */
function matchingTotal<Row>({ settings: { query }, query: asked, rows }: TableBase<Row>): number | undefined {
  if (query?.mode === 'controlled') return Math.max(0, query.totalItems)
  // The table has searched only what has come.
  if (query?.mode === 'controlled-append') {
    return asked.isFiltered && asked.answeredBy === 'client' ? undefined : query.pagination.totalItems
  }
  return rows.matching.length
}

/**
 * Whether every row that matches is selected. The table's own word on it holds as long as the same rows match: with other
 * filters or another total it would select what nobody has seen.
 */
export function useAllMatching<Row>(table: TableBase<Row>, settings: SelectionSettings<Row> | undefined) {
  const total = matchingTotal(table)
  const { search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters } = table.query.state
  const asked = [search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters]
  const signature = JSON.stringify([table.settings.tableId, settings?.scopeKey, total, asked])
  const [chosenFor, setChosenFor] = useState<string>()
  const isHosts = settings !== undefined && 'allMatching' in settings
  const isWanted = isHosts ? settings.allMatching === true : chosenFor === signature
  const isOn = isWanted && total !== undefined && (settings?.selectedIds.length ?? 0) > 0

  const turn = (next: boolean) => {
    if (next === isOn) return
    if (!isHosts) setChosenFor(next ? signature : undefined)
    settings?.onAllMatchingChange?.(next)
  }
  return { isOn, total, turnOn: () => turn(true), turnOff: () => turn(false) }
}
