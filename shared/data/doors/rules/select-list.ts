/*
 * Settles which columns a read names, or refuses the read. Names are checked first, secret columns
 * are dropped when asked, and what remains is compared with the grant of the role.
 */
import { type Db, isKnownSignedOut } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import { type AnyTable, doorName, qualified } from '../declarations'
import { assertColumns } from './column-names'
import { isSecretColumn } from './secret-columns'

function grantOf(db: Db, table: AnyTable): readonly string[] | undefined {
  if (db.role === 'service') return undefined
  // A signed-out caller gets the `readColumns` grant when the table declares no `anonColumns`.
  return (isKnownSignedOut(db) ? table.anonColumns : undefined) ?? table.readColumns
}

/** The columns that a door asks for. Never `*` where the grant is column by column: the database refuses that. */
export function selectOf(
  db: Db,
  table: AnyTable,
  columns?: readonly string[],
  operation = 'read',
  withoutSecrets = false,
): string {
  const refusal = (reason: string) => new DoorRefusedError(doorName(operation, table), reason)
  assertColumns(doorName(operation, table), columns ?? [])
  const grant = grantOf(db, table)
  let named = columns?.length ? columns : undefined
  if (withoutSecrets) {
    named = (named ?? grant ?? table.openColumns)?.filter((column) => !isSecretColumn(qualified(table), column))
    // Asking for `id` and `token_hash` leaves `id`; asking for `token_hash` alone stops here,
    // because an empty list would join to an empty string.
    if (named?.length === 0) throw refusal('every column asked holds a secret')
  }
  const outside = named?.filter((column) => grant && !grant.includes(column)) ?? []
  if (outside.length > 0) {
    const are = outside.length === 1 ? 'is' : 'are'
    throw refusal(`${outside.join(', ')} ${are} not readable by a signed-in person (column grants)`)
  }
  return (named ?? grant)?.join(',') ?? '*'
}
