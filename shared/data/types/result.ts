/** In the order in which the records UI lists them. */
export const RECORD_CODES = [
  'stale_write',
  'door',
  'door_absent',
  'refused_by_rule',
  'invalid_argument',
  'not_found',
  'missing_reference',
  'already_exists',
  'not_supported',
  'store_limit',
  'store_not_served',
  'unreachable',
  'needs_approval',
  'stale_read',
  'timed_out',
  'internal',
] as const

export type RecordCode = (typeof RECORD_CODES)[number]

export interface RecordsError {
  readonly code: RecordCode
  /** The words to show. */
  readonly message: string
  /** What to do next. */
  readonly hint?: string
  /** The code of the store or the transport, as it came. */
  readonly sqlstate?: string
  readonly detail?: unknown
  /** The code was not recognised, or the store was never reached. */
  readonly unmapped?: boolean
  /** One sentence for engineers. */
  readonly diagnostic?: string
  /** With `field_key`, on a refusal that the page predicted instead of asking the store. */
  readonly predicted_by?: string
  readonly field_key?: string
  /** The page wrote these words, not the store. */
  readonly ours?: boolean
}

export interface RecordsSuccess<Data> {
  readonly ok: true
  readonly data: Data
}

export interface RecordsFailure {
  readonly ok: false
  readonly error: RecordsError
}

/** What every operation on records returns instead of throwing. Some add members beside `data`: `Beside`. */
export type RecordsResult<Data, Beside = unknown> = (RecordsSuccess<Data> & Beside) | RecordsFailure

/** The error in a response of the store. Without a code, no response came. */
export interface StoreError {
  readonly code?: string | null
  readonly message: string | null
  readonly details?: string | null
  readonly hint?: string | null
}
