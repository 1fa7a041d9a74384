/** The error in a response. `code` is PostgREST's or an SQLSTATE; it is empty when the database was not reached. */
export interface WireError {
  readonly message: string | null
  readonly details: string | null
  readonly hint: string | null
  readonly code: string | null
}

/** The response to one request, as the REST client returns it. `status` is 0 when no response came. */
export interface WireAnswer<Data = unknown> {
  readonly data: Data | null
  readonly error: WireError | null
  readonly count: number | null
  readonly status: number
  readonly statusText: string
}

/** The most rows in one response of the REST service. It cuts longer lists off without saying so. */
export const DEFAULT_PAGE_SIZE = 1000

/** A total that the server declined to give (`Content-Range: 0-9/*`) arrives as NaN and is no count. */
export function statedTotal(count: unknown): number | null {
  return typeof count === 'number' && Number.isFinite(count) ? count : null
}
