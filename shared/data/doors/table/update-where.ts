import type { Db } from '../../connection/db'
import { DatabaseError, DoorRefusedError } from '../../connection/errors'
import type { Where } from '../../rest/client'
import { withSignal } from '../../rest/requests'
import { type AskAgainOptions, askAgainIfRolledBack } from '../../wire/ask-again'
import { writeResponse } from '../../wire/lost-write'
import { check } from '../../wire/schema-of'
import { doorName, type TableDoor } from '../declarations'
import { splitLongIn } from '../reads/long-lists'
import { columnWhere } from '../rules/column-names'
import { assertDoor } from '../rules/open-doors'
import { selectOf } from '../rules/select-list'
import { filtered, refuseReadOnly } from '../rules/write-guards'
import { tableOf } from './read-request'

interface UpdateWhereOptions extends AskAgainOptions {
  /** Needed on a versioned table, since no version is compared. */
  readonly overwrite?: boolean
  readonly includeDeleted?: boolean
}

function refuseDeletedAtFilter(door: string, filter: string, [first]: readonly unknown[]): void {
  const mentions = (filter === 'or' || filter === 'filter') && String(first).includes('deleted_at')
  if (first !== 'deleted_at' && !mentions) return
  console.error(
    `${door}: the where filters deleted_at, but this door already writes live rows only. Drop the filter, or pass { includeDeleted: true } if the write must reach soft-deleted rows (a restore); without it this matches nothing.`,
  )
}

/** What was written before the failure stands, since each piece of a long list is a write of its own. */
function afterWrites(failure: unknown, written: number): unknown {
  if (written === 0 || !(failure instanceof DatabaseError)) return failure
  const { door, cause, status } = failure
  const details = [cause.details, `${written} rows were written before this.`].filter(Boolean).join(' ')
  return new DatabaseError(door, { ...cause, details }, status)
}

/** Writes the patch into every live row that the filter names, and returns those rows. */
export async function updateWhere<Row>(
  db: Db,
  table: TableDoor<Row, unknown>,
  where: Where<NoInfer<Row>>,
  patch: Partial<NoInfer<Row>>,
  options: UpdateWhereOptions = {},
): Promise<Row[]> {
  assertDoor(db, table, 'update')
  const door = doorName('updateWhere', table)
  if (table.versioned && options.overwrite !== true) {
    throw new DoorRefusedError(door, 'a versioned table takes { overwrite: true } (no per-row version)')
  }
  refuseReadOnly(db, table, [patch], door)
  const liveOnly = table.softDelete && !options.includeDeleted

  async function write(piece: Where): Promise<Row[]> {
    function ask() {
      const request = filtered(door, tableOf(db, table).update(patch), piece, 'an update', (filter, args) => {
        if (liveOnly) refuseDeletedAtFilter(door, filter, args)
      })
      return withSignal(
        (liveOnly ? request.is('deleted_at', null) : request).select(selectOf(db, table)),
        options.signal,
      )
    }
    return check<Row[] | null>(door, writeResponse(await askAgainIfRolledBack(ask, options))) ?? []
  }

  const narrowing = typeof where === 'function' ? columnWhere(door, where) : where
  const written: Row[] = []
  try {
    // One after another, so that nothing more is written after a failure.
    for (const piece of splitLongIn(narrowing) ?? [narrowing]) written.push(...(await write(piece)))
  } catch (failure) {
    throw afterWrites(failure, written.length)
  }
  return written
}
