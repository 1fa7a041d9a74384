// In these types `Column` is what a read names in `columns`, and `Key` the keys of its `embed`.
import type { AnyRow, ColumnOf, Where } from '../../rest/client'
import type { RequestHeaders } from '../../rest/headers'
import type { ArchiveOptions } from '../rules/archive-law'
import type { Embed } from '../rules/embed-shape'
import type { OrderBy } from '../rules/ordering'
import type { VersionGuard } from '../rules/write-guards'

/** A row as a read returns it. */
export type Selected<Row, Column extends keyof Row, Key extends string> = [Key] extends [never]
  ? Pick<Row, Column>
  : Pick<Row, Column> & Record<Key, unknown>

export interface CountOptions extends ArchiveOptions {
  readonly signal?: AbortSignal
}

export interface ReadOptions<Column extends string = string, Key extends string = string> extends CountOptions {
  readonly columns?: readonly Column[]
  /** Leave out every column that holds a secret. */
  readonly withoutSecrets?: boolean
  readonly embed?: Embed<Key>
  readonly headers?: RequestHeaders
}

export interface ListOptions<Row = AnyRow, Column extends string = string, Key extends string = string>
  extends ReadOptions<Column, Key> {
  readonly orderBy?: OrderBy<ColumnOf<Row>>
  readonly limit?: number
  readonly pageSize?: number
  readonly maxRows?: number
}

export interface PageWindow<Row = AnyRow, Column extends string = string, Key extends string = string>
  extends ReadOptions<Column, Key> {
  /** Row offsets from 0, both included. */
  readonly from: number
  readonly to: number
  readonly count?: 'exact' | 'none'
  readonly where?: Where<Row>
  /** Filters whose rows do not overlap; the window is read over their union. */
  readonly anyOf?: readonly Where<Row>[]
  readonly orderBy?: OrderBy<ColumnOf<Row>>
  readonly ascending?: boolean
  readonly tiebreakByKey?: boolean
}

export const isCounted = ({ count = 'exact' }: Pick<PageWindow, 'count'>) => count === 'exact'

export interface Page<Row = AnyRow> {
  readonly rows: Row[]
  /** Null when none was asked for or stated. */
  readonly total: number | null
}

export interface WriteGuard<Row = AnyRow> extends VersionGuard {
  /** Narrows the write and its second look at the row further, for instance to an owner. */
  readonly where?: Where<Row>
  readonly signal?: AbortSignal
}

export type WriteResult<Row = AnyRow> =
  | { readonly status: 'saved'; readonly row: Row }
  | { readonly status: 'conflict'; readonly currentRow: Row; readonly currentVersion: number }
  | { readonly status: 'not_found' }

export type RemoveResult =
  | { readonly status: 'soft_deleted' | 'deleted' | 'not_found' }
  | { readonly status: 'conflict'; readonly currentVersion: number }
