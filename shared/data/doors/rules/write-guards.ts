import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import type { AnyRow, Filters, Where } from '../../rest/client'
import { intercepted } from '../../rest/intercept'
import type { AnyTable } from '../declarations'
import { isFilter } from './column-names'

export interface VersionGuard {
  /** The version that the writer read. */
  readonly expectedVersion?: number
  /** Write a versioned row without comparing its version. */
  readonly overwrite?: boolean
}

/** The version that guards the write; nothing when none does. */
export function versionOf(table: AnyTable, door: string, guard: VersionGuard = {}): number | undefined {
  const expected = guard.expectedVersion ?? undefined
  if (expected !== undefined && !table.versioned) {
    throw new DoorRefusedError(door, 'expectedVersion on a table that is not versioned')
  }
  if (expected === undefined && table.versioned && guard.overwrite !== true) {
    throw new DoorRefusedError(door, 'a versioned table takes { expectedVersion } or { overwrite: true }')
  }
  return expected
}

export function refuseReadOnly(db: Db, table: AnyTable, rows: readonly AnyRow[], door: string): void {
  if (db.role === 'service') return
  const named = table.readOnlyColumns.filter((column) => rows.some((row) => Object.hasOwn(row, column)))
  if (named.length > 0) throw new DoorRefusedError(door, `read-only to clients: ${named.join(', ')}`)
}

function narrows(filter: string, first: unknown): boolean {
  // The REST client leaves out a field that has no value, so `match({ id: undefined })` would write every row.
  if (filter === 'match') return Object.values(first ?? {}).some((value) => value !== undefined)
  return typeof first === 'string' ? first.trim() !== '' : first !== undefined && first !== null
}

/** The write after the caller's `where`, which must have narrowed it: a write of the whole table is never sent. */
export function filtered<Write extends Filters>(
  door: string,
  write: Write,
  where: Where,
  what: string,
  onFilter?: (filter: string, args: readonly unknown[]) => void,
): Write {
  let narrowing = 0
  let inWhere = true
  const watched = intercepted(write, (method, args, run) => {
    if (inWhere && isFilter(method)) {
      if (narrows(method, args[0])) narrowing++
      onFilter?.(method, args)
    }
    return run(args)
  })
  const result = typeof where === 'function' ? where(watched) : undefined
  inWhere = false
  if (!result || narrowing === 0) {
    throw new DoorRefusedError(door, `${what} needs at least one filter; nothing was written`)
  }
  return result
}
