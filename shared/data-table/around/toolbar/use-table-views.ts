import type { ViewDocument } from '@quendal/data-table/rules/views/view-document'
import type { TableBase } from '@quendal/data-table/table/core/table-model'

/** The arrangement of the whole table as one record. */
export interface TableViews {
  /** Absent while the table offers no views. */
  readonly snapshot?: ViewDocument
  /** Throws when the table refuses the view. */
  apply?(view: ViewDocument): void
  /** Why the last view was refused. */
  readonly refusal?: string
}

export function useTableViews<Row>(_table: TableBase<Row>): TableViews {
  return {}
}
