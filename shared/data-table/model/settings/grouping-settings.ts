import type { RowGroup } from '@quendal/data-table/rules/grouping/row-group'
import type { ReactNode } from 'react'

interface GroupFacts {
  /** Of all rows that the source has in the group. */
  readonly count?: number
  readonly aggregates?: Readonly<Record<string, ReactNode>>
}

export interface GroupingSettings<Row> {
  readonly columnId?: string | null
  onColumnIdChange?(id: string | null): void
  readonly thenColumnIds?: readonly string[]
  onThenColumnIdsChange?(ids: readonly string[]): void
  /** Whether the column by which the rows are grouped shows among the others. */
  onShowColumnChange?(shows: boolean): void
  groupFacts?(group: RowGroup<Row>): GroupFacts | undefined
  renderLabel?(group: RowGroup<Row>): ReactNode
  /** "row" when absent. */
  readonly rowNoun?: string
  /** False: no group can be ticked as a whole. */
  readonly selectable?: boolean
  readonly menuPortalInto?: Element | null
}
