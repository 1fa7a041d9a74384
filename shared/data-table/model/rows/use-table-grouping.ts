/*
 * Makes one list of column ids from the host's grouping settings, and holds here which groups are
 * folded and whether the grouped column shows.
 */
import type { GroupingSettings } from '@quendal/data-table/model/settings/grouping-settings'
import type { TableGrouping } from '@quendal/data-table/model/table-base'
import { useMemo, useState } from 'react'

const NONE: ReadonlySet<string> = new Set()
const MOST_FURTHER_LEVELS = 2

/** By which columns the rows are grouped, and which groups are folded. */
export function useTableGrouping<Row>(settings: GroupingSettings<Row> | undefined): TableGrouping {
  const { columnId, thenColumnIds, onShowColumnChange } = settings ?? {}
  const [collapsed, setCollapsed] = useState(NONE)
  const [showsColumn, setShowsColumn] = useState(false)
  // Further columns count only after a first one: with one and four further ids, three remain.
  const ids = columnId ? [columnId, ...(thenColumnIds ?? []).slice(0, MOST_FURTHER_LEVELS)] : []
  const key = JSON.stringify(ids)
  // Parsed from text, the array stays the same one until an id changes, even when the host hands
  // in a new array at every draw.
  const columnIds = useMemo((): readonly string[] => JSON.parse(key), [key])
  return {
    columnIds,
    collapsed,
    setCollapsed,
    toggle: (group) =>
      setCollapsed((before) =>
        before.has(group) ? new Set([...before].filter((other) => other !== group)) : new Set(before).add(group),
      ),
    showsColumn,
    setShowsColumn(shows) {
      setShowsColumn(shows)
      onShowColumnChange?.(shows)
    },
  }
}
