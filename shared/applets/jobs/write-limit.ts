import { resultWithin } from '@quendal/data/changes/result-within'
import type { DataPortError, DataPortResult, DataPortRow, ListOptions } from '@quendal/data/entity'
import type { RowSource } from '@quendal/data/query'
import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'

const ANSWER_LIMIT_MS = 30_000

const withinLimit = <Data>(work: Promise<DataPortResult<Data>>, message: string): Promise<DataPortResult<Data>> =>
  resultWithin<DataPortResult<Data>, DataPortResult<Data>>(ANSWER_LIMIT_MS, work, {
    ok: false,
    error: { code: 'unreachable', message },
  })

/**
 * The result of a write, or that no answer came. A network that falls silent breaks no connection, so the write itself would
 * wait for as long as that lasts, and whoever has pressed "Save" with it. Each write has one such limit, here, so that
 * people are told the same wherever they have saved.
 */
export const withinWriteLimit = <Data>(write: Promise<DataPortResult<Data>>): Promise<DataPortResult<Data>> =>
  withinLimit(write, MAY_BE_SAVED)

/** The same for the read that a write begins with. */
export const withinReadLimit = <Data>(read: Promise<DataPortResult<Data>>): Promise<DataPortResult<Data>> =>
  withinLimit(read, 'No answer came back, so nothing was saved.')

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
