import type { Db } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import type { RestRequest, TableRequest } from '../../rest/client'
import { withHeaders } from '../../rest/requests'
import { schemaOf } from '../../wire/schema-of'
import { orSignedOut } from '../../wire/signed-out'
import { type AnyTable, doorName } from '../declarations'
import { shown } from '../rules/archive-law'
import { embedParts } from '../rules/embed-shape'
import { assertDoor, noSessionNoRows } from '../rules/open-doors'
import { selectOf } from '../rules/select-list'
import type { ReadOptions } from './options'

export const tableOf = (db: Db, table: AnyTable): TableRequest => schemaOf(db, table.schema).from(table.name)

/** Every read door runs in here. For a visitor, what only members may read gives `none`. */
export async function reading<Result>(db: Db, table: AnyTable, none: Result, ask: () => Promise<Result>) {
  assertDoor(db, table, 'read')
  return noSessionNoRows(db, table) ? none : orSignedOut(db, table.anonRead === false, ask, () => none)
}

/** A read with its select list, the archive law and the caller's headers. */
export function readRequest(
  db: Db,
  table: AnyTable,
  operation: string,
  options: ReadOptions,
  asked?: Parameters<TableRequest['select']>[1],
): RestRequest {
  const columns = selectOf(db, table, options.columns, operation, options.withoutSecrets)
  const embeds = embedParts(options.embed, (part) => {
    const reason = `embed ${part} is not a relation expression like "note_tags(id,label)"`
    throw new DoorRefusedError(doorName(operation, table), reason)
  })
  const request = tableOf(db, table).select([columns, ...embeds].join(','), asked)
  return withHeaders(shown(request, table, options), options.headers)
}
