import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { useTable } from '@quendal/data-table/model/table-model'
import { isDrillState } from '@quendal/data-table/rules/drill/drill-config'
import type { DrillState } from '@quendal/data-table/rules/drill/drill-state'

/** The drill of a table's settings, once it is answered. */
const drillOf = <Row>({ drill }: Pick<OrvekDataTableProps<Row>, 'drill'>): DrillState<Row> | undefined =>
  drill && isDrillState(drill) ? drill : undefined

/** Whether groups stand in the place of the rows. */
export const showsAnswer = <Row>(settings: Pick<OrvekDataTableProps<Row>, 'drill'>): boolean =>
  (drillOf(settings)?.question.by.length ?? 0) > 0

/** Whether the drill leaves rows out. Then an empty table must offer the way back to them. */
export function isNarrowedByDrill<Row>(settings: Pick<OrvekDataTableProps<Row>, 'drill'>): boolean {
  const question = drillOf(settings)?.question
  return question !== undefined && (question.where.length > 0 || Boolean(question.window))
}

export const useTableDrill = <Row>(): DrillState<Row> | undefined => drillOf(useTable<Row>().settings)
