/*
 * Decides whether a connection may carry out an operation on a table. whyClosed returns the first
 * reason against it, and assertDoor throws that reason under the door's name; no reason means that
 * the door is open. noSessionNoRows answers a separate question for reads, and refuses nothing.
 */
import { type Db, isKnownSignedOut } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import { type AnyTable, doorName, type TableType } from '../declarations'

const EVERY_DOOR = ['read', 'insert', 'update', 'remove', 'archive'] as const
export type DoorOperation = (typeof EVERY_DOOR)[number]

/** What a person's connection may open, by the type of the table. */
const CLIENT_DOORS: Readonly<Record<TableType, readonly DoorOperation[]>> = {
  entity: EVERY_DOOR,
  detail: EVERY_DOOR,
  ledger: ['read', 'insert'],
  reference: ['read'],
  system: ['read'],
  restricted: EVERY_DOOR,
  deprecated: [],
}

/**
 * The order counts: the checks on deprecated tables and on views come before the service role is
 * let through, so they bind it too. All later checks bind clients only.
 */
function whyClosed(role: Db['role'], table: AnyTable, operation: DoorOperation): string | undefined {
  const { type, kind } = table
  const writes = operation !== 'read'
  if (type === 'deprecated') return 'the table is deprecated — no door opens on it'
  if (kind !== 'table' && writes) return `a ${kind.replace('_', ' ')} is read-only`
  if (role === 'service') return undefined
  // A table without a type skips this check, but not the two below.
  if (type && !CLIENT_DOORS[type].includes(operation)) {
    return `a ${type} table opens only ${CLIENT_DOORS[type].join(', ')} doors to a client`
  }
  if (table.readOnly && writes) return 'the table is read-only to clients (client_read_only)'
  if (table.deletesRefused && operation === 'remove') {
    return 'clients may not delete from this table (client_deletes_refused)'
  }
  return undefined
}

export function assertDoor(db: Db, table: AnyTable, operation: DoorOperation): void {
  const reason = whyClosed(db.role, table, operation)
  if (reason) throw new DoorRefusedError(doorName(operation, table), reason)
}

/** Whether the database would give no rows anyway, so that it need not be asked. */
export const noSessionNoRows = (db: Db, table: AnyTable) => table.anonRead === false && isKnownSignedOut(db)
