import { resultWithin } from '@quendal/data/changes/result-within'
import type { DataPortResult } from '@quendal/data/entity'
import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'

const WRITE_LIMIT_MS = 30_000

/**
 * The result of a write, or that no answer came. A network that falls silent breaks no connection, so the write itself would
 * wait for as long as that lasts, and whoever has pressed "Save" with it.
 */
export const withinWriteLimit = <Data>(write: Promise<DataPortResult<Data>>): Promise<DataPortResult<Data>> =>
  resultWithin<DataPortResult<Data>, DataPortResult<Data>>(WRITE_LIMIT_MS, write, {
    ok: false,
    error: { code: 'unreachable', message: MAY_BE_SAVED },
  })
