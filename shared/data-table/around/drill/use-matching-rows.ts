/*
 * Gives the rows that pass the table's search and filters. Mostly that is the table's own finished
 * result. Only where the drill brings rows of its own and a filter is on are those matched here,
 * with the table's columns and search options.
 */
import { useTable } from '@quendal/data-table/model/table-model'
import type { DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { matchSteps } from '@quendal/data-table/rules/search/match-rows'
import { runAtOnce } from '@quendal/kit/run-in-slices'
import { useMemo } from 'react'

/** The rows that match the table's own search and filters, with those of the time before where they are compared. */
export function useMatchingRows<Row>({ rows: compared }: DrillState<Row>): readonly Row[] {
  const { rows, query, columns, settings } = useTable<Row>()
  const { toolbar, getRowId } = settings
  const { isFiltered, state } = query
  const { matching } = rows
  const all = columns.all
  return useMemo(() => {
    if (!compared || !isFiltered) return matching
    // Only a list of scopes is passed on; any other form of the setting counts as none given.
    const scopes = Array.isArray(toolbar?.searchScopes) ? toolbar.searchScopes : undefined
    const options = { rowId: getRowId, anyOfIds: toolbar?.anyOf?.columnIds, roles: toolbar?.searchRoles, scopes }
    return runAtOnce(matchSteps(compared, all, { ...state, sort: null }, options))
  }, [compared, isFiltered, matching, all, state, toolbar, getRowId])
}
