/*
 * Turns a table's settings into those it is drawn from. Where `drill` holds a config, `useDrill`
 * answers it, the rows and columns are narrowed, and the finished state takes the config's place.
 * Settings without a drill, or with one that is a state already, come back as the same object.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { isDrillState } from '@quendal/data-table/rules/drill/drill-config'
import { useMemo } from 'react'
import { drilledRows, drillSourceOf, withDrilledRows } from './drill-step'
import { useDrill } from './use-drill'

/** Answers the table's drill, and leaves it the rows and columns of the group that is shown. */
export function useDrilledSettings<Row>(settings: OrvekDataTableProps<Row>): OrvekDataTableProps<Row> {
  const { drill: given, columns } = settings
  const own = given && !isDrillState(given) ? given : undefined
  const allRows = drilledRows(settings)
  // A hook can't be skipped, so without a config `useDrill` still runs, and `enabled: false` has
  // it work on an empty list.
  const config = useMemo(
    () => ({
      ...own,
      source: own?.source ?? drillSourceOf(settings),
      rows: allRows,
      columns,
      enabled: own !== undefined,
    }),
    [settings, own, allRows, columns],
  )
  const { drill, rows, narrow, refusal, hiddenColumns } = useDrill(config)
  const narrowed = useMemo(
    () => (own ? withDrilledRows(settings, { rows, narrow, hiddenColumns, refusal }) : settings),
    [own, settings, rows, narrow, hiddenColumns, refusal],
  )
  return useMemo(() => (own ? { ...narrowed, drill } : narrowed), [own, narrowed, drill])
}
