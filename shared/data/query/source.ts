// The owner of a list gives the engine a source. The source reads and writes; the engine decides what the cache shows.
import type { InfiniteData } from '@tanstack/react-query'

export type Values = Readonly<Record<string, unknown>>

export type SourceResult<Data, Refusal = unknown> =
  { readonly ok: true; readonly data: Data } | { readonly ok: false; readonly error: Refusal }

export interface RowPage<Row> {
  readonly rows: readonly Row[]
  /** The list's count as read with this page. A list shows that of its first. */
  readonly total: number | null
  /** Asks for the next page; null on the last. */
  readonly cursor: string | null
}

/** A list as the cache holds it. */
export interface RowPages<Row> extends InfiniteData<RowPage<Row>> {
  /** How many rows the live feed has reported that the list does not show. */
  readonly newer?: number
}

export interface LiveEvent {
  /** Null when the feed cannot tell which rows changed. */
  readonly ids: readonly string[] | null
  /** The rows as they stand now, and the kind of each change (`UPDATE`, …), both by position in `ids`. */
  readonly rows?: readonly (Values | null | undefined)[]
  readonly events?: readonly (string | null | undefined)[]
  /** The source's columns changed. */
  readonly shape?: boolean
}

export interface SourceRefusals<Refusal> {
  unknownVersion(): Refusal
  fromThrown(error: unknown): Refusal
  /** This function and the next get null for a failure that is not a refusal. */
  retryable(refusal: Refusal | null): boolean
  retries?(refusal: Refusal | null): number | undefined
}

/** Sources with one `key` here share channels, each of which watches up to `perChannel` of their values. */
export interface LiveGroup {
  readonly key: readonly unknown[]
  readonly value: string
  readonly perChannel: number
  /** Returns the function that closes the channel. `notify` takes the values that changed, or null for all. */
  open(values: readonly string[], notify: (changed: readonly string[] | null) => void): () => void
  onError?(message: string, error: unknown): void
}

/** Null: the row does not belong in that list. */
export type Placement = 'top' | 'end' | 'unknown' | null

export interface LiveSource<Row, Params = Values, Refusal = unknown> {
  /** Begins the key of every query of this source. */
  readonly key: readonly unknown[]
  readonly refusals: SourceRefusals<Refusal>
  id(row: Row): string
  version(row: Row): number | null | undefined
  /** Null when the row is gone. */
  get(id: string): Promise<SourceResult<Row | null, Refusal>>

  create?(values: Values, options?: Values): Promise<SourceResult<Row, Refusal>>
  update?(id: string, patch: Values, baseVersion: number | undefined): Promise<SourceResult<Row, Refusal>>
  archive?(id: string): Promise<SourceResult<unknown, Refusal>>
  restore?(id: string): Promise<SourceResult<unknown, Refusal>>
  /** An update must name the version that it was made on. */
  readonly requiresVersion?: boolean
  draft?(values: Values, id: string): Row
  drawPatch?(row: Row, patch: Values): Row

  /** Starts the source's own feed. Returns the function that stops it. `held` gives the whole list if it is cached. */
  subscribe?(handler: (event: LiveEvent) => void, cache: { held(): Promise<Row[] | null> }): () => void
  /** Instead of `subscribe`. */
  readonly liveGroup?: LiveGroup
  /** Sources with one live key share one feed. It is `key` unless given. */
  readonly liveKey?: readonly unknown[]
  readonly liveBatchMs?: number
  /** A row that a notice carries, as the cache holds rows; null when it cannot stand for the row. */
  liveRow?(carried: Values): Row | null
  /** A carried row that lacks fields may be completed from the held one. */
  readonly fillsAbsentFromHeld?: boolean
  /** A carried row may enter the cache although no copy of it is held. */
  readonly acceptsUnheldLiveRows?: boolean
  /** This carried row means that the row leaves the lists. */
  liveEvicts?(row: Row): boolean
  livePatched?(row: Row): void
  /** Whether rows that no list holds may be put at the top of plain lists. */
  trustsLiveRows?(): Promise<boolean>

  /** New rows simply stand first in it. */
  isPlainList?(params: Params): boolean
  belongsAtTop?(row: Row, first: Row): boolean
  placeDraft?(row: Row, params: Params): Placement
  /** Such a list is never patched, only read again. */
  isArchiveList?(params: Params): boolean
  /** Whether the list is read again when the feed cannot tell which rows changed. */
  liveScope?(params: Params): boolean
  /** Whether the list, read to its end, is the whole set. */
  holdsWholeLive?(params: Params): boolean
}

/** A live source as the readers of lists need it. */
export interface RowSource<Row, Params = Values, Refusal = unknown> extends LiveSource<Row, Params, Refusal> {
  list(params: Params, cursor?: string | null): Promise<SourceResult<RowPage<Row>, Refusal>>
}

/** A source as the engine sees it: it only hands parameters and refusals on. */
export type SourceOf<Row> = LiveSource<Row, unknown, unknown>

/** Whether a row is newer than another. It is not unless both have a version. */
export function isNewer<Row>(source: SourceOf<Row>, row: Row, than: Row): boolean {
  const [one, other] = [source.version(row), source.version(than)]
  return typeof one === 'number' && typeof other === 'number' && one > other
}
