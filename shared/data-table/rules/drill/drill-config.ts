import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { DrillSource } from './coverage-note'
import type { DrillChartOptions, DrillState } from './drill-state'
import type { DrillQuestion } from './question'
import type { VocabularyOptions } from './vocabulary'

export interface TableDrillConfig
  extends Omit<VocabularyOptions, 'ceiling'>,
    Pick<DrillState, 'headline' | 'rootLabel' | 'rowNoun' | 'emptyLabel' | 'cross' | 'controls' | 'base'> {
  /** The prefix of its keys in the page's address, "drill" when absent. False keeps the question out of it. */
  readonly url?: string | false
  /** Holds while nobody has asked anything. */
  readonly question?: DrillQuestion
  /** More rows aren't grouped in the page. */
  readonly ceiling?: number
  /** The table knows this by itself. */
  readonly source?: DrillSource
  /** Groups of each list, before the rest is added together. */
  readonly limit?: number
  readonly timeZone?: string
  /** The dimension that windows narrow, the first one of time when absent. Null offers no windows. */
  readonly windowDimension?: string | null
  readonly chart?: true | DrillChartOptions
}

export interface DrillConfig<Row> extends TableDrillConfig {
  readonly rows: readonly Row[]
  readonly columns: readonly TableColumn<Row>[]
  /** True when absent. */
  readonly enabled?: boolean
}

/** Whether a host answers the drill itself. */
export const isDrillState = <Row>(drill: TableDrillConfig | DrillState<Row>): drill is DrillState<Row> =>
  'answers' in drill
