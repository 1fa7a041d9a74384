// The tables of an organization, as an applet's host opens them and its kit draws them.
import type { FieldFormat } from '@quendal/design-system/value-formats'
import type { DataPortColumn } from '@quendal/records/data-port/columns'
import type { RecordLink } from '@quendal/records/values'

/** The table behind an alias. */
export interface TableAlias {
  readonly kind: 'table'
  readonly tableId: string
  readonly organizationId: string
  readonly label?: string
}

export interface AppletColumn extends DataPortColumn {
  /** The alias of the table that the column leads to, where that is one of the applet's own. */
  readonly linksToSource?: string
  /** How its values are shown. */
  readonly format?: FieldFormat
}

/** A link with the name of the record that it leads to. */
export interface LabelledLink extends RecordLink {
  /** Null where the person may not know it. */
  readonly label: string | null
}
