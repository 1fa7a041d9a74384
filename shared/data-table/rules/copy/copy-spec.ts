import type { SearchMatchMode } from '@quendal/data-table/rules/address/query-state'
import type { AgentCopyPayload, CopyControlsSettings } from '@quendal/design-system/copy-buttons'
import { cellText } from '@quendal/design-system/rows/cell-text'

/** Reads the rows that are shown, and all that the table holds. */
type OfRows<Row, Value> = (shown: readonly Row[], all: readonly Row[]) => Value

/** What the host says of how its rows are copied, exported and handed to assistants. */
export interface TableCopySpec<Row> extends Pick<CopyControlsSettings, 'triggerVariant' | 'aiCustom'> {
  /** What one row is, such as "Contact". */
  readonly label: string
  /** What a list of them is. */
  readonly listLabel?: string
  readonly rowKind?: string
  readonly listKind?: string
  /** Where the data lives. */
  readonly location?: string
  readonly rowDescription?: string
  readonly listDescription?: string
  /** The row as people read it. A table that is told none reads it from its columns. */
  humanRow?(row: Row): string
  /** The row as an assistant gets it. The row itself when absent. */
  agentRow?(row: Row): unknown
  rowAttributes?(row: Row): Readonly<Record<string, unknown>>
  rowReferences?(row: Row): readonly unknown[]
  rowAiVariants?(row: Row): CopyControlsSettings['aiVariants']
  readonly listAttributes?: OfRows<Row, Readonly<Record<string, unknown>>>
  readonly listContext?: OfRows<Row, unknown>
  readonly listAgent?: OfRows<Row, AgentCopyPayload>
  readonly listHuman?: OfRows<Row, string>
  readonly listJson?: OfRows<Row, unknown>
  readonly references?: OfRows<Row, readonly unknown[]>
  readonly aiVariants?: OfRows<Row, NonNullable<CopyControlsSettings['aiVariants']>>
  /** Joins the sheet of the shown rows. */
  readonly export?: Partial<NonNullable<CopyControlsSettings['export']>>
}

/** How the copied rows came to be these. */
export interface ListFacts {
  readonly search?: string
  readonly searchMatchMode?: SearchMatchMode
  readonly anyOf?: string
  readonly filterCount?: number
  /** Such as "total:desc". */
  readonly sort?: string
  /** "view" when absent. */
  readonly scope?: 'view' | 'selected'
}

export const humanRowText = <Row>(spec: TableCopySpec<Row>, row: Row): string => spec.humanRow?.(row) ?? cellText(row)

export const agentRowData = <Row>(spec: TableCopySpec<Row>, row: Row): unknown =>
  spec.agentRow ? spec.agentRow(row) : row
