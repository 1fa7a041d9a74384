import { resultWithin } from '@quendal/data/changes/result-within'
import type { DataPortError, DataPortResult, DataPortRow, ListOptions } from '@quendal/data/entity'
import type { RowSource } from '@quendal/data/query'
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

type Source = RowSource<DataPortRow, ListOptions, DataPortError>

/**
 * The source, with a time limit on each write. After a write that got no answer the person looks at the row, so then it
 * must show what the store has, and no longer what was written.
 */
export function withWriteLimits(source: Source): Source {
  const { create, update, archive, restore } = source
  return {
    ...source,
    ...(create && { create: (...given) => withinWriteLimit(create(...given)) }),
    ...(update && { update: (...given) => withinWriteLimit(update(...given)) }),
    ...(archive && { archive: (...given) => withinWriteLimit(archive(...given)) }),
    ...(restore && { restore: (...given) => withinWriteLimit(restore(...given)) }),
  }
}
