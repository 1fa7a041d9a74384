// The REST client as the doors use it. The library's own types describe rows by parsing select lists;
// here the declarations carry the types, so only this much of its builder is written down.
import type { WireAnswer } from './answer'

export type AnyRow = Readonly<Record<string, unknown>>
export type ColumnOf<Row> = keyof Row & string
export type FilterValue = string | number | boolean
export type CountMode = 'exact' | 'planned' | 'estimated'

/** A column of the row, a column of an embed (`tags.label`), or a path into a JSON column (`settings->>kind`). */
type ColumnPath<Row> = ColumnOf<Row> | `${string}.${string}` | `${ColumnOf<Row>}->${string}`
type Collection = string | readonly FilterValue[] | AnyRow

/** PostgREST's filters. `or`, `not` and `filter` take its grammar as it stands: never put outside text there. */
export interface Filters<Row = AnyRow> {
  eq(column: ColumnPath<Row>, value: FilterValue): this
  neq(column: ColumnPath<Row>, value: FilterValue): this
  gt(column: ColumnPath<Row>, value: FilterValue): this
  gte(column: ColumnPath<Row>, value: FilterValue): this
  lt(column: ColumnPath<Row>, value: FilterValue): this
  lte(column: ColumnPath<Row>, value: FilterValue): this
  like(column: ColumnPath<Row>, pattern: string): this
  ilike(column: ColumnPath<Row>, pattern: string): this
  is(column: ColumnPath<Row>, value: boolean | null): this
  in(column: ColumnPath<Row>, values: readonly FilterValue[]): this
  contains(column: ColumnPath<Row>, value: Collection): this
  containedBy(column: ColumnPath<Row>, value: Collection): this
  overlaps(column: ColumnPath<Row>, value: string | readonly FilterValue[]): this
  textSearch(
    column: ColumnPath<Row>,
    query: string,
    options?: { readonly config?: string; readonly type?: 'plain' | 'phrase' | 'websearch' },
  ): this
  match(values: { readonly [Column in ColumnOf<Row>]?: FilterValue }): this
  filter(column: ColumnPath<Row>, operator: string, value: unknown): this
  not(column: ColumnPath<Row>, operator: string, value: unknown): this
  or(filters: string): this
}

/** Narrows a request: `(rows) => rows.eq('status', 'active')`. It may be run more than once. */
export type Where<Row = AnyRow> = <Request extends Filters<Row>>(request: Request) => Request

/** A request that is built first and sent when awaited, anew at each await. */
export interface RestRequest extends Filters, PromiseLike<WireAnswer> {
  select(columns?: string): this
  order(column: string, options?: { readonly ascending?: boolean; readonly nullsFirst?: boolean }): this
  /** Row offsets from 0, both included. */
  range(from: number, to: number): this
  limit(rows: number): this
  /** The data is one row or null; several rows are an error. */
  maybeSingle(): this
  abortSignal(signal: AbortSignal): this
  setHeader(name: string, value: string): this
}

export interface TableRequest {
  select(columns: string, options?: { readonly count?: CountMode; readonly head?: boolean }): RestRequest
  insert(rows: readonly AnyRow[], options?: { readonly defaultToNull?: boolean }): RestRequest
  upsert(rows: readonly AnyRow[], options?: { readonly onConflict?: string }): RestRequest
  update(patch: AnyRow): RestRequest
  delete(): RestRequest
}

export type FunctionArguments = Readonly<Record<string, unknown>>

interface RpcOptions {
  /** Send it as a GET, with the arguments in the address. */
  readonly get?: boolean
  readonly count?: CountMode
}

export interface SchemaClient {
  from(table: string): TableRequest
  rpc(name: string, args?: FunctionArguments, options?: RpcOptions): RestRequest
}

export interface BackendClient {
  schema(name: string): SchemaClient
}

export const narrowed = (request: RestRequest, where: Where | undefined) => (where ? where(request) : request)
