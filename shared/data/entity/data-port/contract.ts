// An applet reads and writes its data through a port. Every port has this form, whatever kind of source lies behind it.
import type { RecordCode, RecordsError, RecordsSuccess } from '../../types'

export interface DataPortError extends Omit<RecordsError, 'code'> {
  readonly code: RecordCode | 'organization_required' | 'permission_denied'
}

export type DataPortResult<Data> = RecordsSuccess<Data> | { readonly ok: false; readonly error: DataPortError }

export type RowValues = Readonly<Record<string, unknown>>

/** Its values stand under their columns' keys. */
export interface DataPortRow extends RowValues {
  readonly _id: string
  readonly _version: number
  readonly _organization_id: string
  /** A draft that the page shows until the store has saved the row. */
  readonly _pending?: boolean
}

export interface DataPortColumn {
  readonly key: string
  readonly label: string
  readonly type: string
  /** `custom` for a column that an organization added. */
  readonly origin: string
  readonly required: boolean
  readonly multi: boolean
  readonly readOnly: boolean
}

export interface DataPortSource {
  readonly alias: string
  readonly label: string
  readonly kind: 'entity' | 'table'
  readonly canCreate?: boolean
  readonly canUpdate?: boolean
}

export interface WhereCondition {
  readonly column: string
  readonly op: 'eq' | 'neq' | 'lt' | 'lte' | 'gt' | 'gte' | 'in' | 'not_in' | 'empty' | 'contains'
  readonly value?: unknown
}

export interface ListOptions {
  readonly where?: readonly WhereCondition[]
  readonly sort?: readonly { readonly column: string; readonly direction?: 'asc' | 'desc' }[]
  readonly search?: string
  readonly pageSize?: number
  readonly archived?: boolean
  /** An organization's id, or `all`. */
  readonly org?: string
  /** A view of the source. */
  readonly lane?: string
}

export interface RowsPage {
  readonly rows: readonly DataPortRow[]
  readonly total: number | null
  /** Asks for the next page; null on the last. */
  readonly cursor: string | null
}

export interface RowsEvent {
  /** Null when everything is to be read again. */
  readonly ids: readonly string[] | null
  /** Those rows as they stand now, where whoever tells of them has just read them. */
  readonly rows?: readonly DataPortRow[]
  /** The source's columns changed. */
  readonly shape?: boolean
}

type Result<Data> = Promise<DataPortResult<Data>>

/** Sources are named by the aliases that the applet declares. A refusal is returned, never thrown. */
export interface DataPort {
  sources(): Result<DataPortSource[]>
  columns(alias: string): Result<DataPortColumn[]>
  list(alias: string, options?: ListOptions, cursor?: string | null): Result<RowsPage>
  /** Null when the row is gone, archived or not readable. */
  get(alias: string, id: string): Result<DataPortRow | null>
  create(alias: string, values: RowValues): Result<DataPortRow>
  update(alias: string, id: string, patch: RowValues, baseVersion?: number | null): Result<DataPortRow>
  archive(alias: string, id: string): Result<void>
  restore(alias: string, id: string): Result<void>
  /** The event is `rows:<alias>`; any other throws. Returns the function that ends the subscription. */
  subscribe(event: string, handler: (event: RowsEvent) => void): () => void
  /** The applets runtime knows the shape of a totals question, and adds this to the entity port. */
  aggregate(alias: string, question: unknown): Result<unknown>
}
