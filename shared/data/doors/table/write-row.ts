// The writes of one row. The database compares the version in the write itself, so of two writers one wins.
import { answered, type DoorAnswer } from '../../connection/answered'
import type { Db } from '../../connection/db'
import { DatabaseError, DoorRefusedError } from '../../connection/errors'
import type { WireAnswer } from '../../rest/answer'
import { type AnyRow, narrowed, type RestRequest, type TableRequest } from '../../rest/client'
import { withSignal } from '../../rest/requests'
import { askAgainIfRolledBack } from '../../wire/ask-again'
import { writeResponse } from '../../wire/lost-write'
import { check } from '../../wire/schema-of'
import { doorName, type TableDoor } from '../declarations'
import { archiveValues, hasStateColumn } from '../rules/archive-law'
import { byPk, type RowKey } from '../rules/by-key'
import { columnWhere } from '../rules/column-names'
import { assertDoor } from '../rules/open-doors'
import { selectOf } from '../rules/select-list'
import { refuseReadOnly, versionOf } from '../rules/write-guards'
import { announceTableWrite } from '../table-writes'
import type { RemoveResult, WriteGuard, WriteResult } from './options'
import { tableOf } from './read-request'

/** The requests of one write, each narrowed to its row and by its guard. */
function requestsOn<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<Row>,
  door: string,
  guard: WriteGuard<Row>,
) {
  const { where, signal } = guard
  const expected = versionOf(table, door, guard)
  const onRow = (request: RestRequest) =>
    withSignal(narrowed(byPk(request, table, id), where && columnWhere(door, where)), signal)
  return {
    expected,
    async write(build: (table: TableRequest) => RestRequest) {
      function ask() {
        const request = onRow(build(tableOf(db, table))).select(selectOf(db, table))
        return expected === undefined ? request : request.eq('version', expected)
      }
      return writeResponse(await askAgainIfRolledBack(ask, { signal }))
    },
    /** After a write that met no row: has the row moved on, or is it gone? */
    lookAgain: (columns: string) => onRow(tableOf(db, table).select(columns)).maybeSingle(),
  }
}

async function writeRow<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<Row>,
  patch: AnyRow,
  door: string,
  guard: WriteGuard<Row> = {},
): Promise<WriteResult<Row>> {
  const { expected, write, lookAgain } = requestsOn(db, table, id, door, guard)
  const values = expected === undefined ? patch : { ...patch, version: expected + 1 }
  function rowOf({ data, error, status }: WireAnswer) {
    if (error) throw new DatabaseError(door, error, expected === undefined ? status : undefined)
    return data as (Row & { readonly version: number }) | null
  }
  const row = rowOf(await write((rows) => rows.update(values).maybeSingle()))
  if (row) return { status: 'saved', row }
  const currentRow = expected === undefined ? null : rowOf(await lookAgain(selectOf(db, table)))
  return currentRow ? { status: 'conflict', currentRow, currentVersion: currentRow.version } : { status: 'not_found' }
}

export async function update<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<NoInfer<Row>>,
  patch: Partial<NoInfer<Row>>,
  guard?: WriteGuard<NoInfer<Row>>,
): Promise<WriteResult<Row>> {
  assertDoor(db, table, 'update')
  const door = doorName('update', table)
  refuseReadOnly(db, table, [patch], door)
  return writeRow(db, table, id, patch, door, guard)
}

/** Updates a row whatever its version. The result is an error when the row is gone or hidden: nothing was saved. */
export function updateByKey<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<NoInfer<Row>>,
  patch: Partial<NoInfer<Row>>,
): Promise<DoorAnswer<Row>> {
  return answered(async () => {
    const result = await update(db, table, id, patch, { overwrite: true })
    if (result.status === 'saved') return result.row
    const error = { message: 'the row was not found, so nothing was saved', code: '02000', details: null, hint: null }
    throw new DatabaseError(doorName('update', table), error)
  })
}

/** Archives the row where the table has a state column, and deletes it where it has none. */
export async function remove<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<NoInfer<Row>>,
  guard: WriteGuard<NoInfer<Row>> = {},
): Promise<RemoveResult> {
  assertDoor(db, table, 'remove')
  const door = doorName('remove', table)
  if (hasStateColumn(table)) {
    const result = await writeRow(db, table, id, archiveValues(table), door, guard)
    if (result.status === 'conflict') return { status: 'conflict', currentVersion: result.currentVersion }
    if (result.status === 'not_found') return result
    announceTableWrite(table, 'remove')
    return { status: 'soft_deleted' }
  }
  const { expected, write, lookAgain } = requestsOn(db, table, id, door, guard)
  if (check<AnyRow[] | null>(door, await write((rows) => rows.delete()))?.length) {
    announceTableWrite(table, 'remove')
    return { status: 'deleted' }
  }
  const current = expected !== undefined && check<{ version: number } | null>(door, await lookAgain('version'))
  return current ? { status: 'conflict', currentVersion: current.version } : { status: 'not_found' }
}

export async function archive<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<NoInfer<Row>>,
  { restore = false, guard }: { readonly restore?: boolean; readonly guard?: WriteGuard<NoInfer<Row>> } = {},
): Promise<WriteResult<Row>> {
  assertDoor(db, table, 'archive')
  const operation = restore ? 'restore' : 'archive'
  const door = doorName(operation, table)
  if (!hasStateColumn(table)) throw new DoorRefusedError(door, 'the table has no archive column')
  const result = await writeRow(db, table, id, archiveValues(table, restore), door, guard)
  if (result.status === 'saved') announceTableWrite(table, operation)
  return result
}
