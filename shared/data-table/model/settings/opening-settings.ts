import type { RecordControls } from '@quendal/design-system/table-contexts'
import type { ReactNode } from 'react'

type DrawRow<Row> = (row: Row, controls: RecordControls) => ReactNode

interface DetailSettings<Row> {
  /** True when absent. */
  readonly enabled?: boolean
  readonly render?: DrawRow<Row>
  /** The kind of record that a field names. */
  tokenForField?(field: string, row: Row): string | undefined
}

interface WindowSettings<Row> {
  readonly enabled?: boolean
  /** In place of all else in the window. */
  readonly render?: DrawRow<Row>
  readonly renderView?: DrawRow<Row>
  readonly renderEdit?: DrawRow<Row>
  readonly openOnRowClick?: boolean
  title?(row: Row): ReactNode
}

export interface OpeningSettings<Row> {
  readonly rowClick?: 'none' | 'page' | 'detail' | 'window'
  onRowOpen?(row: Row): unknown
  getRowHref?(row: Row): string | null | undefined
  readonly detail?: DetailSettings<Row>
  readonly window?: WindowSettings<Row>
  readonly expandedRow?: {
    readonly render: DrawRow<Row>
    readonly className?: string
    /** Every row when absent. */
    canExpand?(row: Row): boolean
  }
  readonly selectedId?: string | null
  onSelectedIdChange?(id: string | null): void
  readonly windowRowId?: string | null
  onWindowRowIdChange?(id: string | null): void
  readonly focusRowId?: string | null
  readonly activeRowId?: string | null
  /** What opens a row also shows the columns that found no room. */
  readonly foldsIntoRowDoor?: boolean
  /** True asks for the page's opened record, false stays out of it. */
  readonly recordIdParam?: boolean
  /** Looks up a record that the address names and the table hasn't. */
  resolveMissingRow?(id: string): Promise<MissingRowAnswer | null | undefined>
}

export interface MissingRowAnswer {
  readonly status: 'no_access' | 'archived' | (string & {})
  readonly title?: string
  readonly detail?: string
  readonly href?: string
  readonly hrefLabel?: string
}
