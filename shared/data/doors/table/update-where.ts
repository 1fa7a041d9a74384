import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import { untyped, type Where } from '../../rest/client'
import { withSignal } from '../../rest/requests'
import { type AskAgainOptions, askAgainIfRolledBack } from '../../wire/ask-again'
import { check } from '../../wire/schema-of'
import { doorName, type TableDoor } from '../declarations'
import { assertDoor } from '../rules/open-doors'
import { selectOf } from '../rules/select-list'
import { filtered, refuseReadOnly } from '../rules/write-guards'
import { tableOf } from './read-request'

export interface UpdateWhereOptions extends AskAgainOptions {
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
  function ask() {
    const write = filtered(door, tableOf(db, table).update(patch), untyped(where), 'an update', (filter, args) => {
      if (liveOnly) refuseDeletedAtFilter(door, filter, args)
    })
    return withSignal((liveOnly ? write.is('deleted_at', null) : write).select(selectOf(db, table)), options.signal)
  }
  return check<Row[] | null>(door, await askAgainIfRolledBack(ask, options)) ?? []
}
